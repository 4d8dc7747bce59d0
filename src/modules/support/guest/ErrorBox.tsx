/*
 * Shows a form's error and has screen readers announce it; without a message, or with an empty
 * one, it draws nothing.
 */
import { Icon } from '@/ui/Icon';

export function ErrorBox({ message }: { message: string | undefined }) {
  if (!message) return null;
  return (
    <p
      role="alert"
      className="flex animate-fade-in gap-2 rounded-xl bg-error-container p-3 text-sm text-on-error-container"
    >
      <Icon name="error" size={20} />
      {message}
    </p>
  );
}
