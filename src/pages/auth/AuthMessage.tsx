/*
 * Renders a short error or success message as a coloured box with a matching icon, for the forms
 * of the sign-in pages.
 */
import type { ReactNode } from 'react';
import { Icon } from '@/ui/Icon';

const variants = {
  error: { icon: 'error', colour: 'bg-error-container text-on-error-container' },
  success: { icon: 'check_circle', colour: 'bg-success-container text-on-success-container' },
};

interface AuthMessageProps {
  type?: keyof typeof variants;
  children: ReactNode;
}

/** What came of the last attempt, above the fields. */
export function AuthMessage({ type = 'error', children }: AuthMessageProps) {
  // The type also sets the role: an 'alert' is announced by screen readers at once, a 'status'
  // when they are idle.
  const { icon, colour } = variants[type];
  return (
    <p
      role={type === 'error' ? 'alert' : 'status'}
      className={`flex animate-rise-in items-start gap-3 rounded-xl px-4 py-3 text-sm font-medium ${colour}`}
    >
      <Icon name={icon} size={20} />
      {children}
    </p>
  );
}
