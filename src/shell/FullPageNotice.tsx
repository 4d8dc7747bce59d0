import type { ReactNode } from 'react';
import { Icon } from '@/ui/Icon';

interface FullPageNoticeProps {
  icon: string;
  title: string;
  text: string;
  /** The tile around the icon. */
  tone?: 'error' | 'primary';
  children?: ReactNode;
}

/** A page that says one thing, with what can be done about it below. */
export function FullPageNotice({
  icon,
  title,
  text,
  tone = 'error',
  children,
}: FullPageNoticeProps) {
  const colour = tone === 'error' ? 'bg-error/10 text-error' : 'bg-primary/10 text-primary';
  return (
    <main className="flex min-h-dvh flex-col items-center justify-center bg-background px-4 py-10 text-on-surface">
      <div className="flex w-full max-w-sm animate-rise-in flex-col items-center text-center">
        <span className={`mb-6 flex size-20 items-center justify-center rounded-full ${colour}`}>
          <Icon name={icon} size={40} />
        </span>
        <h1 className="mb-2 text-2xl font-bold">{title}</h1>
        <p className="mb-8 text-on-surface-variant">{text}</p>
        <div className="flex w-full flex-col gap-3">{children}</div>
      </div>
    </main>
  );
}
