/*
 * Renders one announcement with its type, display, author and term, beside the controls that
 * change it. Switching, resending and deleting all pass through `guarded`, which asks for the PIN
 * and then hands the work to useWrite; the latter two are confirmed in a dialog first. Editing is
 * left to the parent through onEdit.
 */
import { useState } from 'react';
import { announcementTexts, isAnnouncementVisible } from '@/core/system/announcements';
import { useTranslation } from '@/core/texts';
import { ConfirmationModal } from '@/ui/ConfirmationModal';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { Toggle } from '@/ui/Toggle';
import {
  deleteAnnouncement,
  type ListedAnnouncement,
  resendAnnouncement,
  setAnnouncementActive,
} from '../data/announcements';
import { useRequestPin } from '../pin/PinGate';
import { formatDay, formatTime } from '../rules/dates';
import { showSuccess, useWrite } from '../shared/feedback';
import { Chip, type Tone } from '../shared/tones';
import { goneOr, showOutcome } from './outcome';

/**
 * Partial because a row's type is a plain string: an unlisted type gets no tone here, and its
 * label falls back to the raw type.
 */
const TYPE_TONES: Partial<Record<string, Tone>> = {
  info: 'blue',
  warning: 'warning',
  success: 'success',
  error: 'error',
  changelog: 'purple',
};

interface AnnouncementCardProps {
  row: ListedAnnouncement;
  onEdit: () => void;
}

/**
 * The title and message are picked for the language of the interface, so the card can show other
 * texts than the ones another admin sees.
 */
export function AnnouncementCard({ row, onEdit }: AnnouncementCardProps) {
  const { t, language } = useTranslation();
  const { title, message } = announcementTexts(row, language);
  const isPersistent = row.display_type === 'persistent';
  // Gives null for an open end, which the filter below removes. The date is formatted in the
  // locale of the browser, not in the language chosen in the app.
  const bound = (word: string, time: string | null) =>
    time &&
    `${word} ${new Date(time).toLocaleString(undefined, { dateStyle: 'short', timeStyle: 'short' })}`;
  // With both ends set this reads "from … - to …"; with only an end it is the "to …" part without
  // a dash. With neither it is an empty string, and the line with the clock is not rendered. That
  // line is also limited to persistent announcements.
  const term = [
    bound(t('admin.announcements.from'), row.starts_at),
    bound(t('admin.announcements.to'), row.ends_at),
  ]
    .filter(Boolean)
    .join(' - ');

  return (
    <article
      aria-label={title}
      className="control-card items-center gap-4 space-y-2 p-4 md:flex md:space-y-0"
    >
      <div className="min-w-0 flex-1 space-y-1 text-sm text-on-surface-variant">
        <div className="flex flex-wrap items-center gap-1.5 text-xs">
          <Chip tone={TYPE_TONES[row.type]} className="uppercase">
            {t(`adminPage.announcements.types.${row.type as 'info'}`, row.type)}
          </Chip>
          <Chip icon={isPersistent ? 'notifications_active' : 'campaign'}>
            {t(
              isPersistent ? 'admin.announcements.persistent' : 'admin.announcements.globalBanner',
            )}
          </Chip>
          {!row.is_active && <Chip tone="warning">{t('admin.announcements.inactive')}</Chip>}
          {formatDay(row.created_at)}, {formatTime(row.created_at)}
        </div>
        <h3
          className={`truncate text-base font-semibold ${row.is_active ? 'text-on-surface' : ''}`}
        >
          {title}
        </h3>
        <p className="line-clamp-2">{message}</p>
        <p className="text-xs">
          {t('admin.announcements.by')} {row.users?.full_name || row.users?.email || 'Admin'}
        </p>
        {isPersistent && term && (
          <p className="flex items-center gap-1 text-xs">
            <Icon name="schedule" size={16} />
            {term}
          </p>
        )}
      </div>
      <AnnouncementActions row={row} onEdit={onEdit} />
    </article>
  );
}

/**
 * The controls of the card. The fieldset disables them together while a write is running, so a
 * second change can't be started from here in the meantime.
 */
function AnnouncementActions({ row, onEdit }: AnnouncementCardProps) {
  const { t } = useTranslation();
  const requestPin = useRequestPin();
  // One state serves both dialogs, so they can't be open at the same time; undefined means that
  // neither is.
  const [question, ask] = useState<'resend' | 'delete'>();
  // The first text labels the error, and goneOr builds the message for the user, with the general
  // failure text to fall back on.
  const [write, isBusy] = useWrite('Error changing announcement:', goneOr(t('adminPage.failed')));

  // The dialog is closed first, so that it doesn't stay open beside the PIN request. The action is
  // passed on as a function and starts only when requestPin calls back; if that never happens,
  // nothing is written. The toggle has no dialog, and for it the reset changes nothing.
  function guarded(actionName: string, action: () => Promise<unknown>) {
    ask(undefined);
    requestPin(actionName, () => write(action));
  }

  async function resend() {
    // Arguments are evaluated in order, but showOutcome itself runs only after the resend has
    // succeeded. A failure skips it and is left to useWrite.
    showOutcome(t('adminPage.announcements.resent'), await resendAnnouncement(row.id), 'send');
  }

  // The success message comes after the await, so a failed delete rejects and never reports
  // success.
  async function remove() {
    await deleteAnnouncement(row.id);
    showSuccess(t('adminPage.announcements.deleted'), 'delete');
  }

  return (
    <fieldset disabled={isBusy} className="flex min-w-0 items-center">
      <Toggle
        ariaLabel={t('admin.announcements.active')}
        checked={row.is_active}
        onChange={(isOn) =>
          guarded(
            t(isOn ? 'adminPage.announcements.activate' : 'adminPage.announcements.pause'),
            () => setAnnouncementActive(row.id, isOn),
          )
        }
      />
      <span className="mr-auto min-w-16 pl-2 text-sm text-on-surface-variant">
        {t(row.is_active ? 'admin.announcements.active' : 'admin.announcements.inactive')}
      </span>
      {/* Outside its term nobody would see it. */}
      {isAnnouncementVisible(row) && (
        <IconButton
          icon="send"
          label={t('admin.announcements.resend')}
          onPress={() => ask('resend')}
        />
      )}
      <IconButton icon="edit" label={t('admin.announcements.edit')} onPress={onEdit} />
      <IconButton
        icon="delete"
        variant="danger"
        label={t('admin.announcements.delete')}
        onPress={() => ask('delete')}
      />
      <ConfirmationModal
        isOpen={question === 'resend'}
        icon="send"
        isDestructive={false}
        title={t('admin.announcements.confirmResendTitle')}
        message={t('admin.announcements.confirmResendMessage')}
        confirmText={t('admin.announcements.resend')}
        onClose={() => ask(undefined)}
        onConfirm={() => guarded(t('adminPage.announcements.resend'), resend)}
      />
      <ConfirmationModal
        isOpen={question === 'delete'}
        title={t('admin.announcements.confirmDeleteTitle')}
        message={t('admin.announcements.confirmDeleteMessage')}
        confirmText={t('admin.announcements.delete')}
        onClose={() => ask(undefined)}
        onConfirm={() => guarded(t('admin.announcements.deleteAnnouncement'), remove)}
      />
    </fieldset>
  );
}
