/*
 * Lays out a centred page with an icon, a heading, a text and whatever buttons it is given.
 */
import type { ReactNode } from 'react';
import { Icon } from '@/ui/Icon';
import { noteFocus } from './PageTransition';

/**
 * The keys are the values that `tone` accepts, so a new entry here extends the prop as well. Each
 * tile is a tenth of the strength of its icon's colour.
 */
const tones = {
  error: 'bg-error/10 text-error',
  primary: 'bg-primary/10 text-primary',
  success: 'bg-success/10 text-success',
};

interface FullPageNoticeProps {
  icon: string;
  title: string;
  text: string;
  /** The colour of the icon and its tile. */
  tone?: keyof typeof tones;
  children?: ReactNode;
}

/** A page with a single message. `children` are the buttons below it. */
export function FullPageNotice({
  icon,
  title,
  text,
  tone = 'error',
  children,
}: FullPageNoticeProps) {
  // The height is a minimum measured on the visible viewport, so a long text makes the page grow
  // instead of being cut off.
  return (
    <main
      ref={noteFocus}
      className="flex min-h-dvh flex-col items-center justify-center bg-background px-4 py-10 text-on-surface"
    >
      <div className="flex w-full max-w-sm animate-rise-in flex-col items-center text-center">
        <span
          className={`mb-6 flex size-20 items-center justify-center rounded-full ${tones[tone]}`}
        >
          <Icon name={icon} size={40} />
        </span>
        <h1 className="mb-2 text-2xl font-bold">{title}</h1>
        <p className="mb-8 text-on-surface-variant">{text}</p>
        <div className="flex w-full flex-col gap-3">{children}</div>
      </div>
    </main>
  );
}
