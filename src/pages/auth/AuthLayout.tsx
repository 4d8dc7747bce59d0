import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { Icon } from '@/ui/Icon';
import { LanguageSelect } from '@/ui/LanguageSelect';
import { Logo } from '@/ui/Logo';
import { ThemeToggleFloat } from '@/ui/ThemeToggleFloat';

interface AuthLayoutProps {
  title: string;
  /** The top row, with the choice of language; pages without it have one way on only. */
  back?: { to: string; label: string; iconOnly?: boolean };
  hasThemeSwitch?: boolean;
  /** A line under the card, such as the way to the sister page. */
  below?: ReactNode;
  children: ReactNode;
}

/** The frame of all pages on which somebody comes in. */
export function AuthLayout({ title, back, hasThemeSwitch, below, children }: AuthLayoutProps) {
  return (
    <main className="relative flex min-h-dvh flex-col bg-background bg-linear-to-b from-primary/10 to-40% text-on-surface">
      <div className="mx-auto flex w-full max-w-md flex-1 flex-col px-4 pt-[calc(1rem+env(safe-area-inset-top))] pb-[calc(6rem+env(safe-area-inset-bottom))]">
        {back && (
          <div className="flex items-center justify-between gap-3">
            <Link
              to={back.to}
              replace
              aria-label={back.iconOnly ? back.label : undefined}
              className="-ml-2 flex min-h-11 min-w-11 items-center justify-center gap-2 rounded-full px-2.5 text-sm font-medium text-on-surface-variant transition-colors hover:bg-on-surface/5 hover:text-on-surface"
            >
              <Icon name="arrow_back" size={22} />
              {!back.iconOnly && back.label}
            </Link>
            <LanguageSelect />
          </div>
        )}
        {/* Hangs from the top, so that a message moves nothing above it. */}
        <div className="pt-[clamp(1.5rem,7dvh,5rem)]">
          <div className="mb-6 flex flex-col gap-5 sm:items-center">
            <Logo />
            <h1 className="text-3xl font-bold tracking-tight sm:text-center">{title}</h1>
          </div>
          <div className="sm:rounded-3xl sm:border sm:border-outline-variant/60 sm:bg-surface sm:p-8 sm:shadow-xl sm:shadow-black/5">
            {children}
          </div>
          {below && <p className="mt-6 text-center text-on-surface-variant">{below}</p>}
        </div>
      </div>
      {hasThemeSwitch && <ThemeToggleFloat atPageEnd />}
    </main>
  );
}

/** A link inside a sentence of these pages, with room for a finger. */
export function AuthLink({ to, children }: { to: string; children: ReactNode }) {
  return (
    <Link
      to={to}
      className="-my-3 inline-block py-3 font-semibold text-primary underline-offset-4 hover:underline"
    >
      {children}
    </Link>
  );
}
