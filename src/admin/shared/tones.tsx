/*
 * Maps tone names to colour classes, and renders the chip and the notice that use them. Other
 * components read `TONES` directly for icon tiles and buttons.
 */
import type { ReactNode } from 'react';
import { Icon } from '@/ui/Icon';
import { Pill } from '@/ui/Pill';

/**
 * The class names are written out in full because Tailwind finds them by scanning the source; a
 * name assembled from parts would get no styles.
 */
export const TONES = {
  neutral: 'bg-surface-container-high text-on-surface-variant',
  primary: 'bg-primary/10 text-primary',
  secondary: 'bg-secondary/10 text-secondary',
  success: 'bg-success/10 text-success',
  warning: 'bg-warning/10 text-warning',
  error: 'bg-error/10 text-error',
  amber: 'bg-amber-500/10 text-amber-500',
  blue: 'bg-blue-500/10 text-blue-500',
  emerald: 'bg-emerald-500/10 text-emerald-500',
  indigo: 'bg-indigo-500/10 text-indigo-500',
  orange: 'bg-orange-500/10 text-orange-500',
  pink: 'bg-pink-500/10 text-pink-500',
  purple: 'bg-purple-500/10 text-purple-500',
  rose: 'bg-rose-500/10 text-rose-500',
  teal: 'bg-teal-500/10 text-teal-500',
};

/**
 * Derived from the map, so adding a tone there is enough to make it valid everywhere.
 */
export type Tone = keyof typeof TONES;

interface TonedProps {
  tone?: Tone;
  icon?: string;
  className?: string;
  children: ReactNode;
}

/**
 * Doesn't shrink beside a long heading; its own text may wrap instead.
 */
export function Chip({ tone = 'neutral', icon, className = '', children }: TonedProps) {
  return (
    <Pill icon={icon} color={TONES[tone]} className={`shrink-0 *:whitespace-normal ${className}`}>
      {children}
    </Pill>
  );
}

/**
 * Pass `role` when the notice appears in response to something: 'alert' has screen readers
 * announce it at once. Without it the notice is plain text.
 */
export function Notice({
  tone = 'neutral',
  icon,
  role,
  children,
}: Omit<TonedProps, 'className'> & { role?: 'status' | 'alert' }) {
  return (
    <p role={role} className={`flex items-start gap-2 rounded-xl p-3 text-sm ${TONES[tone]}`}>
      {icon && <Icon name={icon} size={20} />}
      <span className="min-w-0">{children}</span>
    </p>
  );
}
