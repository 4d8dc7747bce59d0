/*
 * Joins two sources in one drawer: notices from the history store and current announcements from
 * the server. They are merged, filtered by the chosen chip and handed to the parts that draw them.
 * Read state is kept apart: a notice is marked in the store, an announcement by its key in a list
 * on the device. Opening the drawer counts as seeing the announcements, and a window event then
 * tells the top bar to count again.
 */
import { useEffect, useState } from 'react';
import { useNavigate } from 'react-router';
import { useNotificationStore } from '@/core/notices/history';
import type { NotificationAction } from '@/core/notices/inApp';
import { showToast } from '@/core/notices/toast';
import { openTarget } from '@/core/security';
import {
  addAnnouncementKeys,
  announcementKey,
  readAnnouncementKeys,
} from '@/core/system/announcements';
import { useTranslation } from '@/core/texts';
import { DialogFrame } from '../dialog/DialogFrame';
import { ANNOUNCEMENTS_READ, useAnnouncements } from './announcements';
import { DrawerList } from './DrawerList';
import { DrawerFooter, DrawerHeader, ModuleChips, StatusStrip } from './DrawerParts';
import { type ChipId, type DrawerEntry, drawerEntries, passesChip } from './drawerEntries';

interface NotificationsDrawerProps {
  isOpen: boolean;
  onClose: () => void;
}

/** The announcements of the moment, and what this device has shown of them. */
function useSeenAnnouncements(isOpen: boolean) {
  const { announcements = [], error, isLoading } = useAnnouncements();
  // Read from the device once, on mount; later changes come through markSeen.
  const [seen, setSeen] = useState(() => readAnnouncementKeys('readAnnouncements'));
  const keys = announcements.map(announcementKey);
  const hasUnseen = keys.some((key) => !seen.includes(key));

  // The keys are stored before the event goes out, because the listener in useUnseenAnnouncements
  // reads them back. Without announcements nothing is written, but the event is still sent.
  const markSeen = () => {
    if (keys.length > 0) setSeen(addAnnouncementKeys('readAnnouncements', keys));
    window.dispatchEvent(new Event(ANNOUNCEMENTS_READ));
  };

  // Has no dependency list and so runs after each render, which also catches an announcement that
  // arrives while the drawer is open. The hasUnseen test ends the cycle: markSeen changes the
  // state, and the next render finds nothing unseen.
  useEffect(() => {
    if (isOpen && hasUnseen) markSeen();
  });
  // Bound to the error, so that one failure isn't logged again on each render.
  useEffect(() => {
    if (error) console.error('Error fetching announcements for drawer:', error);
  }, [error]);

  return { announcements, seen, markSeen, isLoading };
}

export function NotificationsDrawer({ isOpen, onClose }: NotificationsDrawerProps) {
  const { t, language } = useTranslation();
  const navigate = useNavigate();
  const history = useNotificationStore();
  const { announcements, seen, markSeen, isLoading } = useSeenAnnouncements(isOpen);
  const [chip, setChip] = useState<ChipId>('all');
  // Must stay below the hooks, which have to run while closed too. The chosen chip thus survives
  // closing for as long as this component stays mounted.
  if (!isOpen) return null;

  const entries = drawerEntries(history.notifications, announcements, { language, seen }).filter(
    (entry) => passesChip(entry, chip),
  );

  // An announcement needs no marking, as it was noted when the drawer opened. An entry without a
  // link leaves the drawer open.
  const open = ({ id, isAnnouncement, link }: DrawerEntry) => {
    if (!isAnnouncement) history.markAsRead(id);
    if (!link) return;
    onClose();
    // In place of the step on the history that lets Back close the drawer.
    openTarget(link, (path) => navigate(path, { replace: true }));
  };
  // The action gives only its wording to the toast; where to go is decided by the link of the
  // entry, through open.
  const act = (entry: DrawerEntry, { label, title }: NotificationAction) => {
    showToast({
      message: t('user.drawer.done', { action: label || title || '' }),
      icon: 'check',
    });
    open(entry);
  };
  // Covers both sources and whatever the chosen chip hides.
  const markAllRead = () => {
    history.markAllAsRead();
    markSeen();
  };

  const title = t('user.announcements.notifications');
  return (
    <DialogFrame placement="drawer" onClose={onClose} label={title}>
      <DrawerHeader title={title} onClose={onClose} />
      <ModuleChips chosen={chip} onChoose={setChip} />
      <StatusStrip entries={entries} onMarkRead={markAllRead} />
      <DrawerList
        entries={entries}
        chip={chip}
        isLoading={isLoading}
        onOpen={open}
        onAct={act}
        onDelete={history.deleteNotification}
      />
      <DrawerFooter saved={history.notifications.length} onEmpty={history.clearAll} />
    </DialogFrame>
  );
}
