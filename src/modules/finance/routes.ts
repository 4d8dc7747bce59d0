/*
 * Declares the finance page and its settings page for the shell, each with the text groups it
 * uses.
 */
import type { PageRoute } from '@/shell/pageRoute';

export default [
  {
    path: '/finance',
    // A dynamic import, so the page's code is fetched when `load` is called and not with this
    // list.
    load: () => import('./FinancePage'),
    texts: [
      'accountOptions',
      'addAccountModal',
      'calendar',
      'finance',
      'financeFilters',
      'financeForms',
      'financeOnboarding',
      'financePage',
      'transactionDetails',
      'transactionModal',
    ],
    module: 'finance',
  },
  {
    path: '/settings/finance',
    load: () => import('./FinanceSettings'),
    texts: [
      'addCategoryModal',
      'categoryIcons',
      'finance',
      'financeFilters',
      'financeForms',
      'financeNotices',
      'financeSettings',
      'recurringTransactionModal',
    ],
    settingsRow: { label: 'settings.finance', icon: 'account_balance_wallet', order: 40 },
  },
] satisfies PageRoute[];
