/** Keeps an element above the keyboard of a phone, which covers the page instead of shrinking it. */
export function stayAboveKeyboard(element: HTMLElement) {
  const view = window.visualViewport;
  if (!view) return () => {};
  const adjust = () => {
    const covered = window.innerHeight - view.height - view.offsetTop;
    // Zooming in also makes the visible part smaller.
    element.style.paddingBottom = view.scale === 1 && covered > 60 ? `${covered}px` : '';
  };
  adjust();
  view.addEventListener('resize', adjust);
  view.addEventListener('scroll', adjust);
  return () => {
    view.removeEventListener('resize', adjust);
    view.removeEventListener('scroll', adjust);
  };
}
