/*
 * Shows a turning ring that screen readers announce as a status with a translated loading label.
 */
import { useTranslation } from '@/core/texts';

const SIZES = {
  xs: 'size-4 border-2',
  sm: 'size-5 border-2',
  md: 'size-6 border-2',
  lg: 'size-8 border-4',
  xl: 'size-10 border-4',
} as const;

interface SpinnerProps {
  size?: keyof typeof SIZES | (string & {});
  /** Replaces the ring's colour classes. */
  color?: string;
  className?: string;
}

/**
 * Looks at own keys only, so `toString` is as unknown as `huge`, and both give the ring of `md`
 * instead of an undefined class.
 */
const isKnown = (size: string): size is keyof typeof SIZES => Object.hasOwn(SIZES, size);

export function Spinner({
  size = 'md',
  color = 'border-primary border-t-transparent',
  className = '',
}: SpinnerProps) {
  const { t } = useTranslation();
  return (
    <span
      role="status"
      aria-label={t('common.controls.loading')}
      className={`inline-block shrink-0 animate-turn rounded-full ${SIZES[isKnown(size) ? size : 'md']} ${color} ${className}`}
    />
  );
}
