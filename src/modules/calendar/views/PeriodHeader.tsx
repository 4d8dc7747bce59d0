/*
 * Renders a month's name and year between two step buttons. It holds no state: a press only
 * reports -1 or 1, and the caller decides how far that moves and passes the new `month` back in.
 */
import { useTranslation } from '@/core/texts';
import { IconButton } from '@/ui/IconButton';

interface PeriodHeaderProps {
  /** Any day of the month to name. */
  month: Date;
  onStep: (direction: 1 | -1) => void;
}

export function PeriodHeader({ month, onStep }: PeriodHeaderProps) {
  const { t } = useTranslation();
  return (
    <div className="flex items-center justify-between p-2">
      <IconButton icon="chevron_left" label={t('common.prev')} onPress={() => onStep(-1)} />
      <h2 aria-live="polite" className="text-lg font-semibold">
        {t('common.months')[month.getMonth()]} {month.getFullYear()}
      </h2>
      <IconButton icon="chevron_right" label={t('common.next')} onPress={() => onStep(1)} />
    </div>
  );
}
