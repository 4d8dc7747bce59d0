import { type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react';

/** As long as the animation of `.swap-leave`. */
const LEAVING_MS = 120;

interface SwapProps {
  /** Names what is shown: a tab, a step, a day. */
  id: string | number | boolean;
  className?: string;
  children: ReactNode;
}

/** When `id` changes, the old content fades out, and then the new one is mounted and fades in. */
export function Swap({ id, className = '', children }: SwapProps) {
  const [shownId, setShownId] = useState(id);
  const shown = useRef(children);
  const isLeaving = id !== shownId;

  useLayoutEffect(() => {
    if (!isLeaving) shown.current = children;
  });
  useEffect(() => {
    if (!isLeaving) return undefined;
    const timer = setTimeout(() => setShownId(id), LEAVING_MS);
    return () => clearTimeout(timer);
  }, [id, isLeaving]);

  return (
    <div
      key={String(shownId)}
      inert={isLeaving}
      className={`${isLeaving ? 'swap-leave' : 'swap-enter'} ${className}`}
    >
      {isLeaving ? shown.current : children}
    </div>
  );
}
