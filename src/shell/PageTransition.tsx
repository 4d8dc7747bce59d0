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

/** The first page of a visit stands there at once; the others slide in. */
function useEntrance(): string {
  const { key } = useLocation();
  const type = useNavigationType();
  const [entrance] = useState(type === 'REPLACE' || key === 'default' ? '' : 'page-enter');
  return entrance;
}

let isByKeyboard = false;

/** The `ref` of what gives way to a page. Only a press by mouse or finger leaves a focus that doesn't show. */
export const noteFocus = () => () => {
  isByKeyboard = !document.querySelector(':focus:not(:focus-visible)');
};

/** For a page that has just been rendered: something in it may have taken the focus already. */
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
