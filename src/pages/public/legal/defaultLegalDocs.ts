/** The service's legal documents as they ship with the client. */
export const defaultLegalDocs = {
  version: 1,
  updated_at: '2026-09-05',
  privacy_en: '# PRIVACY NOTICE\n\n**Last updated September 01, 2026**',
  privacy_es: '# POLÍTICA DE PRIVACIDAD\n\n**Última actualización: 1 de septiembre de 2026**',
  terms_en: '# TERMS AND CONDITIONS\n\n**Last updated September 05, 2026**',
  terms_es: '# TÉRMINOS Y CONDICIONES\n\n**Última actualización: 5 de septiembre de 2026**',
  cookies_en: '# COOKIE POLICY\n\n**Last updated September 05, 2026**',
  cookies_es: '# POLÍTICA DE COOKIES\n\n**Última actualización: 5 de septiembre de 2026**',
};
