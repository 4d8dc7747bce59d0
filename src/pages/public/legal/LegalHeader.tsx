/*
 * Provides the navigation around the legal pages: a sticky header with a way back, a badge and a
 * language choice, and the links between the documents. DocumentLinks is exported separately and
 * takes its classes from the caller, so it can be placed elsewhere too; the header shows it only
 * from the lg breakpoint on.
 */
import { Link, useLocation, useNavigate } from 'react-router';
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { LanguageSelect } from '@/ui/LanguageSelect';

export function DocumentLinks({ className }: { className: string }) {
  const { t } = useTranslation();
  const { pathname } = useLocation();
  // Built during rendering because the names depend on the current language. A path is compared
  // with the whole pathname, so it has to be written exactly as the route is.
  const documents = [
    { path: '/terms', name: t('appInfo.terms'), icon: 'description' },
    { path: '/privacy', name: t('appInfo.privacy'), icon: 'verified_user' },
    { path: '/cookies', name: t('appInfo.cookies'), icon: 'cookie' },
  ];
  return (
    <nav aria-label="Legal" className={className}>
      {documents.map(({ path, name, icon }) => (
        <Link
          key={path}
          to={path}
          aria-current={path === pathname ? 'page' : undefined}
          className="flex min-h-11 shrink-0 items-center gap-1.5 rounded-full px-3.5 text-sm font-medium whitespace-nowrap text-on-surface-variant -outline-offset-2 transition-colors hover:bg-surface-container aria-[current]:bg-primary/10 aria-[current]:text-primary"
        >
          <Icon name={icon} size={18} />
          {name}
        </Link>
      ))}
    </nav>
  );
}

export function LegalHeader({ badgeText }: { badgeText: string }) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const back = t('common.returnHome');
  // history.length includes the current entry. With 3 or more it goes one step back; with 1 or 2
  // it opens the start page instead, and `replace` keeps the legal page from remaining as the
  // entry behind it.
  const goBack = () => (history.length > 2 ? navigate(-1) : navigate('/', { replace: true }));

  // Only one element at a time may push the rest to the right: below lg that is the language
  // choice, and from lg on the document links take over ml-auto while the language choice keeps a
  // small margin.
  return (
    <header className="sticky top-(--banners-height,0px) z-30 border-b border-outline-variant/60 bg-surface/90 pt-[env(safe-area-inset-top)] backdrop-blur-lg">
      <div className="mx-auto flex min-h-16 max-w-6xl items-center gap-2 px-4">
        <button
          type="button"
          title={back}
          aria-label={back}
          onClick={goBack}
          className="-ml-2 flex size-11 shrink-0 items-center justify-center rounded-full transition-colors hover:bg-surface-container"
        >
          <Icon name="arrow_back" />
        </button>
        <span className="hidden font-bold tracking-tight sm:block">Corvelle</span>
        <span className="mx-1 hidden h-5 w-px bg-outline-variant sm:block" />
        <span className="min-w-0 truncate rounded-full bg-primary/10 px-2.5 py-1 text-xs font-semibold text-primary">
          {badgeText}
        </span>
        <DocumentLinks className="ml-auto hidden lg:flex" />
        <LanguageSelect className="ml-auto shrink-0 lg:ml-1" />
      </div>
    </header>
  );
}
