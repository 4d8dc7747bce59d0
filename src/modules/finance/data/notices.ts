/*
 * Turns the results of finance work that runs in the background into messages for the user:
 * recorded or held back recurring payments, converted amounts and receipts that are missing.
 * Loading the module registers its Spanish and English texts, and each function then translates
 * them, fills in its values and dispatches one notification that leads to the finance page. The
 * two about recurring payments show the same body as a toast as well. Nothing is remembered here,
 * so callers decide when a message is due and avoid repeating it.
 */
import { dispatchNotification, showToast } from '@/core/notices';
import { holdTexts, translate } from '@/core/texts';
import enFinance from '../../../../locales/en/finance.json';
import enNotices from '../../../../locales/en/financeNotices.json';
import esFinance from '../../../../locales/es/finance.json';
import esNotices from '../../../../locales/es/financeNotices.json';

// Registered while the module loads, so the words are there before any function below can be
// called.
holdTexts('finance', { es: esFinance, en: enFinance });
holdTexts('financeNotices', { es: esNotices, en: enNotices });

/** After a run that recorded transactions. */
export function notifyRecurringCreated(count: number) {
  // A run that found everything already recorded passes 0 and stays silent.
  if (count <= 0) return;
  const body = translate(
    count === 1 ? 'finance.recurringCreatedOne' : 'finance.recurringCreatedMany',
    { count },
  );
  showToast({ message: body, icon: 'notifications_active' });
  dispatchNotification({
    title: translate('financeNotices.recurringTitle'),
    body,
    category: 'finance',
    icon: 'payments',
    url: '/finance',
    actions: [{ id: 'view', label: translate('financeNotices.recurringView'), url: '/finance' }],
  });
}

/** A strict budget held an occurrence back; the next run tries it again. */
export function notifyRecurringSkipped(title: string) {
  const body = translate('financeNotices.skippedBody', { title });
  showToast({ message: body, icon: 'warning' });
  dispatchNotification({
    title: translate('financeNotices.skippedTitle'),
    body,
    category: 'finance',
    icon: 'warning',
    url: '/finance',
  });
}

/** Amounts that arrived after their account's currency had changed. */
export function notifyConvertedLate(rows: { title?: string; entered_in?: string | null }[]) {
  // Names each value once, in the order of first appearance: rows in USD, USD and EUR give "USD,
  // EUR".
  const listOf = (values: unknown[]) => [...new Set(values)].join(', ');
  dispatchNotification({
    title: translate('financeNotices.convertedTitle', {
      titles: listOf(rows.map(({ title }) => title)),
    }),
    body: translate('financeNotices.convertedLate', {
      currency: listOf(rows.map(({ entered_in }) => entered_in)),
    }),
    category: 'finance',
    icon: 'currency_exchange',
    url: '/finance',
    native: false,
  });
}

/** Files that were chosen for a transaction and didn't reach the server. */
export function notifyMissingReceipts(title: string, files: string[]) {
  // Callers pass on the result of an upload as it is; an empty list means that everything arrived.
  if (files.length === 0) return;
  dispatchNotification({
    title: translate('financeNotices.missingReceiptsTitle', { title }),
    body: translate('financeNotices.missingReceipts', { files: files.join(', ') }),
    category: 'finance',
    icon: 'receipt_long',
    url: '/finance',
    native: false,
  });
}
