import { type ReactNode, useEffect, useRef, useState } from 'react';
import { useTranslation } from '@/core/texts';

interface GrowingListProps<Item> {
  items: Item[];
  /** How many are rendered at first, and added each time. */
  step?: number;
  className?: string;
  /** Returns an `li` with a key. */
  children: (item: Item, index: number) => ReactNode;
}

/** Renders more items as its end comes into view. Unlike `LongList`, it allows items of any height. */
export function GrowingList<Item>({
  items,
  step = 12,
  className,
  children,
}: GrowingListProps<Item>) {
  const { t } = useTranslation();
  const [count, setCount] = useState(step);
  const end = useRef<HTMLButtonElement>(null);
  const hasMore = items.length > count;

  useEffect(() => {
    if (!hasMore || !end.current) return undefined;
    const observer = new IntersectionObserver(
      (entries) => entries.some((entry) => entry.isIntersecting) && setCount(count + step),
      { rootMargin: '300px' },
    );
    observer.observe(end.current);
    return () => observer.disconnect();
  }, [hasMore, count, step]);

  if (items.length === 0) return null;
  return (
    <>
      <ul className={className}>{items.slice(0, count).map(children)}</ul>
      {hasMore && (
        <button
          ref={end}
          type="button"
          onClick={() => setCount(count + step)}
          className="min-h-11 w-full text-sm font-semibold text-primary [overflow-anchor:none]"
        >
          {t('projectsPage.showMore')}
        </button>
      )}
    </>
  );
}
