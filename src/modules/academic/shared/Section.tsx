import type { ReactNode } from 'react';
import { Icon } from '@/ui/Icon';
import { useFocusAfterRemoval } from '@/ui/useFocusAfterRemoval';

interface SectionProps {
  title: string;
  icon?: string;
  description?: string;
  /** At the right of the title. */
  action?: ReactNode;
  /** Renders a card around it. */
  framed?: boolean;
  /** How much it lists: the title takes the focus of what is removed. */
  counts?: number[];
  children?: ReactNode;
}

export function Section({
  title,
  icon,
  description,
  action,
  framed,
  counts = [],
  children,
}: SectionProps) {
  const heading = useFocusAfterRemoval<HTMLHeadingElement>(...counts);
  return (
    <section className={`flex min-w-0 flex-col gap-3 ${framed ? 'control-card p-4' : ''}`}>
      <div className="flex flex-wrap items-center justify-between gap-3">
        <div className="max-w-full flex-1">
          <h3
            ref={heading}
            tabIndex={-1}
            className="flex items-center gap-2 text-[min(1rem,8.5vw)] font-semibold outline-none"
          >
            {icon && <Icon name={icon} size={20} className="text-primary" />}
            {title}
          </h3>
          {description && <p className="mt-0.5 text-sm text-on-surface-variant">{description}</p>}
        </div>
        {action}
      </div>
      {children}
    </section>
  );
}

/** What stands in place of an empty list. */
export function Note({ children }: { children: ReactNode }) {
  return (
    <p className="rounded-xl bg-surface-container p-3 text-sm text-on-surface-variant">
      {children}
    </p>
  );
}
