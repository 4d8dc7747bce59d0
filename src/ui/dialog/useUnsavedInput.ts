import { type ChangeEvent, type MouseEvent, type RefObject, useRef } from 'react';

/** What is chosen in a form by buttons: chips, switches, steppers and the number of rows. */
const choicesIn = (form: Element) =>
  [...form.querySelectorAll(':is([aria-pressed=true], [aria-checked=true], output, li)')]
    .map((one) => one.getAttribute('aria-label') ?? (one.matches('li') || one.textContent))
    .join('\n');

const textOf = (field: Element) => (field as HTMLInputElement).value;

/** Whether a form of `panel` that has a save button holds something that its user has entered. */
export function useUnsavedInput(panel: RefObject<HTMLElement | null>) {
  const typedIn = useRef(new Set<Element | null>());
  const choices = useRef<string>(undefined);
  /** That of a sheet is its whole body. Others stand among details and stay there after a save, empty. */
  const isBody = (form: HTMLFormElement) => form.matches('[data-scrolls]');

  const isUnsaved = (form: HTMLFormElement) => {
    if (!form.querySelector('[type=submit]')) return false;
    if (!isBody(form))
      return typedIn.current.has(form) && Array.from(form.elements, textOf).some(Boolean);
    return typedIn.current.has(form) || (choices.current ?? choicesIn(form)) !== choicesIn(form);
  };

  return {
    hasInput: () => [...(panel.current?.querySelectorAll('form') ?? [])].some(isUnsaved),
    listeners: {
      onChange: ({ target }: ChangeEvent<HTMLElement>) => {
        if (!target.matches('[inputmode=search]')) typedIn.current.add(target.closest('form'));
      },
      /** Before the first press changes something. */
      onClickCapture: ({ target }: MouseEvent) => {
        const body = panel.current?.querySelector('form[data-scrolls]');
        if (!body) return;
        const now = choicesIn(body);
        choices.current ??= now;
        // A button of the footer may lead to another step, which has choices of its own.
        const isFooter = (target as Element).closest('[data-footer]');
        if (isFooter && choices.current === now) choices.current = undefined;
      },
    },
  };
}
