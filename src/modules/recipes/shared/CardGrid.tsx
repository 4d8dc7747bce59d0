import { type ReactNode, useEffect, useRef, useState } from 'react';

const BATCH = 12;

interface CardGridProps<Item> {
  items: readonly Item[];
  /** Names the search that the items answer: a new one starts with few cards again. */
  listId: string;
  className: string;
  children: (item: Item) => ReactNode;
}

/** Renders further cards as its end comes near, so that a thousand recipes cost no more than a screenful. */
export function CardGrid<Item extends { id: string }>({
  items,
  listId,
  className,
  children,
}: CardGridProps<Item>) {
  const [grown, setGrown] = useState({ listId, count: BATCH });
  const count = grown.listId === listId ? grown.count : BATCH;
  // Only the first list rises into place: the answer to a typed letter must not wait for that.
  const [firstId] = useState(listId);
  const end = useRef<HTMLDivElement>(null);
  const hasMore = count < items.length;

  useEffect(() => {
    if (!hasMore || !end.current) return undefined;
    const observer = new IntersectionObserver(
      (entries) => {
        if (entries.some((entry) => entry.isIntersecting))
          setGrown({ listId, count: count + BATCH });
      },
      { rootMargin: '0px 0px 600px' },
    );
    observer.observe(end.current);
    return () => observer.disconnect();
  }, [listId, count, hasMore]);

  return (
    <div>
      <ul className={`grid grid-pairs gap-3 ${listId === firstId ? 'stagger' : ''} ${className}`}>
        {items.slice(0, count).map((item) => (
          <li key={item.id} className="relative min-w-0">
            {children(item)}
          </li>
        ))}
      </ul>
      <div ref={end} />
    </div>
  );
}
