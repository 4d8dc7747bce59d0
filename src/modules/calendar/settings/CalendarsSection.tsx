/*
 * Lists the calendars with a button to configure and one to delete each, and a button below to
 * create another. What is open lives in two `useSheet` values: `editing` holds the editor's props
 * and `deleting` the calendar to be confirmed. A row's buttons only set these values; the deletion
 * itself runs from the dialog's `onDelete`. The list comes from `useCalendars`, and `ListState`
 * decides when the rows or the empty text are shown.
 */
import { showToast } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { AddButton } from '@/ui/AddButton';
import { resolveColorBackground } from '@/ui/colors';
import { DeleteDialog } from '@/ui/DeleteDialog';
import { IconButton } from '@/ui/IconButton';
import { ListState } from '@/ui/ListState';
import { Pill } from '@/ui/Pill';
import { SettingsCard } from '@/ui/SettingsCard';
import { useSheet } from '@/ui/useSheet';
import { useDeleteCalendar } from '../data/calendars';
import { useCalendars } from '../data/entries';
import { CalendarEditorModal } from '../editors/CalendarEditorModal';
import { type Calendar, isHabit } from '../rules/entry';

export function CalendarsSection() {
  const { t } = useTranslation();
  const calendars = useCalendars();
  const remove = useDeleteCalendar();
  // The calendar is wrapped in an object because creating has none: `{}` is still truthy and opens
  // the editor, where a bare `undefined` would leave it closed.
  const [editing, edit, closeEditor] = useSheet<{ calendar?: Calendar }>();
  const [deleting, askToDelete, closeDeleting] = useSheet<Calendar>();

  // A refused deletion rejects here, before the toast, and the rejection passes on to the dialog
  // that called `onDelete`. Catching it here would make a failure look like a success to the
  // dialog.
  const deleteCalendar = async (id: string) => {
    await remove.mutateAsync(id);
    showToast({ message: t('calendarSettings.deleted'), icon: 'delete' });
  };

  // The labels of the icon buttons include the calendar's name, since the icons are the same in
  // each row and a screen reader couldn't tell them apart. Editor and dialog are rendered only
  // while their value is set, so closing one unmounts it and drops its state.
  return (
    <SettingsCard title={t('calendarSettings.activeCalendars')}>
      <ListState
        query={calendars}
        empty={<p className="p-4 text-on-surface-variant">{t('calendarSettings.noCalendars')}</p>}
      >
        {(rows) => (
          <ul className="divide-y divide-outline-variant/60">
            {rows.map((calendar) => (
              <li
                key={calendar.id}
                className="flex min-h-16 flex-wrap items-center justify-end py-2 pr-2 pl-4"
              >
                <span
                  className={`size-3.5 shrink-0 rounded-full ${resolveColorBackground(calendar.color)}`}
                />
                <span className="flex min-w-0 flex-1 basis-24 flex-wrap items-center gap-x-2 px-3">
                  <span className="min-w-0 font-medium">{calendar.name}</span>
                  <Pill
                    color={
                      isHabit(calendar)
                        ? 'bg-orange-500/15 text-orange-500'
                        : 'bg-blue-500/15 text-blue-500'
                    }
                    className="uppercase"
                  >
                    {t(
                      isHabit(calendar)
                        ? 'calendarSettings.trackingBadge'
                        : 'calendarSettings.eventBadge',
                    )}
                  </Pill>
                </span>
                <IconButton
                  icon="tune"
                  label={`${t('calendarSettings.configureCalendar')}: ${calendar.name}`}
                  onPress={() => edit({ calendar })}
                />
                <IconButton
                  icon="delete"
                  variant="danger"
                  label={`${t('calendarSettings.deleteCalendar')}: ${calendar.name}`}
                  onPress={() => askToDelete(calendar)}
                />
              </li>
            ))}
          </ul>
        )}
      </ListState>
      <div className="p-4">
        <AddButton onPress={() => edit({})}>{t('calendarSettings.createCalendar')}</AddButton>
      </div>
      {editing && <CalendarEditorModal {...editing} onClose={closeEditor} />}
      {deleting && (
        <DeleteDialog
          title={t('calendarSettings.deleteTitle')}
          message={t('calendarSettings.deleteConfirm')}
          onDelete={() => deleteCalendar(deleting.id)}
          onClose={closeDeleting}
        />
      )}
    </SettingsCard>
  );
}
