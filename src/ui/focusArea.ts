/** Gives a part of the page a focus that nobody sees, where the one that had it is gone. */
export function focusArea(area: HTMLElement | SVGElement) {
  area.tabIndex = -1;
  area.focus({ preventScroll: true });
  // Otherwise each press on a text would focus the area, and Tab would go on from its beginning.
  area.onpointerdown = () => area.removeAttribute('tabindex');
}

/** The `ref` of what stands over a page for a while: when it goes, the page takes over a keyboard's focus. */
export const returnsFocus = (element: HTMLElement | null) => () => {
  const page = element?.querySelector(':focus-visible') && document.querySelector('main');
  if (page) focusArea(page);
};
