/*
 * Lists the announcements as cards and opens the editor for a new or an existing one. ListState
 * takes the query and renders either the empty state or the rows, and each card hands its own row
 * back through onEdit.
 */
import type { Announcement } from '@/core/system/announcements';
import { useTranslation } from '@/core/texts';
import { EmptyState } from '@/ui/EmptyState';
import { ListState } from '@/ui/ListState';
import { PillButton } from '@/ui/PillButton';
import { useSheet } from '@/ui/useSheet';
import { useAnnouncements } from '../data/announcements';
import { TabPage } from '../shared/layout';
import { AnnouncementCard } from './AnnouncementCard';
import { AnnouncementEditor } from './AnnouncementEditor';

export default function AdminAnnouncementsTab() {
  const { t } = useTranslation();
  const announcements = useAnnouncements();
  // An empty object opens a blank editor, and one with a row edits that row. The editor is mounted
  // only while this value is set, so each opening after a close starts with a new draft.
  const [editor, edit, close] = useSheet<{ announcement?: Announcement }>();
  return (
    <TabPage
      title={t('admin.announcements.title')}
      subtitle={t('admin.announcements.subtitle')}
      action={
        <PillButton tone="filled" icon="add" onClick={() => edit({})}>
          {t('admin.announcements.new')}
        </PillButton>
      }
    >
      <ListState
        query={announcements}
        empty={<EmptyState icon="campaign" title={t('admin.announcements.empty')} />}
      >
        {(rows) => (
          <div className="space-y-3">
            {rows.map((row) => (
              <AnnouncementCard key={row.id} row={row} onEdit={() => edit({ announcement: row })} />
            ))}
          </div>
        )}
      </ListState>
      {editor && <AnnouncementEditor {...editor} onClose={close} />}
    </TabPage>
  );
}
