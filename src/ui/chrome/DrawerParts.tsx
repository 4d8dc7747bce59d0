/*
 * Supplies the fixed parts around the drawer's list: heading with close button, row of module
 * chips, strip with the unread count, and footer for emptying the history. All of them are driven
 * by props and keep no state, so each press goes to the parent, which passes back new values.
 */
import { useTranslation } from '@/core/texts';
import { Icon } from '../Icon';
import { type ChipId, chips, type DrawerEntry } from './drawerEntries';

export function DrawerHeader({ title, onClose }: { title: string; onClose: () => void }) {
  const { t } = useTranslation();
  return (
    <header className="flex items-start gap-2 px-5 pt-5 pb-3">
      <div className="min-w-0 flex-1">
        <h2 className="text-xl font-bold">{title}</h2>
        <p className="text-sm text-on-surface-variant">{t('user.drawer.subtitle')}</p>
      </div>
      <button
        type="button"
        aria-label={t('common.close')}
        onClick={onClose}
        className="-mt-1 -mr-2 flex size-11 shrink-0 items-center justify-center rounded-full text-on-surface-variant transition-colors hover:bg-surface-container-high"
      >
        <Icon name="close" />
      </button>
    </header>
  );
}

interface ModuleChipsProps {
  chosen: ChipId;
  onChoose: (id: ChipId) => void;
}

/**
 * The chips appear in the order of the shared array. An id marks the pressed chip, is what
 * onChoose receives and completes the text key, so a new chip also needs a text under
 * user.drawer.chips.
 */
export function ModuleChips({ chosen, onChoose }: ModuleChipsProps) {
  const { t } = useTranslation();
  return (
    <div className="chrome-chips px-5 py-1">
      {chips.map(({ id, icon }) => (
        <button
          key={id}
          type="button"
          aria-pressed={id === chosen}
          onClick={() => onChoose(id)}
          className="chrome-chip"
        >
          <Icon name={icon} size={18} />
          {t(`user.drawer.chips.${id}`)}
        </button>
      ))}
    </div>
  );
}

/**
 * The negative side margin cancels the padding, which keeps the wording in line with the edge of
 * the row while the hover shape reaches beyond it.
 */
const textButton =
  '-mx-3 min-h-11 rounded-full px-3 text-sm font-semibold text-primary transition-colors hover:bg-primary/10';

interface StatusStripProps {
  /**
   * The parent passes what the chosen chip lets through, so the count follows the chip.
   */
  entries: DrawerEntry[];
  onMarkRead: () => void;
}

/**
 * The button stays as long as there are entries, even if all are read. The status element stays
 * mounted while its text changes, which lets screen readers announce the new count.
 */
export function StatusStrip({ entries, onMarkRead }: StatusStripProps) {
  const { t } = useTranslation();
  // Five entries of which two are read give 3; an empty list gives 0 and so the up-to-date text.
  const unread = entries.filter(({ read }) => !read).length;
  return (
    <div className="flex min-h-12 shrink-0 flex-wrap items-center justify-between px-5 text-sm text-on-surface-variant">
      <span role="status">
        {unread > 0 ? t('user.drawer.unread', { n: unread }) : t('user.drawer.upToDate')}
      </span>
      {entries.length > 0 && (
        <button type="button" onClick={onMarkRead} className={textButton}>
          {t('user.drawer.markRead')}
        </button>
      )}
    </div>
  );
}

/**
 * The number saved covers the noted history alone, whatever the chip, so the footer can be absent
 * while announcements are still listed. Exactly 1 takes the singular text, and 2 or more the other
 * with n filled in.
 */
export function DrawerFooter({ saved, onEmpty }: { saved: number; onEmpty: () => void }) {
  const { t } = useTranslation();
  if (saved === 0) return null;
  return (
    <footer className="flex shrink-0 flex-wrap items-center justify-between border-t border-outline-variant/60 px-5 py-2 text-sm text-on-surface-variant">
      {t(saved === 1 ? 'user.drawer.savedOne' : 'user.drawer.saved', { n: saved })}
      <button type="button" onClick={onEmpty} className={textButton}>
        {t('user.drawer.empty')}
      </button>
    </footer>
  );
}
