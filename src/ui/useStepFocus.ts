import { useLayoutEffect, useRef } from 'react';
import { focusArea } from './focusArea';

/**
 * A ref for the content of a wizard's steps. It takes the focus when that has gone with the last step's
 * button, and in any case when the step is a form, whose fields stand before the button.
 */
export function useStepFocus<Content extends HTMLElement>(step: number | string, isForm: boolean) {
  const content = useRef<Content>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each step begins anew
  useLayoutEffect(() => {
    const area = content.current;
    const { activeElement } = document;
    const isDue = isForm || activeElement === document.body;
    if (area && isDue && !area.contains(activeElement)) focusArea(area);
  }, [step, isForm]);
  return content;
}
