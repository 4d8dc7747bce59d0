import { useQueryClient } from '@tanstack/react-query';
import { lazy, Suspense, useEffect } from 'react';
import { useNavigate } from 'react-router';
import { openFeed } from '@/core/data/feeds';
import { isMaintenanceOn } from '@/core/system/settings';
import { useTranslation } from '@/core/texts';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { FullPageNotice } from './FullPageNotice';

const AccountButtons = lazy(async () => ({
  default: (await import('@/ui/chrome/AccountButtons')).AccountButtons,
}));

export interface MaintenanceProps {
  /** The whole platform, or one section. */
  isGlobal: boolean;
  /** Offers the way to another account, which may be one that is let in. */
  isSignedIn?: boolean;
  onExitPreview?: () => void;
}

const SETTINGS = { queryKey: ['system_settings'] };

/** Leads back to the start as soon as staff switch the maintenance off. */
function useReturnAfterMaintenance(active: boolean) {
  const queries = useQueryClient();
  const navigate = useNavigate();
  useEffect(() => {
    if (!active) return undefined;
    const watched = { table: 'app_system_settings', filter: 'key=eq.maintenance_mode' };
    return openFeed('maintenance_auto_reload', watched, (change) => {
      const row = change.new as { value?: unknown };
      if (isMaintenanceOn(row.value)) return;
      void queries.invalidateQueries(SETTINGS);
      void navigate('/', { replace: true });
    });
  }, [active, queries, navigate]);
}

export default function MaintenancePage({ isGlobal, isSignedIn, onExitPreview }: MaintenanceProps) {
  const { t } = useTranslation();
  const queries = useQueryClient();
  const navigate = useNavigate();
  useReturnAfterMaintenance(isGlobal);

  const tryAgain = async () => {
    await queries.invalidateQueries(SETTINGS);
    location.reload();
  };

  return (
    <>
      {onExitPreview && (
        <div className="fixed inset-x-0 top-0 z-50 flex items-center justify-center gap-4 bg-warning px-4 py-2 text-sm font-semibold text-on-warning">
          {t('maintenance.inPreview')}
          <button type="button" className="min-h-11 underline" onClick={onExitPreview}>
            {t('maintenance.leavePreview')}
          </button>
        </div>
      )}
      <FullPageNotice
        icon="handyman"
        tone="primary"
        title={t('errors.maintenance.title')}
        text={t(isGlobal ? 'errors.maintenance.global' : 'errors.maintenance.section')}
      >
        {isGlobal ? (
          <PrimaryButton icon="refresh" onClick={tryAgain}>
            {t('errors.maintenance.retry')}
          </PrimaryButton>
        ) : (
          <PrimaryButton onClick={() => navigate('/dashboard', { replace: true })}>
            {t('errors.maintenance.backHome')}
          </PrimaryButton>
        )}
        {isGlobal && onExitPreview && (
          <PrimaryButton variant="secondary" onClick={onExitPreview}>
            {t('maintenance.backToPanel')}
          </PrimaryButton>
        )}
        {isSignedIn && (
          <Suspense>
            <AccountButtons />
          </Suspense>
        )}
      </FullPageNotice>
    </>
  );
}
