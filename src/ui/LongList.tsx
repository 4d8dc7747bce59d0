import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';

interface LongListProps<Row extends { id: string }> {
  rows: readonly Row[];
  /** Of every row, in rem. */
  rowHeight: number;
  children: (row: Row) => ReactNode;
}

/** Rows are drawn in steps of this many, so that most scrolling draws nothing. */
const STEP = 8;

/**
 * As long as all its rows, but only those around the screen are drawn. It scrolls with whatever it
 * stands in.
 */
export function LongList<Row extends { id: string }>({
  rows,
  rowHeight,
  children,
}: LongListProps<Row>) {
  const list = useRef<HTMLUListElement>(null);
  const [shown, setShown] = useState({ first: 0, end: STEP });
  // A shorter list may end above the place that was scrolled to.
  const first = Math.max(0, Math.min(shown.first, rows.length - (shown.end - shown.first)));

  useLayoutEffect(() => {
    const look = () => {
      const place = list.current?.getBoundingClientRect();
      if (!place?.height) return;
      const { top, height } = place;
      const stepPx = (height / rows.length) * STEP;
      const next = {
        first: Math.max(0, Math.floor(-top / stepPx) - 1) * STEP,
        end: Math.max(1, Math.ceil((window.innerHeight - top) / stepPx) + 1) * STEP,
      };
      setShown((now) => (now.first === next.first && now.end === next.end ? now : next));
    };
    look();
    const options = { capture: true, passive: true };
    window.addEventListener('scroll', look, options);
    window.addEventListener('resize', look);
    return () => {
      window.removeEventListener('scroll', look, options);
      window.removeEventListener('resize', look);
    };
  }, [rows.length]);

  return (
    <ul
      ref={list}
      style={{ height: `${rows.length * rowHeight}rem`, paddingTop: `${first * rowHeight}rem` }}
    >
      {rows.slice(first, first + shown.end - shown.first).map((row, at) => (
        <li
          key={row.id}
          aria-setsize={rows.length}
          aria-posinset={first + at + 1}
          style={{ height: `${rowHeight}rem` }}
        >
          {children(row)}
        </li>
      ))}
    </ul>
  );
}
