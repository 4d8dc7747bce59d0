/*
 * Shows a centred alert where something could not be loaded, with a retry button if the caller
 * passes a handler. A caught value can be handed over as it is: its own text is shown if it has
 * one, otherwise the translated default.
 */
import { useTranslation } from '@/core/texts';
import { Icon } from './Icon';

interface QueryErrorProps {
  /** A text, or the error object itself. */
  message?: unknown;
  onRetry?: () => void;
  compact?: boolean;
}

function ownText(message: unknown): string | undefined {
  // `typeof null` is 'object' and `in` throws on null, hence the check in between. A message that
  // isn't a string, such as `{ message: 404 }`, ends as undefined.
  const text =
    typeof message === 'object' && message && 'message' in message ? message.message : message;
  return typeof text === 'string' && text !== '' ? text : undefined;
}

export function QueryError({ message, onRetry, compact = false }: QueryErrorProps) {
  const { t } = useTranslation();
  return (
    <div
      role="alert"
      className={`flex flex-col items-center gap-3 px-4 text-center ${compact ? 'py-6' : 'py-12'}`}
    >
      <Icon name="error_outline" size={32} className="text-error" />
      <p className="max-w-sm text-sm text-on-surface-variant">
        {ownText(message) ?? t('common.loadError')}
      </p>
      {onRetry && (
        <button
          type="button"
          onClick={onRetry}
          className="flex min-h-11 items-center gap-2 rounded-full border border-outline px-5 text-sm font-semibold transition-colors hover:bg-surface-container"
        >
          <Icon name="refresh" size={18} />
          {t('common.retry')}
        </button>
      )}
    </div>
  );
}
