import enCommon from '../../../locales/en/common.json';
import enErrors from '../../../locales/en/errors.json';
import esCommon from '../../../locales/es/common.json';
import esErrors from '../../../locales/es/errors.json';
import type { Language, Namespace } from './keys';

const builtIn = {
  es: { common: esCommon, errors: esErrors },
  en: { common: enCommon, errors: enErrors },
};

/** The other catalogues, one for each part of the application, are fetched when a screen first needs them. */
const fetchers = import.meta.glob(
  [
    '../../../locales/*/*.json',
    '!../../../locales/*/common.json',
    '!../../../locales/*/errors.json',
  ],
  { import: 'default' },
);

const documents: Record<Language, Record<string, unknown>> = {
  es: { ...builtIn.es },
  en: { ...builtIn.en },
};
const loading = new Map<string, Promise<void>>();
const listeners = new Set<() => void>();
let loaded = 0;

export const errorTexts = (language: Language) => builtIn[language].errors;

export function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

export const loadCount = () => loaded;

export const documentOf = (language: Language, namespace: string) => documents[language][namespace];

/** Fetches a catalogue once; a failed fetch is tried again at the next call. */
export function loadTexts(language: Language, namespace: Namespace | (string & {})): Promise<void> {
  if (namespace in documents[language]) return Promise.resolve();
  const name = `${language}/${namespace}.json`;
  const underWay = loading.get(name);
  if (underWay) return underWay;

  const load = fetchDocument(name)
    .then((document) => {
      documents[language][namespace] = document;
      loaded += 1;
      for (const listener of listeners) listener();
    })
    .catch((error) => console.warn(`Failed to load translation chunk: ${name}`, error))
    .finally(() => loading.delete(name));
  loading.set(name, load);
  return load;
}

/** For notices that may arise without a connection: their code imports the catalogue and passes it here. */
export function holdTexts(namespace: Namespace, texts: Record<Language, unknown>) {
  documents.es[namespace] = texts.es;
  documents.en[namespace] = texts.en;
}

async function fetchDocument(name: string): Promise<unknown> {
  const fetcher = fetchers[`../../../locales/${name}`];
  if (!fetcher) throw new Error('There is no such catalogue');
  return fetcher();
}
