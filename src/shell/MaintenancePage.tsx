/*
 * Tells the user that the whole platform or one section is closed, and offers the way on that
 * fits. The global notice can fetch the settings again, while the notice for a section leads to
 * the dashboard. The same page serves as an admin's preview, which differs only by the ways out
 * that `onExitPreview` adds.
 */
import { Suspense } from 'react';
import { useNavigate } from 'react-router';
import { useSystemSettings } from '@/core/system/settings';
import { useTranslation } from '@/core/texts';
import { lazyPart } from '@/ui/lazyPart';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { FullPageNotice } from './FullPageNotice';

/**
 * Rendered only for a signed-in user, so its code isn't requested for anybody else. The named
 * export is passed on as `default`, the form a module with a default export has.
 */
const AccountButtons = lazyPart(async () => ({
  default: (await import('@/ui/chrome/AccountButtons')).AccountButtons,
}));

export interface MaintenanceProps {
  /** The whole platform, or one section. */
  isGlobal: boolean;
  /** Adds the buttons for changing the account: another account may be let in. */
  isSignedIn?: boolean;
  /**
   * Its presence alone marks a preview: it adds the bar at the top and, on the global notice, a
   * second button that does the same.
   */
  onExitPreview?: () => void;
}

export default function MaintenancePage({ isGlobal, isSignedIn, onExitPreview }: MaintenanceProps) {
  const { t } = useTranslation();
  // Used with `replace`, so that the dashboard takes the closed section's place in the history and
  // the Back button doesn't lead straight into the section again.
  const navigate = useNavigate();
  // The gate reads the same settings, and opens once a refetch finds the maintenance over.
  const { isFetching, refetch } = useSystemSettings();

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
          <PrimaryButton icon="refresh" loading={isFetching} onClick={() => refetch()}>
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
