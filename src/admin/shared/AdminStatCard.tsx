/*
 * Shows one figure with its icon and label, and an optional line of detail below.
 */
import type { ReactNode } from 'react';
import { IconTile } from '@/ui/IconTile';
import { TONES, type Tone } from './tones';

interface AdminStatCardProps {
  icon: string;
  tone?: Tone;
  /**
   * A node rather than a number, so a caller can pass formatted text or a placeholder.
   */
  value: ReactNode;
  label: string;
  /** A line under the label. */
  children?: ReactNode;
}

export function AdminStatCard({
  icon,
  tone = 'primary',
  value,
  label,
  children,
}: AdminStatCardProps) {
  // The label shrinks only on very narrow screens: 6.5vw drops below 0.75rem (12px) at a width of
  // about 184px. Tabular digits keep the figure from shifting as it changes.
  return (
    <div className="control-card flex min-w-0 animate-rise-in flex-wrap content-center items-center gap-3 p-4">
      <IconTile icon={icon} color={TONES[tone]} />
      <div className="max-w-full flex-1 basis-24">
        <p className="text-3xl font-bold tabular-nums">{value}</p>
        <p className="text-[min(0.75rem,6.5vw)] font-semibold sm:tracking-wide text-on-surface-variant uppercase">
          {label}
        </p>
        {children && <p className="mt-1 text-sm text-on-surface-variant">{children}</p>}
      </div>
    </div>
  );
}
