/*
 * Small building blocks for sheets and cards: a centred note, a spinner with a text, and a tile
 * with a label and a large value. They hold no state and leave wording, units and colours to the
 * caller.
 */
import type { ReactNode } from 'react';
import { Icon } from '@/ui/Icon';
import { Spinner } from '@/ui/Spinner';

/** Shown in a sheet in place of an empty or unreadable list. */
export function Note({ icon, children }: { icon: string; children: ReactNode }) {
  return (
    <div className="flex flex-col items-center gap-2 px-4 py-8 text-center text-sm text-on-surface-variant">
      <Icon name={icon} size={32} />
      {children}
    </div>
  );
}

export function Loading({ children }: { children: string }) {
  return (
    <div className="flex flex-col items-center gap-3 py-8 text-center text-sm text-on-surface-variant">
      <Spinner />
      {children}
    </div>
  );
}

interface FigureProps {
  label: string;
  /**
   * Shown as it is given, so the caller adds the unit, as in `72 kg`.
   */
  value: ReactNode;
  icon?: string;
  /** A text colour for the value. */
  color?: string;
  /**
   * Placed below the value, such as a chart or a line of explanation.
   */
  children?: ReactNode;
}

/**
 * `color` defaults to an empty text because it is pasted into the class list, where a missing
 * value would read as `undefined`.
 */
export function Figure({ label, value, icon, color = '', children }: FigureProps) {
  return (
    <div className="flex min-w-0 flex-col rounded-2xl bg-surface-container p-4">
      <p className="flex grow items-start justify-between gap-2 text-sm text-on-surface-variant">
        <span className="min-w-0">{label}</span>
        {icon && <Icon name={icon} size={20} />}
      </p>
      <p className={`mt-1 text-2xl font-bold tabular-nums ${color}`}>{value}</p>
      {children}
    </div>
  );
}
