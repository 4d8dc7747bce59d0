import { importApp, pause } from './restart';

/** The application's own files, for a document that can be read without them. */
export interface AppFiles {
  script: string;
  styles: string[];
  /** What the page needs besides, fetched together with the script. */
  modules: string[];
}

let loading = '';

/** Styles that are there, but not in use. */
const DISABLED = 'not all';

function addLink(rel: string, href: string, media = '') {
  const link = document.createElement('link');
  Object.assign(link, { rel, href, media, crossOrigin: '' });
  document.head.append(link);
  return link;
}

/** A lost stylesheet is fetched again in its place, since their order counts. */
const stylesLoaded = (link: HTMLLinkElement): Promise<unknown> =>
  new Promise((onload, onerror) => Object.assign(link, { onload, onerror })).catch(async () => {
    await pause();
    const again = link.cloneNode() as HTMLLinkElement;
    link.replaceWith(again);
    return stylesLoaded(again);
  });

const documentRead = () =>
  document.readyState === 'loading'
    ? new Promise((resolve) => addEventListener('DOMContentLoaded', resolve, { once: true }))
    : undefined;

/**
 * Starts the application in this document, each release once. Behind a prerendered page its styles are disabled until
 * `enableStyles`: that page has its own, and would only be rendered again.
 */
export async function loadApp({ script, styles, modules }: AppFiles, isBehindPage = false) {
  if (loading === script) return;
  loading = script;
  const media = isBehindPage ? DISABLED : '';
  const styled = styles.map((href) => stylesLoaded(addLink('stylesheet', href, media)));
  for (const module of [script, ...modules]) addLink('modulepreload', module);
  // Nothing may be rendered before its styles are there, nor before its place in the document.
  await Promise.all([...styled, documentRead()]);
  await importApp(script);
}

export function enableStyles() {
  for (const link of document.querySelectorAll<HTMLLinkElement>(`link[media="${DISABLED}"]`)) {
    link.media = '';
  }
}
