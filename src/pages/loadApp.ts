/** The application's own files, for a document that can be read without them. */
export interface AppFiles {
  script: string;
  styles: string[];
  /** What the page needs besides, fetched together with the script. */
  modules: string[];
}

let isLoading = false;

function addLink(rel: string, href: string): Promise<unknown> {
  const link = document.createElement('link');
  const settled = new Promise((resolve) => {
    Object.assign(link, { rel, href, crossOrigin: '', onload: resolve, onerror: resolve });
  });
  document.head.append(link);
  return settled;
}

const documentRead = () =>
  document.readyState === 'loading'
    ? new Promise((resolve) => addEventListener('DOMContentLoaded', resolve, { once: true }))
    : undefined;

/** Starts the application in this document, once. */
export async function loadApp({ script, styles, modules }: AppFiles) {
  if (isLoading) return;
  isLoading = true;
  const styled = styles.map((href) => addLink('stylesheet', href));
  for (const module of [script, ...modules]) void addLink('modulepreload', module);
  // Nothing may be drawn before its styles are there, nor before its place in the document.
  await Promise.all([...styled, documentRead()]);
  await import(/* @vite-ignore */ script);
}
