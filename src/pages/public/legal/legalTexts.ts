import { useEffect, useMemo } from 'react';
import { useSystemSettings } from '@/core/system/settings';
import { useTranslation } from '@/core/texts';
import { defaultLegalDocs } from './defaultLegalDocs';

export type LegalDocument = 'terms' | 'privacy' | 'cookies';
type Docs = Record<string, unknown>;

const textIn = (docs: Docs | undefined, field: string) => {
  const text = docs?.[field];
  return typeof text === 'string' && text !== '' ? text : undefined;
};

/** The service's own text, else the built-in one. A Spanish reader never gets a foreign text, an English one may. */
function chooseLegalText(
  document: LegalDocument,
  language: string,
  docs: Docs | undefined,
): string {
  const spanish = textIn(docs, `${document}_es`);
  return language === 'en'
    ? (textIn(docs, `${document}_en`) ?? spanish ?? defaultLegalDocs[`${document}_en`])
    : (spanish ?? defaultLegalDocs[`${document}_es`]);
}

function readDocs(value: unknown): { docs?: Docs; error?: unknown } {
  if (!value) return {};
  try {
    const docs: unknown = typeof value === 'string' ? JSON.parse(value) : value;
    if (docs === null) throw new TypeError('The setting holds null');
    return { docs: docs as Docs };
  } catch (error) {
    return { error };
  }
}

/** The document in the reader's language: the built-in text at once, the service's when it is known. */
export function useLegalText(document: LegalDocument, warning: string): string {
  const { language } = useTranslation();
  const value = useSystemSettings().data?.legal_docs;
  const { docs, error } = useMemo(() => readDocs(value), [value]);
  useEffect(() => {
    if (error) console.warn(warning, error);
  }, [error, warning]);
  return chooseLegalText(document, language, docs);
}
