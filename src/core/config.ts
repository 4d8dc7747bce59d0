// Read at build time from the environment or `.env.local`. All may be empty: the page's own origin then
// serves everything.
const env: Partial<Record<string, string>> = import.meta.env ?? {};

const setting = (name: string): string => env[name]?.trim() ?? '';
/** Paths are appended to it. */
const address = (name: string) => setting(name).replace(/\/+$/, '');

export const config = {
  /** The hosted database's address; empty for the page's own origin. */
  databaseUrl: address('VITE_DATABASE_URL'),
  publicKey: setting('VITE_DATABASE_PUBLIC_KEY') || 'corvelle-local',
  /** Scheme and host of the product's REST API. */
  apiOrigin: address('VITE_API_ORIGIN'),
  /** Scheme and host of the machine translation that the console asks for English texts. */
  translationOrigin: address('VITE_TRANSLATION_ORIGIN'),
  /** The address that links in e-mails lead to. */
  siteUrl: address('VITE_SITE_URL'),
  /** Hosts whose links open inside the app. */
  appLinkHosts: setting('VITE_APP_LINK_HOSTS').split(',').filter(Boolean),
  messaging: {
    apiKey: setting('VITE_MESSAGING_API_KEY'),
    authDomain: setting('VITE_MESSAGING_AUTH_DOMAIN'),
    projectId: setting('VITE_MESSAGING_PROJECT_ID'),
    storageBucket: setting('VITE_MESSAGING_STORAGE_BUCKET'),
    messagingSenderId: setting('VITE_MESSAGING_SENDER_ID'),
    appId: setting('VITE_MESSAGING_APP_ID'),
  },
  vapidKey: setting('VITE_VAPID_KEY'),
  /** Two public services of exchange rates, without credentials; the second stands in for the first. */
  exchangeRates: {
    first:
      setting('VITE_EXCHANGE_RATES_URL') ||
      'https://cdn.jsdelivr.net/npm/@fawazahmed0/currency-api@latest',
    second: setting('VITE_EXCHANGE_RATES_FALLBACK_URL') || 'https://open.er-api.com',
  },
  /** Host of the web mail in which a message to a professor is written; it answers `/mail/?view=cm&to=`. */
  webMailHost: setting('VITE_WEB_MAIL_HOST') || 'mail.google.com',
  /** The host of exercise pictures, for a catalogue that has some. */
  exerciseImageHost: setting('VITE_EXERCISE_IMAGE_HOST'),
  /** Host of the map that shows where a session was opened; it answers `/export/embed.html`. */
  mapHost: setting('VITE_MAP_HOST') || 'www.openstreetmap.org',
  /** Whom the information page names as the developer. */
  developerName: setting('VITE_DEVELOPER_NAME') || 'Corvelle',
  /** The line at the foot of that page; empty for the catalogue's own, in the reader's language. */
  rightsNotice: setting('VITE_RIGHTS_NOTICE'),
  /** Who runs the service, as the legal pages name them. */
  legal: {
    owner: setting('VITE_LEGAL_OWNER'),
    city: setting('VITE_LEGAL_CITY'),
    address: setting('VITE_LEGAL_ADDRESS'),
    phone: setting('VITE_LEGAL_PHONE'),
    taxNumber: setting('VITE_LEGAL_TAX_NUMBER'),
    supportEmail: setting('VITE_SUPPORT_EMAIL'),
    privacyEmail: setting('VITE_PRIVACY_EMAIL'),
  },
} as const;
