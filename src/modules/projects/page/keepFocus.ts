const CARD = '[data-card]';
const TICK = '[type=checkbox]';
const OPENER = '[aria-expanded]';

const idOf = (element: Element | null | undefined) => element?.getAttribute('data-card');

/** Best first: the control's card wherever it went, its neighbours, then the place around them. */
function cardsAround(control: Element) {
  const card = control.closest(CARD);
  const place = card?.parentElement?.closest(CARD);
  return [card, card?.nextElementSibling, card?.previousElementSibling, place].map(idOf);
}

/**
 * A ref for the element around a view or a list. Closing a picker, or moving a card, removes the focused control,
 * and the browser would drop the focus. Cards and places name themselves with `data-card`.
 */
export function keepFocus(root: HTMLElement | null) {
  if (!root) return undefined;
  let last:
    | { control: Element; cards: ReturnType<typeof cardsAround>; isByKey: boolean }
    | undefined;

  function remember({ target }: FocusEvent) {
    const control = target as Element;
    last = { control, cards: cardsAround(control), isByKey: control.matches(':focus-visible') };
  }
  // Some browsers also report this for a control that is being removed.
  const forget = () =>
    queueMicrotask(() => {
      if (last?.control.isConnected && last.control !== document.activeElement) last = undefined;
    });
  const observer = new MutationObserver(() => {
    if (!last || last.control.isConnected) return;
    const { control, cards, isByKey } = last;
    last = undefined;
    if (document.activeElement !== document.body) return;
    const kinds = control.matches(TICK) ? [TICK, OPENER] : [OPENER, TICK];
    const next = [
      ...cards.flatMap((id) => (id ? kinds.map((kind) => `[data-card="${id}"] ${kind}`) : [])),
      '[aria-selected=true], [aria-pressed=true]',
    ]
      .map((selector) => root.querySelector<HTMLElement>(selector))
      .find(Boolean);
    if (!next) root.tabIndex = -1;
    (next ?? root).focus({ preventScroll: !next || !isByKey });
  });

  observer.observe(root, { childList: true, subtree: true });
  root.addEventListener('focusin', remember);
  root.addEventListener('focusout', forget);
  return () => {
    observer.disconnect();
    root.removeEventListener('focusin', remember);
    root.removeEventListener('focusout', forget);
  };
}
