import { useState } from 'react';
import { readLocal, writeLocal } from '@/core/device/localValues';
import { useTranslation } from '@/core/texts';
import { Icon } from './Icon';

const root = () => document.documentElement.classList;

function startsDark() {
  const dark = root().contains('dark') || readLocal('theme') === 'dark';
  root().toggle('dark', dark);
  return dark;
}

/**
 * For the public pages: changes this device only, never the preferences of an account. `atPageEnd` keeps it off the
 * fields of a form that is taller than the screen.
 */
export function ThemeToggleFloat({ atPageEnd = false }) {
  const { t } = useTranslation();
  const [dark, setDark] = useState(startsDark);
  const name = t('common.changeTheme');

  const press = () => {
    root().toggle('dark', !dark);
    writeLocal('theme', dark ? 'light' : 'dark');
    setDark(!dark);
  };

  return (
    <button
      type="button"
      onClick={press}
      aria-label={name}
      title={name}
      className={`${atPageEnd ? 'absolute' : 'fixed'} right-4 bottom-[calc(1rem+env(safe-area-inset-bottom))] z-40 flex size-12 items-center justify-center rounded-full border border-outline-variant/60 bg-surface text-primary shadow-lg transition hover:bg-surface-container active:scale-95`}
    >
      <Icon name={dark ? 'light_mode' : 'dark_mode'} />
    </button>
  );
}
