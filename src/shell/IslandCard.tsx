/*
 * Draws one notification as a floating card, as a slim pill or, once expanded, with its full text
 * and action buttons. The entry comes in as a prop, while the expanded state and the length of the
 * queue come from the `useIsland` store. Opening the entry, pressing an action, the close button
 * and an upward swipe all end in `dismiss` with the id of the entry. When the card unmounts, a
 * cleanup deals with the focus and then plays the exit on its element.
 */
import { type CSSProperties, useLayoutEffect, useRef } from 'react';
import { useNavigate } from 'react-router';
import { type NotificationAction, openNotification } from '@/core/notices';
import { knownCategory } from '@/core/notices/categories';
import { openTarget } from '@/core/security';
import { useTranslation } from '@/core/texts';
import { playLeaving } from '@/ui/dialog/leave';
import { returnsFocus } from '@/ui/focusArea';
import { Icon } from '@/ui/Icon';
import { type IslandEntry, useIsland } from './island';
import { islandStyles } from './islandStyles';
import { useSwipeUp } from './useSwipeUp';

/**
 * `tint` is a string of classes, not a colour value. The dot is placed against the corner of the
 * tile, which has to be `relative` for that.
 */
function IconTile({ icon, tint }: { icon: string; tint: string }) {
  return (
    <span
      className={`relative flex size-9 shrink-0 items-center justify-center rounded-full border ${tint}`}
    >
      <Icon name={icon} size={20} />
      <span className="absolute -top-0.5 -right-0.5 size-2.5 animate-breathe rounded-full border-2 border-surface bg-green-500" />
    </span>
  );
}

function RoundButton({
  icon,
  title,
  onPress,
}: {
  icon: string;
  title: string;
  onPress: () => void;
}) {
  // The icon alone has no name, so `title` also serves as the accessible label. The circle is 36
  // pixels wide, and the `after` element widens the area that can be pressed to 44.
  return (
    <button
      type="button"
      title={title}
      aria-label={title}
      onClick={onPress}
      className="flex size-9 shrink-0 items-center justify-center rounded-full text-on-surface-variant transition-colors after:absolute after:size-11 hover:bg-surface-container-high"
    >
      <Icon name={icon} size={20} />
    </button>
  );
}

/**
 * Shared by `Pill` and `Details`, so that `IslandCard` can render either with the same props.
 */
interface ViewProps {
  entry: IslandEntry;
  onOpen: () => void;
  onClose: () => void;
}

function Pill({ entry, onOpen, onClose }: ViewProps) {
  const { t } = useTranslation();
  // With 2 entries in the queue the badge reads "+2"; with none it is left out.
  const waiting = useIsland(({ queue }) => queue.length);
  const setExpanded = useIsland((island) => island.setExpanded);
  // The text is a button beside the round ones, not a button around everything, because HTML
  // doesn't allow one button inside another.
  return (
    <div className="flex min-h-[46px] items-center gap-2.5 p-1.5">
      <IconTile icon={entry.icon} tint={islandStyles[knownCategory(entry.category)].tint} />
      <button type="button" onClick={onOpen} className="min-w-0 flex-1 text-left text-sm">
        <span className="block truncate font-semibold">{entry.title}</span>
        <span className="block truncate text-on-surface-variant">{entry.body}</span>
      </button>
      {waiting > 0 && (
        <span
          className="rounded-full bg-surface-container-high px-2 py-0.5 text-xs font-semibold tabular-nums"
          title={t('user.notices.waiting', { n: waiting })}
        >
          +{waiting}
        </span>
      )}
      <span className="flex">
        <RoundButton
          icon="expand_more"
          title={t('user.notices.expand')}
          onPress={() => setExpanded(true)}
        />
        <RoundButton icon="close" title={t('user.notices.close')} onPress={onClose} />
      </span>
    </div>
  );
}

function ActionButton({ action, onDone }: { action: NotificationAction; onDone: () => void }) {
  const navigate = useNavigate();
  // The target is opened first; `onDone` then dismisses the card, and this button with it.
  const press = () => {
    openTarget(action.url, navigate);
    onDone();
  };
  // `||` rather than `??`, so that an empty label falls back to the title too.
  return (
    <button
      type="button"
      onClick={press}
      className="min-h-11 rounded-full bg-primary/15 px-4 text-sm font-semibold text-primary hover:bg-primary/20"
    >
      {action.label || action.title}
    </button>
  );
}

