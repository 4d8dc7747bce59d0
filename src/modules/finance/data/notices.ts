import { dispatchNotification, showToast } from '@/core/notices';
import { fetchText } from '@/core/texts';

/** After a run that recorded transactions. */
export async function notifyRecurringCreated(count: number) {
  if (count <= 0) return;
  const body = await fetchText(
    count === 1 ? 'finance.recurringCreatedOne' : 'finance.recurringCreatedMany',
    { count },
  );
  showToast({ message: body, icon: 'notifications_active' });
  dispatchNotification({
    title: await fetchText('financeNotices.recurringTitle'),
    body,
    category: 'finance',
    icon: 'payments',
    url: '/finance',
    actions: [
      { id: 'view', label: await fetchText('financeNotices.recurringView'), url: '/finance' },
    ],
  });
}

/** A strict budget held an occurrence back; the next run tries it again. */
export async function notifyRecurringSkipped(title: string) {
  const body = await fetchText('financeNotices.skippedBody', { title });
  showToast({ message: body, icon: 'warning' });
  dispatchNotification({
    title: await fetchText('financeNotices.skippedTitle'),
    body,
    category: 'finance',
    icon: 'warning',
    url: '/finance',
  });
}

/** Amounts that arrived after their account's currency had changed. */
export async function notifyConvertedLate(rows: { title?: string; entered_in?: string | null }[]) {
  const listOf = (values: unknown[]) => [...new Set(values)].join(', ');
  dispatchNotification({
    title: await fetchText('financeNotices.convertedTitle', {
      titles: listOf(rows.map(({ title }) => title)),
    }),
    body: await fetchText('financeNotices.convertedLate', {
      currency: listOf(rows.map(({ entered_in }) => entered_in)),
    }),
    category: 'finance',
    icon: 'currency_exchange',
    url: '/finance',
    native: false,
  });
}

/** Files that were chosen for a transaction and didn't reach the server. */
export async function notifyMissingReceipts(title: string, files: string[]) {
  if (files.length === 0) return;
  dispatchNotification({
    title: await fetchText('financeNotices.missingReceiptsTitle', { title }),
    body: await fetchText('financeNotices.missingReceipts', { files: files.join(', ') }),
    category: 'finance',
    icon: 'receipt_long',
    url: '/finance',
    native: false,
  });
}
