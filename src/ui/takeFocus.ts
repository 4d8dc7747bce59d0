/** The `ref` of what begins a dialog's next step, since the button that led there is gone. */
export const takeFocus = (element: HTMLElement | null) => element?.focus();
