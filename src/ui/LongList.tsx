import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';

interface LongListProps<Row extends { id: string }> {
  rows: readonly Row[];
  /** Of every row, in rem. */
  rowHeight: number;
  children: (row: Row) => ReactNode;
}

/** Rows are drawn in steps of this many, so that most scrolling draws nothing. */
const STEP = 10;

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
  const [shown, setShown] = useState({ first: 0, count: 2 * STEP });
  // A shorter list may end above the place that was scrolled to.
  const first = Math.max(0, Math.min(shown.first, rows.length - shown.count));

  useLayoutEffect(() => {
    const look = () => {
      const { top = 0, height = 0 } = list.current?.getBoundingClientRect() ?? {};
      const rowPx = height / rows.length || 1;
      const next = {
        first: Math.max(0, Math.floor(-top / rowPx / STEP) - 1) * STEP,
        count: (Math.ceil(window.innerHeight / rowPx / STEP) + 3) * STEP,
      };
      setShown((now) => (now.first === next.first && now.count === next.count ? now : next));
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
      {rows.slice(first, first + shown.count).map((row, at) => (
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
