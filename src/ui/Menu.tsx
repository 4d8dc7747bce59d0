/*
 * Shows a button that opens a list of actions in a portal on the body. The button element doubles
 * as the open state: `Menu` keeps it as the anchor while the list is open, and null means closed.
 * On mounting, `MenuList` joins the dialog stack, places itself against the anchor and focuses its
 * first enabled item; on unmounting it gives its place on the stack back. Choosing an item runs
 * its action first, then the click bubbles to the backdrop, which closes the menu.
 */
import {
  type ComponentProps,
  type KeyboardEvent,
  useCallback,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { createPortal } from 'react-dom';
import { stepOfKey } from './dates/stepOfKey';
import { openDialog } from './dialog/stack';
import { Icon } from './Icon';
import { IconButton } from './IconButton';
import { PillButton } from './PillButton';

type IconName = ComponentProps<typeof Icon>['name'];

interface MenuItem {
  /**
   * Also the React key of the item, so the labels within one menu must differ.
   */
  label: string;
  onPress: () => void;
  icon?: IconName;
  danger?: boolean;
  disabled?: boolean;
}

interface MenuProps {
  /** Names the button and its menu. */
  label: string;
  /** `false` is skipped, for `isOwner && { … }`. */
  items: readonly (MenuItem | false)[];
  icon?: IconName;
  /** Shows the label beside the icon. */
  withText?: boolean;
  className?: string;
}

/** A button that opens a short list of actions. */
export function Menu({ label, items, icon = 'more_vert', withText, className }: MenuProps) {
  const button = useRef<HTMLButtonElement>(null);
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const open = () => setAnchor(button.current);
  // Must stay the same function between renders: the effect in `MenuList` depends on it, and would
  // otherwise leave and rejoin the dialog stack and put the focus back on the first item.
  const close = useCallback(() => setAnchor(null), []);
  const opener = {
    ref: button,
    icon,
    'aria-haspopup': 'menu',
    'aria-expanded': anchor !== null,
    className,
  } as const;
  return (
    <>
      {withText ? (
        <PillButton {...opener} tone="plain" onClick={open}>
          {label}
        </PillButton>
      ) : (
        <IconButton {...opener} label={label} onPress={open} />
      )}
      {anchor && <MenuList label={label} items={items} anchor={anchor} onClose={close} />}
    </>
  );
}

const MARGIN = 8;

/** Under the button, or above it where there is no room, and never off the screen. */
function place(list: HTMLElement, anchor: HTMLElement) {
  const { top, bottom, right } = anchor.getBoundingClientRect();
  // For a list 200 px high in a window of 800, a button ending at 590 has it below, since 590 +
  // 200 + 8 = 798. One ending at 600 gives 808, so the list goes above.
  const fitsBelow = bottom + list.offsetHeight + MARGIN <= window.innerHeight;
  list.style.top = `${Math.max(fitsBelow ? bottom : top - list.offsetHeight, MARGIN)}px`;
  // Lines up the right edges of list and button. The outer `max` is applied last, so where the
  // window is too narrow for both margins the left one wins. The list stands in a fixed layer over
  // the window, so these coordinates need no scroll offset.
  list.style.left = `${Math.max(Math.min(right, window.innerWidth - MARGIN) - list.offsetWidth, MARGIN)}px`;
}

/**
 * Read from the page at each key press, so an item that has since been disabled is passed over.
 */
const enabledItems = (list: HTMLElement) => [
  ...list.querySelectorAll<HTMLElement>('[role=menuitem]:enabled'),
];

interface MenuListProps extends Pick<MenuProps, 'label' | 'items'> {
  anchor: HTMLElement;
  onClose: () => void;
}

function MenuList({ label, items, anchor, onClose }: MenuListProps) {
  const panel = useRef<HTMLDivElement>(null);

  // A layout effect, because the list must be measured and placed before the browser paints it.
  useLayoutEffect(() => {
    const list = panel.current;
    if (!list) return undefined;
    // On the stack of dialogs, Escape closes the menu and not the sheet under it.
    const giveBack = openDialog(list, anchor, onClose);
    const follow = () => place(list, anchor);
    follow();
    enabledItems(list)[0]?.focus({ preventScroll: true });
    window.addEventListener('resize', follow);
    return () => {
      window.removeEventListener('resize', follow);
      giveBack();
    };
  }, [anchor, onClose]);

  const onKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    // React passes events from a portal up the component tree, so without this a key pressed here
    // would also reach the handlers around the `Menu`.
    event.stopPropagation();
    if (event.key === 'Tab') return onClose();
    const stops = enabledItems(event.currentTarget);
    const from = stops.indexOf(event.target as HTMLElement);
    // Each key maps to a distance from the focused item. From index 1, Home is -1 and leads to 0,
    // while End is -2 and leads to -1, which `at` reads as the last.
    const step = stepOfKey(event, { ArrowUp: -1, ArrowDown: 1, Home: -from, End: -1 - from });
    if (step === undefined) return;
    event.preventDefault();
    // The remainder wraps past the end: with four items, 3 + 1 becomes 0. Going up from 0 gives
    // -1, which `at` reads as the last. With no enabled item nothing is focused.
    stops.at((from + step) % stops.length)?.focus();
  };

  const choose = (item: MenuItem) => {
    // A dialog that the item opens gives the focus back to whatever has it now.
    anchor.focus({ preventScroll: true });
    item.onPress();
  };

  return createPortal(
    // biome-ignore lint/a11y/noStaticElementInteractions: any press closes the menu
    // biome-ignore lint/a11y/useKeyWithClickEvents: Escape does the same
    <div
      className="fixed inset-0 z-50"
      onClick={(event) => {
        // Keeps the press from the components around the `Menu`, which a portal does not cut off
        // from React events.
        event.stopPropagation();
        onClose();
      }}
    >
      <div
        ref={panel}
        role="menu"
        aria-label={label}
        tabIndex={-1}
        onKeyDown={onKeyDown}
        className="control-card absolute max-h-[calc(100dvh-1rem)] w-max max-w-[calc(100vw-1rem)] min-w-48 animate-pop-in overflow-y-auto p-1.5 shadow-xl outline-none"
      >
        {items
          .filter((item) => item !== false)
          .map((item) => (
            <button
              key={item.label}
              type="button"
              role="menuitem"
              tabIndex={-1}
              disabled={item.disabled}
              onClick={() => choose(item)}
              className={`flex min-h-11 w-full items-center gap-3 rounded-xl px-3 text-left text-sm font-medium -outline-offset-2 enabled:hover:bg-surface-container-high disabled:opacity-50 ${item.danger ? 'text-error' : ''}`}
            >
              {item.icon && <Icon name={item.icon} size={20} />}
              {item.label}
            </button>
          ))}
      </div>
    </div>,
    document.body,
  );
}
