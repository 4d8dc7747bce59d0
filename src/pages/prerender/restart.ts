const PAUSE_MS = 3000;
/** Longer than the slowest line needs for one file. */
const PATIENCE_MS = 60_000;

export const pause = () => new Promise((resolve) => setTimeout(resolve, PAUSE_MS));

const isEmpty = () => document.querySelector('#root:empty') !== null;

/** Imports the application's script, however often it is lost on the way. */
export const importApp = (script: string): Promise<unknown> =>
  import(/* @vite-ignore */ script).catch(async (error) => {
    console.error(error);
    await pause();
    // By now a new release may have started in its place.
    return isEmpty() && importApp(script);
  });

/** The files that the page names by then. None while the server lacks one: another start would be of no use. */
async function startableFiles(): Promise<string[]> {
  const ask = (file: string, method?: string) =>
    fetch(file, { method, cache: 'no-store', signal: AbortSignal.timeout(PATIENCE_MS) });
  const page = await (await ask(location.href)).text();
  const files = page.match(/\/assets\/[\w.-]+/g) ?? [];
  const answers = await Promise.all(files.map((file) => ask(file, 'HEAD')));
  return answers.every(({ ok }) => ok) ? files : [];
}

/** Where a script hangs, or a new release has replaced it, trying again doesn't help. */
export const whenLate = (restart: (files: string[]) => void) =>
  setInterval(async () => {
    const files = isEmpty() ? await startableFiles().catch(() => []) : [];
    if (files.length > 0 && isEmpty()) restart(files);
  }, PATIENCE_MS);

export const reloadWhenLate = () => whenLate(() => location.reload());
