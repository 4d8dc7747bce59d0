/*
 * Draws the body of the notifications drawer: a spinner while loading, a message when there is
 * nothing to show, otherwise a scrolling list of entries. It holds no entries of its own. Presses
 * travel up through the callbacks, and the list shrinks when the parent passes fewer entries.
 * Keyboard focus is looked after in two places: an entry about to be deleted hands it to a
 * neighbour, and the empty message carries a ref for when no entry is left.
 */
import type { Ref } from 'react';
import type { NotificationAction } from '@/core/notices/inApp';
import { type Translate, useTranslation } from '@/core/texts';
import { Icon } from '../Icon';
import { ignoreSecondPress } from '../ignoreSecondPress';
import { Spinner } from '../Spinner';
import { useFocusAfterRemoval } from '../useFocusAfterRemoval';
import type { ChipId, DrawerEntry } from './drawerEntries';

/**
 * DrawerList passes these on untouched through its rest props, so a callback added here reaches
 * Entry without a change in between.
 */
interface EntryActions {
  onOpen: (entry: DrawerEntry) => void;
  onAct: (entry: DrawerEntry, action: NotificationAction) => void;
  /**
   * Called for noted entries alone, as announcements get no delete button.
   */
  onDelete: (id: string) => void;
}

interface DrawerListProps extends EntryActions {
  entries: DrawerEntry[];
  /**
   * Only picks the wording of the empty message; the entries arrive already filtered by it.
   */
  chip: ChipId;
  isLoading: boolean;
}

export function DrawerList({ entries, chip, isLoading, ...actions }: DrawerListProps) {
  // Stands before both early returns because React needs the same hooks in the same order on every
  // render. The ref lands on a paragraph in NoEntries, which is mounted only when the length is 0
  // and loading is over.
  const none = useFocusAfterRemoval<HTMLParagraphElement>(entries.length);
  // Tested before the length, so that a list still being fetched isn't reported as empty. Entries
  // already at hand wait behind the spinner too.
  if (isLoading) {
    return (
      <div className="flex flex-1 items-center justify-center">
        <Spinner size="lg" />
      </div>
    );
  }
  if (entries.length === 0) return <NoEntries chip={chip} title={none} />;
  return (
    <ul className="flex min-h-0 flex-1 flex-col gap-2 overflow-y-auto overscroll-contain px-4 pb-4">
      {entries.map((entry) => (
        <Entry key={entry.id} entry={entry} {...actions} />
      ))}
    </ul>
  );
}

/**
 * The titled paragraph has tabIndex -1: script can focus it, but Tab passes it by. For a chip
 * other than 'all' the module's name is looked up first and put into the sentence, so 'finance'
 * needs the text user.drawer.chips.finance.
 */
function NoEntries({ chip, title }: { chip: ChipId; title: Ref<HTMLParagraphElement> }) {
  const { t } = useTranslation();
  return (
    <div className="flex flex-1 flex-col items-center justify-center px-8 pb-16 text-center">
      <span className="mb-4 flex size-16 items-center justify-center rounded-2xl bg-primary/10 text-primary">
        <Icon name="notifications" size={32} />
      </span>
      <p ref={title} tabIndex={-1} className="font-semibold outline-none">
        {t('user.announcements.empty')}
      </p>
      <p className="mt-1 text-sm text-on-surface-variant">
        {chip === 'all'
          ? t('user.drawer.nothingNew')
          : t('user.drawer.nothingIn', { module: t(`user.drawer.chips.${chip}`) })}
      </p>
    </div>
  );
}

function dateOf(timestamp: string, t: Translate): string {
  const date = new Date(timestamp);
  // An empty timestamp fails the first test. One such as 'abc' passes it but gives a date whose
  // getTime is NaN, which would be printed as "Invalid Date". Both end in the text for now.
  return timestamp && !Number.isNaN(date.getTime())
    ? date.toLocaleDateString(t('common.locale'), { day: '2-digit', month: 'short' })
    : t('user.drawer.now');
}

