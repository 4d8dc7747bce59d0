/*
 * Closes the start page with the brand and a row of plain links. Inside the application, the click
 * listener in `life.ts` turns a press on them into a navigation; elsewhere the browser loads the
 * address.
 */
import { Brand } from './Brand';

/**
 * Each address also serves as the React key, so it may appear only once.
 */
const links = [
  { text: 'Términos', address: '/terms' },
  { text: 'Privacidad', address: '/privacy' },
  { text: 'Cookies', address: '/cookies' },
  { text: 'Soporte', address: '/support/select' },
];

export function Footer() {
  return (
    <footer className="border-t border-outline-variant/60 px-4 pt-8 pb-[calc(2rem+env(safe-area-inset-bottom))]">
      <div className="mx-auto flex max-w-5xl flex-col items-center justify-between gap-4 sm:flex-row">
        <Brand size={24} />
        <nav aria-label="Información" className="flex flex-wrap justify-center gap-x-1">
          {links.map(({ text, address }) => (
            <a
              key={address}
              href={address}
              className="flex min-h-11 items-center rounded-full px-3 text-sm text-on-surface-variant transition-colors hover:text-on-surface"
            >
              {text}
            </a>
          ))}
        </nav>
      </div>
    </footer>
  );
}
