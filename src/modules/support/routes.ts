/*
 * Lists the support pages with their paths, text catalogues and access flags; each page's code is
 * imported when its `load` is called.
 */
import type { PageRoute } from '@/shell/pageRoute';

/**
 * Shared by the six conversation routes; the help centre names its own three catalogues.
 */
const texts: PageRoute['texts'] = ['support', 'supportPage'];

/**
 * `satisfies` checks every entry against `PageRoute` while keeping the narrower inferred types.
 */
export default [
  {
    path: '/support/select',
    load: () => import('./SupportTypeSelection'),
    texts,
    visitors: 'welcome',
  },
  { path: '/support/chats', load: () => import('./SupportChatList'), texts },
  {
    path: '/support/tickets',
    load: () => import('./SupportTicketList'),
    texts,
    visitors: 'welcome',
  },
  { path: '/support-chat/:id', load: () => import('./SupportChat'), texts, isMailed: true },
  {
    path: '/support/guest-access',
    load: () => import('./GuestTicketAccess'),
    texts,
    visitors: 'welcome',
  },
  {
    path: '/support/guest-chat/:id',
    load: () => import('./GuestSupportChat'),
    texts,
    visitors: 'welcome',
    example: null,
  },
  {
    path: '/settings/help',
    load: () => import('./HelpCenter'),
    texts: ['helpCenter', 'infoHelp', 'supportPage'],
  },
] satisfies PageRoute[];
