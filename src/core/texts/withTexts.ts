import { loadTexts } from './documents';
import type { Namespace } from './keys';
import { storedLanguage } from './lookup';

/** Code that loads on demand waits for its own catalogues, so the page needn't bring them. */
export async function withTexts<Code>(code: Promise<Code>, ...namespaces: Namespace[]) {
  await Promise.all([code, ...namespaces.map((name) => loadTexts(storedLanguage(), name))]);
  return code;
}
