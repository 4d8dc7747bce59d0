/*
 * Fills the bundled Markdown texts with the provider's data once, when the module loads. Their
 * keys join document and language, as `chooseLegalText` builds them.
 */
import { config } from '@/core/config';
import cookiesEn from './cookies.en.md?raw';
import cookiesEs from './cookies.es.md?raw';
import { fillLegalText } from './fillLegalText';
import privacyEn from './privacy.en.md?raw';
import privacyEs from './privacy.es.md?raw';
import termsEn from './terms.en.md?raw';
import termsEs from './terms.es.md?raw';

/**
 * `databaseUrl` lies outside `config.legal` and is added here; without it, lines naming it would
 * vanish.
 */
const fill = (text: string) =>
  fillLegalText(text, { ...config.legal, databaseUrl: config.databaseUrl });

/** The service's legal documents as they ship with the client. */
export const defaultLegalDocs = {
  version: 1,
  updated_at: '2026-09-05',
  privacy_en: fill(privacyEn),
  privacy_es: fill(privacyEs),
  terms_en: fill(termsEn),
  terms_es: fill(termsEs),
  cookies_en: fill(cookiesEn),
  cookies_es: fill(cookiesEs),
};