function Details({ entry, onOpen, onClose }: ViewProps) {
  const { t, language } = useTranslation();
  const setExpanded = useIsland((island) => island.setExpanded);
  // The category serves as an index into `islandStyles` and as part of a text key, so it goes
  // through `knownCategory` before either use.
  const category = knownCategory(entry.category);
  // Spanish gets the 24-hour clock and any other language the American one: a quarter past two in
  // the afternoon is 14:15 or 02:15 PM.
  const time = new Date().toLocaleTimeString(language === 'es' ? 'es-ES' : 'en-US', {
    hour: '2-digit',
    minute: '2-digit',
  });
  return (
    <div className="p-4">
      <div className="flex flex-wrap items-center gap-2 text-xs">
        <span aria-hidden className="text-primary">
          ❖
        </span>
        <span className="font-semibold">Corvelle</span>
        <span
          className={`rounded-full border px-2 py-0.5 font-bold tracking-wide ${islandStyles[category].tint}`}
        >
          {t(`user.notices.categories.${category}`)}
        </span>
        <time className="ml-auto text-on-surface-variant tabular-nums">{time}</time>
        <span className="-my-2 -mr-2 flex">
          <RoundButton
            icon="expand_less"
            title={t('user.notices.collapse')}
            onPress={() => setExpanded(false)}
          />
          <RoundButton icon="close" title={t('user.notices.close')} onPress={onClose} />
        </span>
      </div>
      <button type="button" onClick={onOpen} className="mt-3 flex w-full gap-3 text-left">
        <IconTile icon={entry.icon} tint={islandStyles[category].tint} />
        <span className="min-w-0 flex-1">
          <span className="block font-semibold">{entry.title}</span>
          <span className="mt-0.5 block max-h-[40dvh] overflow-y-auto text-sm whitespace-pre-line text-on-surface-variant">
            {entry.body}
          </span>
        </span>
      </button>
      {entry.actions.length > 0 && (
        <div className="mt-4 flex flex-wrap gap-2">
          {entry.actions.map((action) => (
            <ActionButton key={action.id ?? action.label} action={action} onDone={onClose} />
          ))}
        </div>
      )}
    </div>
  );
}

export default function IslandCard({ entry }: { entry: IslandEntry }) {
  // `hold` is called when the pointer enters the card and `release` when it leaves. A key pressed
  // inside the card calls `release` as well.
  const { isExpanded, dismiss, hold, release } = useIsland();
  const place = useRef<HTMLDivElement>(null);
  // Names the entry by its id, so that the store is told which one is meant and not merely to drop
  // the current one.
  const close = () => dismiss(entry.id);
  const swipe = useSwipeUp(close);

  useLayoutEffect(() => {
    // Kept in a variable, because `place.current` may already be null when the cleanup runs.
    const element = place.current;
    // The cleanup of a layout effect runs while the element is still in the document. With
    // `useEffect` it could run after the removal, too late for the focus and the exit animation.
    return () => {
      // `returnsFocus` is written as a ref callback that returns its cleanup. Here both halves run
      // one after the other at the end of the card's life, before `playLeaving` touches the
      // element.
      returnsFocus(element)();
      if (element) playLeaving(element);
    };
  }, []);

  // An entry without a link is just dismissed. Otherwise the account and the target user go along
  // with the address, so that `openNotification` knows whom it concerns.
  const open = () => {
    const { link: url, accountEmail, targetUserId } = entry;
    if (url) openNotification({ url, accountEmail, targetUserId });
    close();
  };

  // Two different components, so expanding replaces the content. The section with its swipe
  // handlers and the element in `place` stay mounted, and the exit doesn't play.
  const View = isExpanded ? Details : Pill;
  return (
    <div ref={place} className="island-place">
      <section
        {...swipe}
        aria-label={entry.title}
        data-expanded={isExpanded || undefined}
        className="island"
        style={{ '--glow': islandStyles[knownCategory(entry.category)].glow } as CSSProperties}
        onPointerEnter={hold}
        onPointerLeave={release}
        onKeyDown={release}
      >
        <View entry={entry} onOpen={open} onClose={close} />
      </section>
    </div>
  );
}
