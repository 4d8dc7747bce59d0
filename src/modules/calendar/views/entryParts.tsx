import type { Translate } from '@/core/texts';
import { resolveColorBackground, resolveColorStyle } from '@/ui/colors';
import { IconTile } from '@/ui/IconTile';
import { allDayText, type CalendarEntry, endText, isAllDay } from '../rules/entry';
import { deviceZone } from '../rules/zones';

export const startText = (entry: CalendarEntry, t: Translate) =>
  isAllDay(entry) ? allDayText(entry, t) : `${entry.time} ${entry.ampm}`.trim();

/** The start and, where there is one, the end. */
export function timeText(entry: CalendarEntry, t: Translate) {
  const end = isAllDay(entry) ? '' : endText(entry);
  return end ? `${startText(entry, t)} – ${end}` : startText(entry, t);
}

export const zoneName = (zone: string) => zone.replaceAll('_', ' ');

export const isForeignZone = (zone: string | null | undefined) =>
  Boolean(zone) && zone !== deviceZone();

/** Names the zone in which an event was entered, if it isn't the device's. */
export function ZoneBadge({ zone }: { zone: string | null | undefined }) {
  if (!zone || !isForeignZone(zone)) return null;
  return (
    <span
      title={zone}
      className="max-w-full truncate rounded-full bg-surface-container-high px-2 text-xs font-medium text-on-surface-variant"
    >
      {zoneName(zone.slice(zone.lastIndexOf('/') + 1))}
    </span>
  );
}

/** The colour bar and the icon with which a card begins. The card has `ENTRY_CARD`'s classes. */
export function EntryMark({ entry }: { entry: CalendarEntry }) {
  const { tint, text } = resolveColorStyle(entry.color);
  return (
    <>
      <span className={`absolute inset-y-0 left-0 w-1.5 ${resolveColorBackground(entry.color)}`} />
      <IconTile icon={entry.icon || 'event'} color={`${tint} ${text}`} />
    </>
  );
}

export const ENTRY_CARD =
  'control-card relative flex w-full gap-3 overflow-hidden py-3 pr-3 pl-5 text-left transition-colors hover:bg-surface-container';
