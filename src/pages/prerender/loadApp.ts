import { loadScript, stylesLoaded, watchStyles } from '@/core/platform/loadPart';

/** The application's files. A prerendered document shows its page without them, and loads them afterwards. */
export interface AppFiles {
  script: string;
  styles: string[];
  /** What the page needs besides, fetched together with the script. */
  modules: string[];
}

/** A media query that is never true: the browser loads such a stylesheet but doesn't apply it. */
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
 * Starts the application in this document. Behind a prerendered page the application's styles are disabled until
 * `enableStyles`: that page has styles of its own, and the browser would lay it out again for nothing.
 */
export async function loadApp({ script, styles, modules }: AppFiles, isBehindPage = false) {
  watchStyles();
  for (const href of styles) addLink('stylesheet', href, isBehindPage ? DISABLED : '');
  for (const module of [script, ...modules]) addLink('modulepreload', module);
  // The application renders as soon as it is imported, and needs its styles and its root element for that.
  await Promise.all([stylesLoaded(), documentRead()]);
  await loadScript(script);
}

export function enableStyles() {
  for (const link of document.querySelectorAll<HTMLLinkElement>(`link[media="${DISABLED}"]`)) {
    link.media = '';
  }
}
