import { type ReactNode, useEffect, useState } from 'react';
import { type Location, useLocation, useNavigationType } from 'react-router';
import { focusArea } from '@/ui/focusArea';

const EXIT_MS = 100;

/** The location whose page is shown: after a step to another page the former one first fades out. */
export function useShownLocation(): { shown: Location; leaving: boolean } {
  const location = useLocation();
  const isRedirect = useNavigationType() === 'REPLACE';
  const [settled, setSettled] = useState(location);
  const leaving = location.pathname !== settled.pathname && !isRedirect;

  useEffect(() => {
    if (!leaving) {
      setSettled(location);
      return undefined;
    }
    const timer = setTimeout(() => setSettled(location), EXIT_MS);
    return () => clearTimeout(timer);
  }, [leaving, location]);

  return { shown: leaving ? settled : location, leaving };
}

/** The first page of a visit, and the target of a redirect, appear at once. Other pages slide in. */
function useEntrance(): string {
  const { key } = useLocation();
  const type = useNavigationType();
  const [entrance] = useState(type === 'REPLACE' || key === 'default' ? '' : 'page-enter');
  return entrance;
}

let isByKeyboard = false;

/**
 * The `ref` of a screen that a page may replace. Notes, when the screen goes, whether its user works with the
 * keyboard: after a press by mouse or finger the focused element isn't `:focus-visible`.
 */
export const noteFocus = () => () => {
  isByKeyboard = !document.querySelector(':focus:not(:focus-visible)');
};

/**
 * Called when a page has been rendered. Moves the focus of a keyboard user into it, unless something in the page has
 * taken the focus already.
 */
export function takeLostFocus() {
  const page = document.querySelector<HTMLElement>('.page');
  if (page && isByKeyboard && document.activeElement === document.body) focusArea(page);
  isByKeyboard = false;
}

interface PageTransitionProps {
  leaving: boolean;
  children: ReactNode;
}

export function PageTransition({ leaving, children }: PageTransitionProps) {
  const entrance = useEntrance();
  return (
    <div ref={noteFocus} className={`page ${leaving ? 'page-leave' : entrance}`}>
      {children}
    </div>
  );
}
