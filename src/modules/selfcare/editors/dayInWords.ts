import type { Translate } from '@/core/texts';

/** From the catalogue, because a page's first `Intl` date takes longer than the whole sheet to render. */
export function dayInWords(day: Date, form: 'long' | 'short', t: Translate) {
  const month = t('selfcarePage.date.months')[day.getMonth()] ?? '';
  return t(`selfcarePage.date.${form}`, {
    weekday: t('selfcarePage.date.weekdays')[day.getDay()] ?? '',
    day: day.getDate(),
    month: form === 'long' ? month : month.slice(0, 3),
  });
}
