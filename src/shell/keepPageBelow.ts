/** A ref for a strip at the top of the screen: its height goes into a variable that notices.css adds up. */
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
