/*
 * Shows the current theme in a settings row and opens a sheet to pick another. The chosen id lives
 * in the preferences store, and only the open state of the sheet is kept here. Picking a theme
 * saves its id and closes the sheet; the row then follows the store. Row and sheet draw the
 * colours of a theme with the same component.
 */
import { useState } from 'react';
import { savePreferences, usePreferencesStore } from '@/core/preferences';
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { SettingsRow } from '@/ui/SettingsCard';
import { Sheet } from '@/ui/Sheet';
import { type Theme, themes } from './themes';

export function ThemeRow() {
  const { t } = useTranslation();
  // The selector returns just the theme id, so changes to other preferences don't redraw the row.
  const chosen = usePreferencesStore(({ preferences }) => preferences.theme);
  const [isOpen, setOpen] = useState(false);
  // An id that matches no entry falls back to the second theme, so the list needs at least two
  // entries and their order matters. The fallback serves the row only: the sheet compares with the
  // stored id and then marks none as chosen.
  const theme = themes.find(({ id }) => id === chosen) ?? themes[1];

  const choose = ({ id }: Theme) => {
    // The save is not awaited, so the sheet closes at once, however long saving takes.
    void savePreferences({ theme: id });
    setOpen(false);
  };

  return (
    <>
      <SettingsRow
        icon="palette"
        title={t('settings.visualTheme')}
        description={t('settings.visualThemeDesc')}
        onPress={() => setOpen(true)}
      >
        <span className="flex items-center gap-x-3 gap-y-1 max-sm:flex-col">
          <Swatches theme={theme} />
          <span className="text-sm font-medium">
            {theme.name ?? t(`settings.themes.${theme.id}`)}
          </span>
        </span>
        <Icon name="expand_more" size={22} className="text-on-surface-variant" />
      </SettingsRow>
      {isOpen && (
        <Sheet title={t('settings.visualTheme')} onClose={() => setOpen(false)}>
          <ul className="flex flex-col gap-2">
            {themes.map((entry) => (
              <li key={entry.id}>
                <ThemeButton
                  theme={entry}
                  isChosen={entry.id === chosen}
                  onPress={() => choose(entry)}
                />
              </li>
            ))}
          </ul>
        </Sheet>
      )}
    </>
  );
}

interface ThemeButtonProps {
  theme: Theme;
  /**
   * Sets aria-pressed, which also drives the border and background through the aria-pressed
   * classes, so look and announced state can't drift apart.
   */
  isChosen: boolean;
  onPress: () => void;
}

function ThemeButton({ theme, isChosen, onPress }: ThemeButtonProps) {
  const { t } = useTranslation();
  return (
    <button
      type="button"
      aria-pressed={isChosen}
      onClick={onPress}
      className="flex min-h-14 w-full flex-wrap items-center gap-x-3 rounded-2xl border border-outline-variant px-4 py-2 text-left transition-colors hover:bg-surface-container aria-pressed:border-primary aria-pressed:bg-primary/10"
    >
      <Icon name={theme.icon} size={22} className="text-primary" />
      <Swatches theme={theme} />
      <span className="flex-1">
        <span className="block font-medium">{theme.name ?? t(`settings.themes.${theme.id}`)}</span>
        <span className="block text-sm text-on-surface-variant">{theme.subtitle}</span>
      </span>
      {isChosen && <Icon name="check" size={22} className="text-primary" />}
    </button>
  );
}

/**
 * Hidden from screen readers, because the name of the theme stands beside it. The colour is the
 * React key, so the colours within one theme must differ.
 */
function Swatches({ theme }: { theme: Theme }) {
  return (
    <span aria-hidden className="flex shrink-0 -space-x-1.5">
      {theme.colors.map((color) => (
        <span
          key={color}
          style={{ backgroundColor: color }}
          className="size-5 rounded-full border border-outline-variant"
        />
      ))}
    </span>
  );
}
