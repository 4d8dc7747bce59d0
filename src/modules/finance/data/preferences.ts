declare module '@/core/preferences/document' {
  interface UserPreferences {
    finance_currency?: string;
    finance_budget_limit?: number;
    finance_strict_limit?: boolean;
    /** Days before a recurring payment; 0 for no reminder. */
    finance_recurring_reminder_days?: number;
  }
}

/** What new accounts are kept in, for whoever hasn't chosen. */
export const DEFAULT_CURRENCY = 'USD';
export const DEFAULT_REMINDER_DAYS = 2;

/** Offered as the main currency; an account may be kept in any of `supportedCurrencies`. */
export const mainCurrencies = [
  { value: 'COP', label: 'COP ($)' },
  { value: 'USD', label: 'USD ($)' },
  { value: 'EUR', label: 'EUR (€)' },
  { value: 'MXN', label: 'MXN ($)' },
];
