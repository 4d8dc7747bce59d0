import { COLOR_NAMES } from '../colors';

/** Marks by day key (`2026-01-31`); a day without an entry has none. */
export interface DayMarks {
  dateStatuses?: Record<string, string>;
  /** From 0 to 1. */
  dateProgress?: Record<string, number>;
}

export interface DayMark {
  icon?: { name: string; color: string; label: string };
  progress?: { percent: number; color: string };
}

const ICONS: Record<string, DayMark['icon']> = {
  done: { name: 'check', color: 'text-primary', label: '✓' },
  failed: { name: 'close', color: 'text-error', label: '✗' },
};

function progressColor(share: number) {
  if (share >= 1) return 'bg-green-500';
  return share > 0 ? 'bg-yellow-500' : 'bg-primary';
}

export function markOf(key: string, { dateStatuses = {}, dateProgress = {} }: DayMarks): DayMark {
  const share = dateProgress[key];
  return {
    icon: ICONS[dateStatuses[key] ?? ''],
    progress:
      typeof share === 'number'
        ? { percent: Math.min(Math.max(share, 0), 1) * 100, color: progressColor(share) }
        : undefined,
  };
}

/** The cell of a day with a colour entry, at a fifth of the colour's strength. */
export const dayTint = (color: string) =>
  COLOR_NAMES.some((name) => name === color) ? `bg-${color}-500/20` : 'bg-primary/20';
