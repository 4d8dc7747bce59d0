import { type Announcement, isAnnouncementVisible } from '@/core/system/announcements';
import { toDateTimeLocalValue } from './dates';

/** The editor's fields; the bounds are local times, as `datetime-local` fields hold them. */
export const toForm = (row?: Announcement) => ({
  title: row?.title ?? '',
  message: row?.message ?? '',
  type: row?.type || 'info',
  is_active: row?.is_active ?? true,
  display_type: row?.display_type || 'banner',
  starts_at: toDateTimeLocalValue(row?.starts_at),
  ends_at: toDateTimeLocalValue(row?.ends_at),
  target_url: row?.target_url ?? '',
  target_button_text: row?.target_button_text ?? '',
});

export type AnnouncementForm = ReturnType<typeof toForm>;

export function toColumns(form: AnnouncementForm) {
  const bound = (time: string) =>
    time && form.display_type !== 'banner' ? new Date(time).toISOString() : null;
  return {
    ...form,
    // Blank while an author's own text has been chosen and not typed.
    target_button_text: form.target_button_text.trim(),
    starts_at: bound(form.starts_at),
    ends_at: bound(form.ends_at),
  };
}

export type AnnouncementColumns = ReturnType<typeof toColumns>;

/** A push must not announce what its readers can't find in the application. */
export const isWorthAPush = (columns: AnnouncementColumns, now: number) =>
  columns.is_active && isAnnouncementVisible(columns, now);

/** Such an announcement would show nowhere. */
export const endsBeforeStart = ({ display_type, starts_at, ends_at }: AnnouncementForm) =>
  display_type === 'persistent' && starts_at !== '' && ends_at !== '' && ends_at <= starts_at;
