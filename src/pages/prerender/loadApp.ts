import { restart, restartWhenLate } from './restart';

/** The application's own files, for a document that can be read without them. */
export interface AppFiles {
  script: string;
  styles: string[];
  /** What the page needs besides, fetched together with the script. */
  modules: string[];
}

let isLoading = false;

/** Styles that are there, but not in use. */
const DISABLED = 'not all';

function addLink(rel: string, href: string, media = ''): Promise<unknown> {
  const link = document.createElement('link');
  const settled = new Promise((resolve) => {
    Object.assign(link, { rel, href, media, crossOrigin: '', onload: resolve, onerror: resolve });
  });
  document.head.append(link);
  return settled;
}

const documentRead = () =>
  document.readyState === 'loading'
    ? new Promise((resolve) => addEventListener('DOMContentLoaded', resolve, { once: true }))
    : undefined;

/**
 * Starts the application in this document, once. Behind a prerendered page its styles are disabled until
 * `enableStyles`: that page has its own, and would only be rendered again.
 */
export async function loadApp({ script, styles, modules }: AppFiles, isBehindPage = false) {
  if (isLoading) return;
  isLoading = true;
  const media = isBehindPage ? DISABLED : '';
  const styled = styles.map((href) => addLink('stylesheet', href, media));
  for (const module of [script, ...modules]) void addLink('modulepreload', module);
  // Nothing may be rendered before its styles are there, nor before its place in the document.
  await Promise.all([...styled, documentRead()]);
  await import(/* @vite-ignore */ script);
}

/** For a document that shows nothing, or nothing of use, without the application. */
export function openApp(files: AppFiles, isBehindPage = false, isHeld?: () => boolean) {
  restartWhenLate(isHeld);
  loadApp(files, isBehindPage).catch(() => restart(isHeld));
}

export function enableStyles() {
  for (const link of document.querySelectorAll<HTMLLinkElement>(`link[media="${DISABLED}"]`)) {
    link.media = '';
  }
}
