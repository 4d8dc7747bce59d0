/*
 * Holds the building blocks shared by the console's tabs: the page heading, the card, the loading
 * state, the refresh button and the list of facts. `TabPage` and `Card` take the same heading
 * props and differ in level, h2 against h3, so cards belong inside a tab page.
 */
import type { UseQueryResult } from '@tanstack/react-query';
import type { ReactNode } from 'react';
import { IconButton } from '@/ui/IconButton';
import { IconTile } from '@/ui/IconTile';
import { Spinner } from '@/ui/Spinner';
import { TONES, type Tone } from './tones';

interface HeadedProps {
  title: ReactNode;
  subtitle?: ReactNode;
  /** Stands beside the title. */
  action?: ReactNode;
  children?: ReactNode;
}

/** The heading of a tab, and its blocks below. */
export function TabPage({ title, subtitle, action, children }: HeadedProps) {
  return (
    <div className="space-y-4">
      <header className="flex flex-wrap items-center gap-3">
        <div className="min-w-0 flex-1 basis-52">
          <h2 className="text-2xl font-bold">{title}</h2>
          {subtitle && <p className="text-sm text-on-surface-variant">{subtitle}</p>}
        </div>
        {action}
      </header>
      {children}
    </div>
  );
}

/**
 * `tone` colours the icon tile only, so without an `icon` it has no effect.
 */
export function Card({
  icon,
  tone = 'primary',
  title,
  subtitle,
  action,
  children,
}: HeadedProps & { icon?: string; tone?: Tone }) {
  return (
    <section className="control-card min-w-0 space-y-4 p-4">
      <div className="flex flex-wrap items-center gap-3">
        {icon && <IconTile icon={icon} color={TONES[tone]} />}
        <div className="max-w-full flex-1 basis-36">
          <h3 className="font-semibold">{title}</h3>
          {subtitle && <p className="text-sm text-on-surface-variant">{subtitle}</p>}
        </div>
        {action}
      </div>
      {children}
    </section>
  );
}

export function Loading({ children }: { children?: ReactNode }) {
  return (
    <div className="flex flex-col items-center gap-3 py-16 text-xs text-on-surface-variant uppercase">
      <Spinner size="lg" />
      {children}
    </div>
  );
}

interface RefreshButtonProps {
  label: string;
  /**
   * Only these two members are needed, so a query result fits whatever its data type.
   */
  query: Pick<UseQueryResult, 'isFetching' | 'refetch'>;
}

/**
 * Disabled and turning during any fetch of the query, including one started elsewhere. The promise
 * of `refetch` is dropped on purpose, as the outcome shows in the query itself.
 */
export function RefreshButton({ label, query }: RefreshButtonProps) {
  return (
    <IconButton
      icon="refresh"
      variant="tonal"
      label={label}
      disabled={query.isFetching}
      onPress={() => void query.refetch()}
      className={query.isFetching ? 'animate-turn' : ''}
    />
  );
}

/** Labels with their values, in two columns. */
export function Facts({ facts }: { facts: [label: string, value: ReactNode][] }) {
  // Zero is a real value and shows as 0, while null, undefined and '' become a dash. Positions
  // work as keys as long as the facts keep their order.
  return (
    <dl className="grid grid-pairs gap-3 text-sm">
      {/* By position: labels whose texts are still loading are all the same. */}
      {[...facts.entries()].map(([position, [label, value]]) => (
        <div key={position} className="min-w-0">
          <dt className="text-xs text-on-surface-variant">{label}</dt>
          <dd className="font-medium wrap-anywhere">{value === 0 ? 0 : value || '—'}</dd>
        </div>
      ))}
    </dl>
  );
}
