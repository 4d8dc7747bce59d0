/*
 * Fills the screen with a notice that the app must be updated, comparing the installed version
 * with the required one and offering the download. All three values come in as props, and nothing
 * here compares versions: whoever renders the page has already decided that it is needed. Language
 * and theme can still be changed from it.
 */
import { isSafeHttpUrl } from '@/core/security';
import { useTranslation } from '@/core/texts';
import { FullPageNotice } from '@/shell/FullPageNotice';
import { Icon } from '@/ui/Icon';
import { LanguageSelect } from '@/ui/LanguageSelect';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { ThemeToggleFloat } from '@/ui/ThemeToggleFloat';

interface UpdateRequiredProps {
  currentVersion: string;
  requiredVersion: string;
  /**
   * Checked before use: the button stays disabled unless isSafeHttpUrl accepts it.
   */
  downloadUrl: string;
}

export default function UpdateRequired({
  currentVersion,
  requiredVersion,
  downloadUrl,
}: UpdateRequiredProps) {
  const { t } = useTranslation();
  // The outer columns of the version grid share the width equally, so the arrow stays in the
  // middle even if one version is longer. The download opens in a new window that gets neither a
  // handle on this one nor a referrer.
  return (
    <>
      <div className="absolute top-[calc(1rem+env(safe-area-inset-top))] right-4">
        <LanguageSelect />
      </div>
      <FullPageNotice
        icon="system_update"
        tone="primary"
        title={t('appInfo.updateRequired.title')}
        text={t('appInfo.updateRequired.message')}
      >
        <dl className="mb-3 grid grid-cols-[1fr_auto_1fr] items-center rounded-2xl border border-outline-variant/60 bg-surface p-4">
          <Version name={t('appInfo.updateRequired.yourVersion')}>{currentVersion}</Version>
          <Icon name="arrow_forward" className="text-on-surface-variant" />
          <Version name={t('appInfo.updateRequired.latestVersion')}>{requiredVersion}</Version>
        </dl>
        <PrimaryButton
          icon="download"
          disabled={!isSafeHttpUrl(downloadUrl)}
          onClick={() => window.open(downloadUrl, '_blank', 'noopener,noreferrer')}
        >
          {t('appInfo.updateRequired.download')}
        </PrimaryButton>
      </FullPageNotice>
      <ThemeToggleFloat />
    </>
  );
}

/**
 * One term with its value, for use inside the description list above. Digits of equal width keep
 * the two versions comparable at a glance.
 */
function Version({ name, children }: { name: string; children: string }) {
  return (
    <div>
      <dt className="text-xs text-on-surface-variant">{name}</dt>
      <dd className="text-lg font-bold tabular-nums">{children}</dd>
    </div>
  );
}
