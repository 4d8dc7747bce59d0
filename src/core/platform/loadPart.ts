// Decides when a file of the application is fetched again, after a bad connection has lost it.

import { pause } from '../within';

const PAUSE_MS = 3000;
const MOST_TRIES = 10;
/** Fewer, but enough for `reloadOnce`, which doesn't reload a page that has just been loaded. */
const TRIES_IF_THERE = 3;

/** The browsers' words for a script that couldn't be fetched, and the build's for a stylesheet. */
export const isLostFile = (error: unknown) =>
  /ChunkLoadError|failed to fetch dynamically imported module|error loading dynamically imported module|importing a module script failed|unable to preload css/i.test(
    String(error),
  );

interface Options {
  /**
   * Gives up after some tries. The caller then reloads the page, because browsers remember that a script couldn't be
   * fetched. Not for a part of an open page, where a reload would empty a form.
   */
  mayFail?: boolean;
}

/** Imports a part of the application, again and again until none of its files is lost on the way. */
export async function loadPart<Part>(
  load: () => Promise<Part>,
  { mayFail = false }: Options = {},
): Promise<Part> {
  for (let tries = 1; ; tries += navigator.onLine ? 1 : 0) {
    try {
      return await load();
    } catch (error) {
      if (!isLostFile(error) || (mayFail && (await isHopeless(error, tries)))) throw error;
      console.warn('A part of the application is fetched again:', error);
    }
    await pause(PAUSE_MS);
    // The build's code waits for a lost stylesheet only at the first try, so later tries wait for it here.
    await stylesLoaded();
  }
}

async function isHopeless(error: unknown, tries: number) {
  if (tries < TRIES_IF_THERE || tries >= MOST_TRIES) return tries >= MOST_TRIES;
  const [address] = /https?:\S+/.exec(String(error)) ?? [];
  return (
    address !== undefined &&
    fetchScript(address).then(
      () => true,
      () => false,
    )
  );
}

/** Fetches a script into the browser's cache, from where it can be imported even if the line breaks. */
export async function fetchScript(address: string) {
  try {
    const answer = await fetch(address);
    if (!answer.ok) throw new Error(answer.statusText);
    await answer.blob();
  } catch (error) {
    throw new Error(`Failed to fetch dynamically imported module: ${address}`, { cause: error });
  }
}

/** Other spellings of the folder's name, which the server reads as the same: `%61ssets`. */
const folder = (spelling: number) =>
  [...'assets']
    .map((letter, at) => ((spelling >> at) & 1 ? `%${letter.charCodeAt(0).toString(16)}` : letter))
    .join('');

/**
 * Imports the application's first script. Browsers remember that a script was lost, and with it all that need it.
 * At another address of their folder they are new. Once some of them run, that would make second copies.
 */
export const loadScript = (address: string, spelling = 0) =>
  loadPart(async () => {
    const next = address.replace('/assets/', `/${folder(spelling)}/`);
    // There aren't many spellings, so none is spent while the server can't be reached.
    if (spelling > 0) await fetchScript(next);
    spelling++;
    return import(/* @vite-ignore */ next);
  });

/** The application's own stylesheets. A browser extension may add others, which might never load. */
const STYLESHEETS = 'link[rel=stylesheet][href*="/assets/"]';

/** Fetches each lost stylesheet again, at its place in the document, since their order counts. */
export const watchStyles = () =>
  document.addEventListener(
    'error',
    async ({ target }) => {
      if (!(target instanceof HTMLLinkElement) || !target.matches(STYLESHEETS)) return;
      await pause(PAUSE_MS);
      target.replaceWith(target.cloneNode());
    },
    // These errors don't bubble.
    true,
  );

/** Resolves once the document has all its stylesheets. */
export const stylesLoaded = () =>
  new Promise<void>((resolve) => {
    const look = () => {
      const links = document.querySelectorAll<HTMLLinkElement>(STYLESHEETS);
      if ([...links].some(({ sheet }) => !sheet)) return;
      document.removeEventListener('load', look, true);
      resolve();
    };
    document.addEventListener('load', look, true);
    look();
  });
