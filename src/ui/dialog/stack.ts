import { focusArea } from '../focusArea';

interface OpenDialog {
  panel: HTMLElement;
  opener: Element | null;
  close: () => void;
  /** The tab stops around the button just pressed, nearest first: the press may disable or remove it. */
  around?: { before: HTMLElement[]; after: HTMLElement[] };
}

/** Open dialogs, the topmost last: only that one answers to Escape and keeps the focus. */
const open: OpenDialog[] = [];

const CAN_FOCUS = ':is(a[href], button, input, select, textarea, summary, [tabindex])';
const FOCUSABLE = `${CAN_FOCUS}:not(:disabled, [tabindex="-1"])`;

const isShown = (element: HTMLElement) =>
  element.checkVisibility?.({ visibilityProperty: true }) ?? true;

/** In an open combobox, Escape first closes its list, not the dialog. */
const isOpenCombobox = (target: EventTarget | null) =>
  target instanceof HTMLElement && target.matches('[role=combobox][aria-expanded=true]');

const stopsOf = (panel: HTMLElement) =>
  [...panel.querySelectorAll<HTMLElement>(FOCUSABLE)].filter(isShown);

/** Tab passes over the other radio buttons of a group. */
const isSameGroup = (one: Element, other: Element) =>
  one instanceof HTMLInputElement &&
  other instanceof HTMLInputElement &&
  one.type === 'radio' &&
  one.name === other.name;

let pressed: HTMLElement | SVGElement | null = null;

const notePress = ({ target }: Event) => {
  pressed = target as HTMLElement | SVGElement;
};

/** A press on a text focuses the panel, list or scrolled body around it, but Tab goes on from the text. */
function focusPressed() {
  const area = document.activeElement;
  const text = pressed?.closest('svg') ?? pressed;
  pressed = null;
  if (!text || text === area || !area?.matches('[tabindex]:not(a, button, input)')) return;
  // A control that didn't take the focus, since it was disabled, must stay a tab stop; and from a gap
  // between controls Tab would go back to the first of them.
  if (text.closest(CAN_FOCUS) === area && !text.querySelector(CAN_FOCUS)) focusArea(text);
}

function keepFocusInside({ panel, around }: OpenDialog, event: KeyboardEvent) {
  focusPressed();
  const stops = stopsOf(panel);
  const first = stops.at(0) ?? panel;
  const last = stops.at(-1) ?? panel;
  const focused = document.activeElement;
  const inside = panel.contains(focused) && focused !== panel;
  const onwards = event.shiftKey
    ? Node.DOCUMENT_POSITION_PRECEDING
    : Node.DOCUMENT_POSITION_FOLLOWING;
  // A text that has taken the focus is no stop itself, and may stand behind the last one.
  const hasNext = stops.some(
    (stop) =>
      focused && !isSameGroup(focused, stop) && focused.compareDocumentPosition(stop) & onwards,
  );
  if (inside && hasNext) return;
  event.preventDefault();
  const nearby = focused === document.body ? around?.[event.shiftKey ? 'before' : 'after'] : [];
  const neighbour = nearby?.find((stop) => stops.includes(stop));
  (neighbour ?? (event.shiftKey ? last : first)).focus();
}

function onKeyDown(event: KeyboardEvent) {
  const top = open.at(-1);
  if (!top || event.isComposing) return;
  if (event.key === 'Tab') {
    keepFocusInside(top, event);
    top.around = undefined;
  }
  if ([' ', 'Enter'].includes(event.key) && event.target instanceof HTMLButtonElement) {
    const stops = stopsOf(top.panel);
    const at = stops.indexOf(event.target);
    top.around = { before: stops.slice(0, at).reverse(), after: stops.slice(at + 1) };
  }
  if (event.key === 'Escape' && !isOpenCombobox(event.target)) {
    event.preventDefault();
    event.stopPropagation();
    top.close();
  }
}

function lockPage() {
  const root = document.documentElement;
  const scrollbar = window.innerWidth - root.clientWidth;
  root.style.overflow = 'hidden';
  root.style.paddingRight = `${Math.max(scrollbar, 0)}px`;
}

function unlockPage() {
  document.documentElement.style.overflow = '';
  document.documentElement.style.paddingRight = '';
}

const surroundingsOf = (element?: Element | null): HTMLElement[] =>
  element?.parentElement && element.parentElement !== document.body
    ? [element.parentElement, ...surroundingsOf(element.parentElement)]
    : [];

/** As Escape does. */
export const leaveTopmost = () => open.at(-1)?.close();

/** Takes the focus, and returns what gives it back. `before` is what had it before the dialog was rendered. */
export function openDialog(panel: HTMLElement, before: Element | null, close: () => void) {
  const focused = document.activeElement;
  // The dialog that held `before` was replaced by this one, and has just given the focus back.
  const isReplacing = !before?.isConnected && focused !== document.body;
  const opener = isReplacing ? focused : before;
  const dialog = { panel, opener, close };
  const below = open.at(-1);
  const surroundings = surroundingsOf(opener);
  if (open.length === 0) {
    lockPage();
    document.addEventListener('keydown', onKeyDown, true);
    document.addEventListener('mousedown', notePress, true);
  }
  open.push(dialog);
  // A page that comes back with its dialogs opens them from the innermost; their elements have kept their order.
  open.sort((one, other) =>
    one.panel.compareDocumentPosition(other.panel) & Node.DOCUMENT_POSITION_FOLLOWING ? -1 : 1,
  );
  if (!panel.contains(document.activeElement)) panel.focus({ preventScroll: true });

  return () => {
    open.splice(open.indexOf(dialog), 1);
    if (open.length === 0) {
      unlockPage();
      document.removeEventListener('keydown', onKeyDown, true);
      document.removeEventListener('mousedown', notePress, true);
    }
    const focused = document.activeElement;
    const hadFocus = !focused || focused === document.body || panel.contains(focused);
    // A dialog that took the place of another had its opener in that one, which is gone by now.
    const target =
      [opener, below && open.includes(below) ? null : below?.opener].find(
        (element) => element?.isConnected,
      ) ??
      // What was done in the dialog has removed its opener: the focus goes to what is left around it, but
      // not into a text, where it would bring up a phone's keyboard.
      surroundings
        .flatMap((element) => (element.isConnected ? stopsOf(element) : []))
        .find((stop) => !stop.matches('input, textarea'));
    if (!hadFocus || !(target instanceof HTMLElement)) return;
    // A first run or a link opens a dialog where nothing had the focus yet.
    const isAlone = target === document.body && open.length === 0;
    const page = isAlone && document.querySelector<HTMLElement>('.page');
    if (page) focusArea(page);
    else target.focus({ preventScroll: true });
  };
}
