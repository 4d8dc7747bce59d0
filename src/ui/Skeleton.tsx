import type { ReactNode } from 'react';

/** A plain shape; its size comes as classes. */
export const Block = ({ className = '' }: { className?: string }) => (
  <div className={`skeleton-block ${className}`} />
);

export const Circle = ({ className = 'size-10' }: { className?: string }) => (
  <Block className={`rounded-full ${className}`} />
);

export const Panel = ({
  className = '',
  children,
}: {
  className?: string;
  children?: ReactNode;
}) => (
  <div className={`shrink-0 rounded-2xl border border-outline-variant/40 bg-surface ${className}`}>
    {children}
  </div>
);

/** Repeats a placeholder; the index is a safe key. */
export const times = (count: number, render: (at: number) => ReactNode) =>
  Array.from({ length: count }, (_, at) => render(at));

interface SkeletonPageProps {
  /** In place of the usual circle and title line at the left of the top bar. */
  barStart?: ReactNode;
  barEnd?: ReactNode;
  children: ReactNode;
}

/** The frame of a page that is loading: both bars, and the page's column between them. */
export function SkeletonPage({
  barStart = (
    <>
      <Circle className="size-6" />
      <Block className="h-5 w-32" />
    </>
  ),
  barEnd = <Circle />,
  children,
}: SkeletonPageProps) {
  return (
    <div aria-busy="true" className="fixed-scale min-h-dvh animate-breathe bg-background pb-28">
      <div className="border-b border-outline-variant/40">
        <div className="page-column flex h-16 items-center gap-3">
          {barStart}
          <div className="ml-auto flex gap-2">{barEnd}</div>
        </div>
      </div>
      <div className="page-column flex flex-col gap-6 overflow-hidden pt-4">{children}</div>
      <div className="fixed inset-x-0 bottom-0 flex h-16 items-center justify-around border-t border-outline-variant/40 bg-surface md:h-20">
        {times(4, (at) => (
          <Circle key={at} />
        ))}
      </div>
    </div>
  );
}
