const PAUSE_MS = 3000;
/** Longer than the slowest line needs for one file. */
const PATIENCE_MS = 60_000;

export const pause = () => new Promise((resolve) => setTimeout(resolve, PAUSE_MS));

/** Imports the application's script, however often it is lost on the way. */
export const importApp = (script: string): Promise<unknown> =>
  import(/* @vite-ignore */ script).catch(async (error) => {
    console.error(error);
    await pause();
    return importApp(script);
  });

const isEmpty = () => document.querySelector('#root:empty') !== null;

/** Another start is of no use while the server lacks a file that the page names by then. */
async function canStart() {
  const page = await (await fetch(location.href)).text();
  const files = page.match(/\/assets\/[\w.-]+/g) ?? [];
  const answers = await Promise.all(files.map((file) => fetch(file, { method: 'HEAD' })));
  return answers.length > 0 && answers.every(({ ok }) => ok);
}

/** Where a script hangs, or a new release has replaced it, only another document helps. `isFree` tells if nothing is lost. */
export function reloadWhenLate(isFree = () => true) {
  const isDue = () => isEmpty() && isFree();
  setInterval(async () => {
    if (isDue() && (await canStart().catch(() => false)) && isDue()) location.reload();
  }, PATIENCE_MS);
}
