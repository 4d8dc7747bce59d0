/*
 * Brings notices and announcements into one shape and one order, and decides which module chip an
 * entry belongs to. The list is rebuilt from its sources on each call and nothing is stored, so
 * read state has to be changed in the history or the seen keys, not on an entry.
 */
import type { NotificationItem } from '@/core/notices/history';
import type { NotificationAction } from '@/core/notices/inApp';
import { type Announcement, announcementKey, announcementTexts } from '@/core/system/announcements';
import type { Language } from '@/core/texts';

export interface DrawerEntry {
  id: string;
  isAnnouncement: boolean;
  title: string;
  body: string;
  icon: string;
  link: string | null;
  category: string;
  timestamp: string;
  read: boolean;
  actions: NotificationAction[];
  accountEmail?: string | null;
}

/**
 * Each id but 'all' is also searched for in categories, so it must be lower case.
 */
export type ChipId = 'all' | 'finance' | 'calendar' | 'academic' | 'support' | 'fitness' | 'recipe';

interface Chip {
  id: ChipId;
  icon: string;
  /** What the link of an entry of this module may contain, besides the id. */
  links?: string[];
}

export const chips: Chip[] = [
  { id: 'all', icon: 'notifications' },
  { id: 'finance', icon: 'payments' },
  { id: 'calendar', icon: 'calendar_today' },
  { id: 'academic', icon: 'school' },
  { id: 'support', icon: 'support_agent', links: ['support', 'ticket'] },
  { id: 'fitness', icon: 'fitness_center' },
  { id: 'recipe', icon: 'restaurant', links: ['recipes'] },
];

/**
 * Either the category or the link is enough: category 'system' with link '/Support/5' passes
 * 'support'. A chip with its own links has the link tested against those alone; the others use
 * their id.
 */
export function passesChip({ category, link }: Pick<DrawerEntry, 'category' | 'link'>, id: ChipId) {
  if (id === 'all') return true;
  const links = chips.find((chip) => chip.id === id)?.links ?? [id];
  return (
    (category ?? '').toLowerCase().includes(id) ||
    links.some((part) => (link ?? '').toLowerCase().includes(part))
  );
}

/**
 * The prefix keeps the id apart from those of notices, as both serve as React keys in one list. An
 * empty target_url falls through to link.
 */
const toEntry = (row: Announcement, language: Language, seen: readonly string[]): DrawerEntry => {
  const { title, message } = announcementTexts(row, language);
  return {
    id: `ann_${announcementKey(row)}`,
    isAnnouncement: true,
    title,
    body: message,
    icon: 'campaign',
    link: row.target_url || row.link,
    category: 'system',
    timestamp: row.created_at,
    read: seen.includes(announcementKey(row)),
    actions: [],
  };
};

/**
 * A timestamp that can't be parsed gives NaN and becomes 0, which puts the entry at the end
 * instead of upsetting the sort.
 */
const timeOf = ({ timestamp }: DrawerEntry) => Date.parse(timestamp) || 0;

/** What the device has noted and what staff announce in one list, the newest first. */
export function drawerEntries(
  history: readonly NotificationItem[],
  announcements: readonly Announcement[],
  { language, seen }: { language: Language; seen: readonly string[] },
): DrawerEntry[] {
  // Sorting works on the new array and leaves both inputs alone. For equal times the notices stay
  // ahead of the announcements, as the sort is stable.
  return [
    ...history.map((item) => ({ ...item, isAnnouncement: false })),
    ...announcements.map((row) => toEntry(row, language, seen)),
  ].sort((a, b) => timeOf(b) - timeOf(a));
}
