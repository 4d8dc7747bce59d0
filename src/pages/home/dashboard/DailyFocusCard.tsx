/*
 * Draws the card at the head of a day: a title, a line of text and a button whose wording depends
 * on how far the day lies from today. The offset comes from the caller and is not checked against
 * the date, so both must describe the same day. What the button does is left to the caller.
 */
import { type Translate, useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';

interface DailyFocusCardProps {
  day: Date;
  /** Negative for a past day. */
  daysAhead: number;
  onClick: () => void;
}

/**
 * Only the offsets 0, 1 and -1 have names. Anything further away is written out from the date
 * itself, with the locale tag taken from the translations so that it follows the app's language
 * and not the browser's.
 */
function getDayTitle(day: Date, daysAhead: number, t: Translate) {
  if (daysAhead === 0) return t('dashboard.todayFocus');
  if (daysAhead === 1) return t('dashboard.tomorrowFocus');
  if (daysAhead === -1) return t('dashboard.yesterdaySummary');
  return day.toLocaleDateString(t('common.locale'), {
    weekday: 'long',
    day: 'numeric',
    month: 'short',
  });
}

/**
 * Gives the last parts of two translation keys, subtitle first and button second. For daysAhead =
 * -3 that is pastDay and viewSummary, under a title made from the date. The const assertions keep
 * the parts as literal types, so the keys built from them stay literal too.
 */
function textsOf(daysAhead: number) {
  if (daysAhead === 0) return ['newDay', 'startDay'] as const;
  return daysAhead < 0
    ? (['pastDay', 'viewSummary'] as const)
    : (['futureDay', 'viewPreview'] as const);
}

export function DailyFocusCard({ day, daysAhead, onClick }: DailyFocusCardProps) {
  const { t } = useTranslation();
  const [subtitle, button] = textsOf(daysAhead);
  return (
    <section className="control-card relative animate-fade-in bg-linear-to-br from-primary/15 to-transparent to-70% p-5">
      <span className="absolute top-5 right-5 flex size-14 items-center justify-center rounded-2xl bg-primary/10 text-primary max-sm:hidden">
        <Icon name="flag" size={28} />
      </span>
      <p className="flex items-center gap-1.5 text-xs font-bold tracking-wide text-on-surface-variant uppercase">
        <Icon name="wb_sunny" size={16} className="text-primary" />
        {t('dashboard.todayLabel')}
      </p>
      <h2 className="mt-2 text-2xl font-bold first-letter:uppercase">
        {getDayTitle(day, daysAhead, t)}
      </h2>
      <p className="text-on-surface-variant">{t(`dashboard.${subtitle}`)}</p>
      <div className="mt-4 flex flex-wrap items-center gap-3">
        <button
          type="button"
          onClick={onClick}
          className="flex min-h-11 items-center gap-1.5 rounded-full bg-primary pr-5 pl-4 font-semibold text-on-primary transition hover:brightness-110 active:scale-[0.98]"
        >
          <Icon name="play_arrow" size={22} filled />
          {t(`dashboard.${button}`)}
        </button>
        <span className="text-sm text-on-surface-variant max-[24rem]:hidden">
          {t('dashboard.quickAccess')}
        </span>
      </div>
    </section>
  );
}
