import { useTranslation } from '@/core/texts';

/** Beside a setting that nothing acts on, so that nobody relies on it. */
export function StoredOnly() {
  const { t } = useTranslation();
  return (
    <span className="block text-sm text-on-surface-variant">{t('common.controls.storedOnly')}</span>
  );
}
