import { loadTexts } from './documents';
import type { Namespace } from './keys';
import { storedLanguage } from './lookup';

/** Loads code together with its catalogues: `await withTexts(import('./Editor'), 'finance')`. */
export async function withTexts<Code>(code: Promise<Code>, ...namespaces: Namespace[]) {
  await Promise.all([code, ...namespaces.map((name) => loadTexts(storedLanguage(), name))]);
  return code;
}
