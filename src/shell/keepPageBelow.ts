/** A ref for a strip at the top of the screen. Its height goes into `variable`, and notices.css lowers the page. */
export const keepPageBelow = (variable: string) => (strip: HTMLElement | null) => {
  if (!strip) return undefined;
  const { style } = document.documentElement;
  const observer = new ResizeObserver(() => style.setProperty(variable, `${strip.offsetHeight}px`));
  observer.observe(strip);
  return () => {
    observer.disconnect();
    style.removeProperty(variable);
  };
};
