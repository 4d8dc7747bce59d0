/*
 * Renders the full-page error screen for a code that comes from the `code` prop or from the
 * address. The code selects an icon and a pair of texts; one that isn't in the icon table gets a
 * general icon and general texts, but is still displayed as given. Buttons lead back or home, and
 * the language and theme can be changed here too.
 */
import { useNavigate, useParams } from 'react-router';
import { type TextKey, useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { ThemeToggleFloat } from '@/ui/ThemeToggleFloat';

/**
 * Also decides which codes have texts of their own: `useErrorTexts` looks up `errors.<code>` only
 * for keys of this table. A new code needs its entry here as well as its texts.
 */
const ICONS: Record<string, string> = {
  400: 'output',
  401: 'lock_clock',
  403: 'lock',
  404: 'search_off',
  408: 'wifi_off',
  500: 'dns',
  501: 'construction',
  502: 'cloud_off',
  503: 'engineering',
  504: 'hourglass_disabled',
};

function useErrorTexts(code: string) {
  const { t } = useTranslation();
  // Any code may stand in the address; one without texts of its own gets the general ones.
  const own: unknown = Object.hasOwn(ICONS, code) ? t(`errors.${code}` as TextKey) : undefined;
  // The lookup should yield an object with both texts. Anything else, such as a plain string,
  // counts as no entry, and a missing title or message is replaced on its own. With 418, which
  // isn't in the table, `own` is undefined and both texts are the general ones.
  const entry = typeof own === 'object' ? (own as { title?: string; message?: string }) : {};
  return {
    title: entry.title || t('errors.generic.title'),
    message: entry.message || t('errors.generic.message'),
  };
}

export default function ErrorPage({ code }: { code?: number | string }) {
  const params = useParams();
  // The prop wins over the address, and 404 stands in when neither gives a code. Converting to a
  // string lets the number 404 and the text '404' find the same entry. `Object.hasOwn` further
  // down keeps an address such as 'constructor' from matching an inherited property.
  const shown = String(code ?? params.code ?? 404);
  const { title, message } = useErrorTexts(shown);
  const { t } = useTranslation();
  const navigate = useNavigate();

  return (
    <main className="flex min-h-dvh items-center justify-center px-4 pt-16 pb-28">
      <div className="relative w-full max-w-md animate-error-in rounded-3xl border border-outline-variant/60 bg-surface px-4 sm:px-6 pt-14 pb-8 text-center shadow-xl shadow-black/5">
        <span className="absolute -top-10 left-1/2 flex size-20 -translate-x-1/2 items-center justify-center rounded-3xl bg-error-container text-on-error-container shadow-lg shadow-error/15">
          <Icon
            name={Object.hasOwn(ICONS, shown) ? (ICONS[shown] ?? 'warning') : 'warning'}
            size={40}
          />
        </span>
        <p className="text-[min(3.75rem,24vw)] leading-none font-extrabold text-error tabular-nums">
          {shown}
        </p>
        <h1 className="mt-3 text-2xl font-bold">{title}</h1>
        <p className="mt-2 text-on-surface-variant">{message}</p>
        <div className="mt-8 flex flex-col gap-3 sm:flex-row">
          <PrimaryButton variant="secondary" onClick={() => void navigate(-1)}>
            <Icon name="arrow_back" size={20} />
            {t('errors.goBack')}
          </PrimaryButton>
          <PrimaryButton icon="home" onClick={() => void navigate('/', { replace: true })}>
            {t('errors.goHome')}
          </PrimaryButton>
        </div>
      </div>
      <LanguageSwitch />
      <ThemeToggleFloat />
    </main>
  );
}

/**
 * Toggles between two languages: from Spanish to English, and from anything else to Spanish. Label
 * and tooltip are written in the language they lead to, so that somebody who can't read the
 * present one finds the way out.
 */
function LanguageSwitch() {
  const { language, changeLanguage } = useTranslation();
  const isSpanish = language === 'es';
  return (
    <button
      type="button"
      onClick={() => changeLanguage(isSpanish ? 'en' : 'es')}
      title={isSpanish ? 'Switch to English' : 'Cambiar a Español'}
      className="fixed right-20 bottom-[calc(1rem+env(safe-area-inset-bottom))] z-40 flex h-12 items-center gap-1.5 rounded-full border border-outline-variant/60 bg-surface px-4 font-semibold text-primary shadow-lg transition hover:bg-surface-container active:scale-95"
    >
      <Icon name="language" size={22} />
      {isSpanish ? 'EN' : 'ES'}
    </button>
  );
}
