/**
 * Plays the leaving animation of an element that React has just removed: it goes back into the page for
 * that long, dead to fingers, keyboard and screen readers. So a dialog leaves in the same way whoever
 * closed it, and no page has to keep it mounted.
 */
export function playLeaving(element: HTMLElement) {
  const scrolled = [...element.querySelectorAll('[data-scrolls]')].map(
    (area) => [area, area.scrollTop] as const,
  );
  queueMicrotask(() => {
    if (element.isConnected) return;
    element.inert = true;
    element.ariaHidden = 'true';
    element.dataset.leaving = '';
    // The press that closed it may be about to submit its form, and React no longer answers for that.
    element.addEventListener('submit', (event) => event.preventDefault());
    document.body.append(element);
    for (const [area, top] of scrolled) area.scrollTop = top;
    // The spinner of the button that closed it would turn for ever.
    const movements = (element.getAnimations?.({ subtree: true }) ?? []).filter(
      ({ effect }) => effect?.getComputedTiming().endTime !== Infinity,
    );
    void Promise.allSettled(movements.map((movement) => movement.finished)).then(() =>
      element.remove(),
    );
  });
}
