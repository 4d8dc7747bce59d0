/*
 * Shows the state of the service as a grid of cards, with the time of the last check and the
 * uptime below. The query's data goes through toCards, which turns each reading into a translated
 * label, a verdict and a detail, and the verdict then picks the colours and the chip. The same
 * query object is handed to the refresh button. An error hides the cards even if earlier data is
 * still at hand, so old readings don't stand beside the alert.
 */
import { type Translate, useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { type ServiceStatus, useServiceStatus } from '../data/reports';
import { formatUptime } from '../rules/status';
import { Loading, RefreshButton, TabPage } from '../shared/layout';
import { Chip, Notice } from '../shared/tones';

interface StatusCard {
  label: string;
  ok: boolean;
  detail: string;
}

function toCards(t: Translate, status: Partial<ServiceStatus>): StatusCard[] {
  // A reading left out of the answer counts as a failure: the database as down, and the migrations
  // as -1. That value lies below the test for 0 or more, so a count of 0 still passes.
  const { db = false, migrationCount = -1, cacheMode } = status;
  // The default turns an undefined flag into a failed card with the not-configured text.
  const setUp = (label: string, ok = false) => ({
    label,
    ok,
    detail: t(ok ? 'admin.status.configured' : 'admin.status.notConfigured'),
  });
  // The API card has no reading of its own: toCards runs only once data has arrived. The cache
  // card passes in either mode, and anything but 'redis' reads as memory.
  return [
    { label: t('admin.status.api'), ok: true, detail: 'HTTP 200' },
    {
      label: t('admin.status.database'),
      ok: db,
      detail: t(db ? 'admin.status.ok' : 'admin.status.down'),
    },
    setUp(t('admin.status.firebase'), status.firebaseConfigured),
    setUp(t('admin.status.webhookSupabase'), status.webhookSecretConfigured),
    setUp(t('admin.status.webhookMail'), status.resendWebhookConfigured),
    {
      label: t('admin.status.migrations'),
      ok: migrationCount >= 0,
      detail: migrationCount >= 0 ? String(migrationCount) : '—',
    },
    {
      label: t('admin.status.cache'),
      ok: true,
      detail: t(cacheMode === 'redis' ? 'admin.status.cacheRedis' : 'admin.status.cacheMemory'),
    },
  ];
}

export default function AdminStatusTab() {
  const { t } = useTranslation();
  const query = useServiceStatus();
  const { data, isError, isPending } = query;
  return (
    <TabPage
      title={t('admin.status.title')}
      subtitle={t('admin.status.subtitle')}
      action={<RefreshButton label={t('admin.status.refresh')} query={query} />}
    >
      {isPending && <Loading />}
      {isError && (
        <Notice role="alert" tone="error" icon="error">
          {t('admin.status.error')}
        </Notice>
      )}
      {data && !isError && (
        <>
          <ul className="grid grid-cols-1 gap-3 sm:grid-cols-2 lg:grid-cols-3">
            {toCards(t, data).map(({ label, ok, detail }) => (
              <li key={label} className="control-card flex flex-wrap items-center gap-3 p-4">
                <span
                  className={`size-3 shrink-0 rounded-full ${ok ? 'animate-breathe bg-success' : 'bg-error'}`}
                />
                <div className="max-w-full flex-1">
                  <h3 className="font-semibold">{label}</h3>
                  <p className="text-sm text-on-surface-variant">{detail}</p>
                </div>
                <Chip tone={ok ? 'success' : 'error'}>{ok ? 'OK' : 'FAIL'}</Chip>
              </li>
            ))}
          </ul>
          <div className="flex flex-wrap gap-x-6 gap-y-1 text-sm text-on-surface-variant *:flex *:items-center *:gap-1.5">
            <p>
              <Icon name="schedule" size={18} />
              {t('admin.status.lastCheck')}: {new Date(query.dataUpdatedAt).toLocaleTimeString()}
            </p>
            <p>
              <Icon name="timer" size={18} />
              {t('admin.status.uptime')}: {formatUptime(data.uptimeMs)}
            </p>
          </div>
        </>
      )}
    </TabPage>
  );
}
