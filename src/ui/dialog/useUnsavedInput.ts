import { type ChangeEvent, type RefObject, useRef } from 'react';

const itemsIn = (form: Element) => form.querySelectorAll('li').length;

const holdsText = (field: Element) =>
  field.matches('input:not([type=radio], [type=checkbox]), textarea') &&
  (field as HTMLInputElement).value !== '';

/** Whether a form of `panel` that has a save button holds something that its user has entered. */
export function useUnsavedInput(panel: RefObject<HTMLElement | null>) {
  const typedIn = useRef(new Set<Element | null>());
  /** How many list items the sheet had before its first press; those that have come since were chosen in it. */
  const itemsBefore = useRef<number>(undefined);

  const isUnsaved = (form: HTMLFormElement) => {
    if (!form.querySelector('[type=submit]')) return false;
    const isTypedIn = typedIn.current.has(form);
    // A sheet's own form is its whole body. Others stand among details and stay there after a save, empty.
    if (!form.matches('[data-scrolls]'))
      return isTypedIn && Array.from(form.elements).some(holdsText);
    return isTypedIn || itemsIn(form) > (itemsBefore.current ?? Infinity);
  };

  return {
    hasInput: () => [...(panel.current?.querySelectorAll('form') ?? [])].some(isUnsaved),
    listeners: {
      onChange: ({ target }: ChangeEvent<HTMLElement>) => {
        if (!target.matches('[inputmode=search]')) typedIn.current.add(target.closest('form'));
      },
      onClickCapture: () => {
        const body = panel.current?.querySelector('form[data-scrolls]');
        if (body) itemsBefore.current ??= itemsIn(body);
      },
    },
  };
}
