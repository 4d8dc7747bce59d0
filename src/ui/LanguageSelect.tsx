/*
 * Shows a small select for the two languages. It keeps no state: the current language comes from
 * `useTranslation` and a choice goes back through `changeLanguage`. The browser's own arrow is
 * switched off, so an icon is laid over the right edge, and it lets presses through to the select.
 */
import { useTranslation } from '@/core/texts';
import { Icon } from './Icon';

/** For pages that are read before there are settings; its name must make sense in either language. */
export function LanguageSelect({ className = '' }: { className?: string }) {
  const { language, changeLanguage } = useTranslation();
  return (
    <span className={`relative inline-flex items-center ${className}`}>
      <select
        aria-label="Idioma / Language"
        value={language}
        onChange={(event) => changeLanguage(event.target.value)}
        className="min-h-11 appearance-none rounded-full border border-outline-variant bg-surface py-1.5 pr-9 pl-4 text-sm font-semibold text-on-surface transition-colors hover:bg-surface-container"
      >
        <option value="es">ES</option>
        <option value="en">EN</option>
      </select>
      <Icon
        name="expand_more"
        size={20}
        className="pointer-events-none absolute right-2.5 text-on-surface-variant"
      />
    </span>
  );
}