/** Goes on with the next entry, or the one before the last, when this one leaves the list. */
function focusNeighbour(button: Element) {
  const entry = button.closest('li');
  // In a list of three, deleting the second goes on to the third, and deleting the third falls
  // back to the second. A sole entry has neither sibling, so nothing is focused here.
  const neighbour = entry?.nextElementSibling ?? entry?.previousElementSibling;
  // Finds the button that opens the neighbour, because it is the first in the markup of Entry.
  // Placing another button ahead of it would move the focus there.
  neighbour?.querySelector('button')?.focus();
}

/**
 * The list item is positioned so that the title button's stretched layer fills this entry and no
 * more. The row of actions is positioned too and comes later, which lifts it above that layer;
 * otherwise a press on an action would open the entry. Announcements show their whole text with
 * its line breaks, while other entries are cut to two lines and keep room at the right for the
 * delete button.
 */
function Entry({ entry, onOpen, onAct, onDelete }: EntryActions & { entry: DrawerEntry }) {
  const { t } = useTranslation();
  const { body, icon, timestamp, read, accountEmail, isAnnouncement, actions } = entry;
  // An empty title falls back as well. The result also goes into the delete button's label, which
  // tells the otherwise equal buttons apart for a screen reader.
  const title = entry.title || t('user.push.title');
  return (
    <li
      className={`relative flex shrink-0 gap-3 rounded-2xl border p-3 transition-colors ${read ? 'border-outline-variant/40' : 'border-primary/30 bg-primary/8'}`}
    >
      <span
        className={`flex size-10 shrink-0 items-center justify-center rounded-xl ${read ? 'bg-surface-container text-on-surface-variant' : 'bg-primary/15 text-primary'}`}
      >
        <Icon name={icon || 'notifications'} size={20} />
      </span>
      <div className="min-w-0 flex-1">
        {/* The button covers the whole entry; those within stand above it. */}
        <button
          type="button"
          onClick={() => onOpen(entry)}
          className={`w-full text-left wrap-anywhere after:absolute after:inset-0 after:rounded-2xl ${isAnnouncement ? '' : 'pr-8'} ${read ? 'font-medium text-on-surface-variant' : 'font-semibold'}`}
        >
          {title}
          {!read && (
            <span
              role="img"
              aria-label={t('user.announcements.new')}
              className="ml-2 inline-block size-2 rounded-full bg-primary align-middle"
            />
          )}
        </button>
        {accountEmail && <p className="truncate text-xs text-on-surface-variant">{accountEmail}</p>}
        <p
          className={`text-sm wrap-anywhere text-on-surface-variant ${isAnnouncement ? 'whitespace-pre-line' : 'line-clamp-2'}`}
        >
          {body}
        </p>
        <time
          dateTime={timestamp || undefined}
          className="mt-1 block text-xs text-on-surface-variant"
        >
          {dateOf(timestamp, t)}
        </time>
        {actions.length > 0 && (
          <div className="relative mt-2 flex flex-wrap gap-2">
            {actions.map((action, place) => (
              <button
                // biome-ignore lint/suspicious/noArrayIndexKey: the actions of an entry never change
                key={place}
                type="button"
                onClick={() => onAct(entry, action)}
                className="flex min-h-11 items-center gap-1.5 rounded-full border border-outline-variant bg-surface px-4 text-sm font-semibold transition-colors hover:bg-surface-container-high"
              >
                <Icon name={action.icon || 'check_circle'} size={18} />
                {action.label || action.title}
              </button>
            ))}
          </div>
        )}
      </div>
      {!isAnnouncement && (
        <button
          type="button"
          title={t('common.delete')}
          aria-label={`${t('common.delete')}: ${title}`}
          onClickCapture={ignoreSecondPress}
          onClick={({ currentTarget }) => {
            // Has to come before the deletion: the neighbours are found through this list item,
            // and a focused button that leaves the page takes the focus with it.
            focusNeighbour(currentTarget);
            onDelete(entry.id);
          }}
          className="absolute top-0.5 right-0.5 flex size-11 items-center justify-center rounded-full text-on-surface-variant transition-colors hover:text-error"
        >
          <Icon name="delete" size={18} />
        </button>
      )}
    </li>
  );
}
