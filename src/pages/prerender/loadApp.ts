import { loadPart, stylesLoaded, watchStyles } from '@/core/platform/loadPart';

/** The application's own files, for a document that can be read without them. */
export interface AppFiles {
  script: string;
  styles: string[];
  /** What the page needs besides, fetched together with the script. */
  modules: string[];
}

/** Styles that are there, but not in use. */
const DISABLED = 'not all';

function addLink(rel: string, href: string, media = '') {
  const link = document.createElement('link');
  Object.assign(link, { rel, href, media, crossOrigin: '' });
  document.head.append(link);
}

const documentRead = () =>
  document.readyState === 'loading'
    ? new Promise((resolve) => addEventListener('DOMContentLoaded', resolve, { once: true }))
    : undefined;

/**
 * Starts the application in this document. Behind a prerendered page its styles are disabled until `enableStyles`:
 * that page has its own, and would only be rendered again.
 */
export async function loadApp({ script, styles, modules }: AppFiles, isBehindPage = false) {
  watchStyles();
  for (const href of styles) addLink('stylesheet', href, isBehindPage ? DISABLED : '');
  for (const module of [script, ...modules]) addLink('modulepreload', module);
  // Nothing may be rendered before its styles are there, nor before its place in the document.
  await Promise.all([stylesLoaded(), documentRead()]);
  await loadPart(() => import(/* @vite-ignore */ script));
}

export function enableStyles() {
  for (const link of document.querySelectorAll<HTMLLinkElement>(`link[media="${DISABLED}"]`)) {
    link.media = '';
  }
}
