import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';

interface LongListProps<Row extends { id: string }> {
  rows: readonly Row[];
  /** Of every row, in rem. */
  rowHeight: number;
  children: (row: Row) => ReactNode;
}

/** Rows are rendered in steps of this many, so that most scrolling renders nothing. */
const STEP = 8;

/**
 * A virtualised list: it has the height of all its rows, but renders only those near the viewport.
 * It scrolls with its container.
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
    const measure = () => {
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
    measure();
    const options = { capture: true, passive: true };
    window.addEventListener('scroll', measure, options);
    window.addEventListener('resize', measure);
    return () => {
      window.removeEventListener('scroll', measure, options);
      window.removeEventListener('resize', measure);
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
