import { config } from '@/core/config';

/** Where the link in a mail leads: a page of the site, also when the mail was asked for in an app. */
export const mailLinkTo = (path: '/email-confirmed' | '/reset-password') =>
  (config.siteUrl || location.origin) + path;
