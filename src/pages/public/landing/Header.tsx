/*
 * Draws the bar fixed to the top of the start page: brand, section links, theme switch and the
 * ways to log in or sign up. Nothing here handles a press itself. One click listener in `life.ts`
 * recognises theme buttons by their data attribute and links by their href, so the same markup
 * works both as prerendered HTML and inside React.
 */
import { Icon } from '@/ui/Icon';
import { Brand } from './Brand';

/**
 * Addresses starting with '#' must match the id of a section on the page. They are left to the
 * browser's own jump, whereas '/support/select' can go through the application's navigation.
 */
const places = [
  { text: 'Beneficios', address: '#features' },
  { text: 'Descargas', address: '#downloads' },
  { text: 'Dudas', address: '#faq' },
  { text: 'Soporte', address: '/support/select' },
];

const themes = [
  { theme: 'light', icon: 'light_mode', title: 'Tema claro', label: 'Cambiar a tema claro' },
  { theme: 'dark', icon: 'dark_mode', title: 'Tema oscuro', label: 'Cambiar a tema oscuro' },
];

/**
 * Marks the dark button as pressed at first, and showTheme then corrects this to the actual theme
 * by changing the DOM. The value of aria-pressed stays constant for React, so a later render
 * doesn't overwrite that correction. data-theme-choice is what both showTheme and the click
 * listener look for.
 */
function ThemeSwitch() {
  return (
    <div className="flex rounded-full bg-surface-container p-0.5">
      {themes.map(({ theme, icon, title, label }) => (
        <button
          key={theme}
          type="button"
          title={title}
          aria-label={label}
          aria-pressed={theme === 'dark'}
          data-theme-choice={theme}
          className="landing-theme flex size-10 items-center justify-center rounded-full text-on-surface-variant transition-colors hover:text-on-surface"
        >
          <Icon name={icon} size={20} />
        </button>
      ))}
    </div>
  );
}

/**
 * On narrow screens the section links and then the login link disappear, while signing up stays
 * reachable at every width. The top offset makes room for banners and falls back to 0px where
 * --banners-height isn't set.
 */
export function Header() {
  return (
    <header className="fixed fixed-scale inset-x-0 top-(--banners-height,0px) z-30 px-3 pt-[calc(0.75rem+env(safe-area-inset-top))]">
      <div className="@container mx-auto flex max-w-5xl items-center gap-2 rounded-full border border-outline-variant/60 bg-surface/90 py-1.5 pr-1.5 pl-3 shadow-lg shadow-black/5 backdrop-blur-lg">
        <Brand size={32} />
        <nav aria-label="Secciones" className="mx-auto hidden gap-1 lg:flex">
          {places.map(({ text, address }) => (
            <a
              key={address}
              href={address}
              className="flex min-h-11 items-center rounded-full px-4 text-sm text-on-surface-variant transition-colors hover:bg-surface-container hover:text-on-surface"
            >
              {text}
            </a>
          ))}
        </nav>
        <div className="ml-auto flex items-center gap-1.5 lg:ml-0">
          <ThemeSwitch />
          <a
            href="/login"
            className="hidden min-h-11 items-center rounded-full px-4 text-sm font-bold transition-colors hover:bg-surface-container sm:flex"
          >
            Entrar
          </a>
          <a
            href="/signup"
            className="flex min-h-11 items-center rounded-full bg-primary px-4 text-[length:min(0.875rem,5vw)] font-bold whitespace-nowrap text-on-primary transition hover:brightness-110 sm:px-5"
          >
            Crear cuenta
          </a>
        </div>
      </div>
    </header>
  );
}
