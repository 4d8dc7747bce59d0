/*
 * A link to the login page with a back arrow; the caller supplies its already translated text as a
 * plain string.
 */
import { Link } from 'react-router';
import { Icon } from '@/ui/Icon';

export function BackToLogin({ children }: { children: string }) {
  return (
    <Link
      to="/login"
      className="flex min-h-11 items-center justify-center gap-2 rounded-full text-sm font-semibold text-primary transition-colors hover:bg-primary/10"
    >
      <Icon name="arrow_back" size={20} />
      {children}
    </Link>
  );
}
