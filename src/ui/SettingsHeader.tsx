/*
 * Renders the sticky top bar of a page: a back button, a title and an optional subtitle. The
 * button goes to a given path or steps through the router's history, with the dashboard as the way
 * out where no earlier page exists.
 */
import type { ReactNode } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { useTranslation } from '@/core/texts';
import { Icon } from './Icon';

interface SettingsHeaderProps {
  title: ReactNode;
  subtitle?: ReactNode;
  /** A step through the history, or a path. */
  backTo?: number | string;
  /** The path takes this page's place in the history. */
  replace?: boolean;
}

export function SettingsHeader({ title, subtitle, backTo = -1, replace }: SettingsHeaderProps) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  // The page on which the application was opened has none of its own before it.
  const isFirst = useLocation().key === 'default';
  // A path is followed even from the first page, so it is tested first. For a number, `isFirst`
  // decides: the default -1 has no page of the application to return to there, so the dashboard
  // takes the page's place. `replace` counts for paths only.
  const goBack = () => {
    if (typeof backTo === 'string') void navigate(backTo, { replace });
    else if (isFirst) void navigate('/dashboard', { replace: true });
    else void navigate(backTo);
  };
  return (
    <header className="sticky top-(--banners-height,0px) z-30 border-b border-outline-variant/60 bg-background/90 pt-[env(safe-area-inset-top)] backdrop-blur-lg">
      <div className="page-column flex min-h-[calc(var(--gutter)*16)] items-center gap-2 py-2">
        <button
          type="button"
          onClick={goBack}
          aria-label={t('common.back')}
          className="-ml-2 flex size-11 shrink-0 items-center justify-center rounded-full transition-colors hover:bg-surface-container-high"
        >
          <Icon name="arrow_back" />
        </button>
        <div className="min-w-0">
          <h1 className="text-[length:min(1.25rem,7.5vw)] leading-tight font-bold">{title}</h1>
          {subtitle && (
            <p className="text-[length:min(0.875rem,5vw)] leading-snug text-on-surface-variant">
              {subtitle}
            </p>
          )}
        </div>
      </div>
    </header>
  );
}
