import type { ReactNode } from 'react';

interface ProgressProps {
  value: number;
  max?: number;
  /** Leave it out only where a text beside it says the same: it is then hidden from screen readers. */
  label?: string;
  /** Takes its colour from the text, `text-primary` unless given. */
  className?: string;
}

/** From 0 to 100, also for a goal of 0 or one that has been passed. */
const percentOf = (value: number, max: number) =>
  max > 0 ? Math.min(100, Math.max(0, (value * 100) / max || 0)) : 0;

const ariaOf = (label: string | undefined, percent: number) =>
  label
    ? { role: 'progressbar', 'aria-label': label, 'aria-valuenow': Math.round(percent) }
    : undefined;

export function ProgressBar({
  value,
  max = 100,
  label,
  className = 'text-primary',
  height = 8,
}: ProgressProps & { height?: number }) {
  const percent = percentOf(value, max);
  return (
    <span
      {...ariaOf(label, percent)}
      style={{ height }}
      className={`block overflow-hidden rounded-full bg-current/20 ${className}`}
    >
      <span
        style={{ width: `${percent}%` }}
        className="block h-full rounded-full bg-current transition-[width] duration-500"
      />
    </span>
  );
}

interface ProgressRingProps extends ProgressProps {
  /** In px at the usual text size. */
  size?: number;
  thickness?: number;
  /** Shown in the middle. */
  children?: ReactNode;
}

export function ProgressRing({
  value,
  max = 100,
  label,
  className = 'text-primary',
  size = 64,
  thickness = 6,
  children,
}: ProgressRingProps) {
  const percent = percentOf(value, max);
  const circle = { cx: size / 2, cy: size / 2, r: (size - thickness) / 2 };
  return (
    <span
      style={{ width: `${size / 16}rem` }}
      className={`relative flex aspect-square max-w-full shrink-0 items-center justify-center ${className}`}
    >
      <span {...ariaOf(label, percent)} className="absolute inset-0">
        <svg
          aria-hidden="true"
          viewBox={`0 0 ${size} ${size}`}
          fill="none"
          stroke="currentColor"
          strokeWidth={thickness}
          className="size-full -rotate-90"
        >
          <circle {...circle} opacity={0.2} />
          <circle
            {...circle}
            pathLength={100}
            strokeDasharray="100 200"
            strokeDashoffset={100 - percent}
            strokeLinecap="round"
            opacity={percent > 0 ? 1 : 0}
            className="transition-[stroke-dashoffset,opacity] duration-500"
          />
        </svg>
      </span>
      <span className="relative text-center text-on-surface tabular-nums">{children}</span>
    </span>
  );
}
