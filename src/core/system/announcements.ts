import { readLocalJson, writeLocal } from '../device/localValues';
import type { Language } from '../texts';

/** A row of `app_announcements`: what staff tell everybody. */
export interface Announcement {
  id: string;
  title: string;
  message: string;
  /** Per language code an object with `title` and `message`; both may be missing. */
  translations: unknown;
  type: string;
  display_type: string;
  is_active: boolean;
  starts_at: string | null;
  ends_at: string | null;
  created_at: string;
  /** Changes whenever staff send the announcement again. */
  last_sent_at: string | null;
  target_url: string | null;
  link: string | null;
  target_button_text: string | null;
}

type Term = Pick<Announcement, 'display_type' | 'starts_at' | 'ends_at'>;

/** Whether an active announcement belongs into the bell's list. Banners always do, whatever their dates. */
export function isAnnouncementVisible(
  { display_type, starts_at, ends_at }: Term,
  now = Date.now(),
): boolean {
  if (display_type === 'banner') return true;
  if (display_type !== 'persistent') return false;
  return !(starts_at && Date.parse(starts_at) > now) && !(ends_at && Date.parse(ends_at) < now);
}

/** An announcement that staff send again gets another key, so everybody sees it as new. */
export const announcementKey = ({
  id,
  last_sent_at,
  created_at,
}: Pick<Announcement, 'id' | 'last_sent_at' | 'created_at'>) =>
  `${id}_${last_sent_at || created_at}`;

type Texts = Pick<Announcement, 'title' | 'message'>;

/** Each of the two texts in the reader's language where staff have written it, else as it stands in the row. */
export function announcementTexts(
  announcement: Texts & Pick<Announcement, 'translations'>,
  language: Language,
): Texts {
  const translations = announcement.translations as Record<string, Partial<Texts> | null> | null;
  const translated = translations?.[language];
  return {
    title: translated?.title || announcement.title,
    message: translated?.message || announcement.message,
  };
}

type KeyList = 'readAnnouncements' | 'dismissedAnnouncements';

/** Keys of announcements this device has shown in the bell's list, or whose banner was closed. */
export function readAnnouncementKeys(list: KeyList): string[] {
  const stored = readLocalJson(list);
  return Array.isArray(stored) ? stored.filter((key) => typeof key === 'string') : [];
}

/** Adds keys at the end of the list, and returns the whole list. */
export function addAnnouncementKeys(list: KeyList, keys: readonly string[]): string[] {
  const all = [...new Set([...readAnnouncementKeys(list), ...keys])];
  writeLocal(list, JSON.stringify(all));
  return all;
}
