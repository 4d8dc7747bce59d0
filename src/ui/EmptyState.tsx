/*
 * Fills the place of a list or page that has nothing to show, with an icon, a title and, if given,
 * a description and a button to try again.
 */
import type { ReactNode } from 'react';
import { Icon } from './Icon';
import { ignoreSecondPress } from './ignoreSecondPress';

interface EmptyStateProps {
  icon: string;
  title: ReactNode;
  description?: ReactNode;
  /**
   * Has an effect only together with `onRetry`. The default isn't translated, so callers pass
   * their own text for other languages.
   */
  retryText?: string;
  /**
   * Without it there is no button. Each press passes `ignoreSecondPress` in the capture phase,
   * before this is called.
   */
  onRetry?: () => void;
  className?: string;
}

export function EmptyState({
  icon,
  title,
  description,
  retryText = 'Retry',
  onRetry,
  className = '',
}: EmptyStateProps) {
  return (
    <div
      className={`control-card flex animate-fade-in flex-col items-center px-6 py-10 text-center ${className}`}
    >
      <span className="mb-4 flex size-16 items-center justify-center rounded-2xl bg-primary/10 text-primary">
        <Icon name={icon} size={32} />
      </span>
      <h3 className="text-lg font-semibold">{title}</h3>
      {description && (
        <p className="mt-1.5 max-w-sm text-sm text-on-surface-variant">{description}</p>
      )}
      {onRetry && (
        <button
          type="button"
          onClickCapture={ignoreSecondPress}
          onClick={onRetry}
          className="mt-5 min-h-11 rounded-full bg-primary px-6 font-semibold text-on-primary transition hover:brightness-110 active:scale-[0.98]"
        >
          {retryText}
        </button>
      )}
    </div>
  );
}
