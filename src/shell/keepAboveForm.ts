/** A ref for a form at the bottom of the screen: toasts and the pill of the connection then appear above it. */
export function keepAboveForm(form: HTMLElement | null) {
  if (!form) return undefined;
  const page = document.documentElement;
  const observer = new ResizeObserver(() => {
    const height = page.clientHeight - form.getBoundingClientRect().top;
    page.style.setProperty('--form-height', `${height}px`);
  });
  observer.observe(form);
  return () => {
    observer.disconnect();
    page.style.removeProperty('--form-height');
  };
}
