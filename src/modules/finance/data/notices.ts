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
