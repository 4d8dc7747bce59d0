export type ThemeId =
  'light' | 'dark' | 'amoled' | 'cyberpunk' | 'rose' | 'emerald' | 'ocean' | 'amber';

interface Theme {
  dark: boolean;
  /** Colour of the browser's and the phone's bars. */
  bar: string;
}

const themes: Record<ThemeId, Theme> = {
  light: { dark: false, bar: '#fdf8f8' },
  dark: { dark: true, bar: '#121316' },
  amoled: { dark: true, bar: '#000000' },
  cyberpunk: { dark: true, bar: '#0b0c10' },
  rose: { dark: false, bar: '#fff5f7' },
  emerald: { dark: true, bar: '#062016' },
  ocean: { dark: true, bar: '#0a192f' },
  amber: { dark: true, bar: '#1c1917' },
};

export const THEME_KEY = 'theme';
export const themeIds = Object.keys(themes) as ThemeId[];

const isThemeId = (id: string): id is ThemeId => Object.hasOwn(themes, id);
const hasOwnClass = (id: ThemeId) => id !== 'light' && id !== 'dark';

interface PhoneBridge {
  updateNavBarColor?: (colour: string, light: boolean) => void;
}

/**
 * `public/theme.js` does the same to the root element before the first paint; the two must agree. What is
 * right already stays untouched, because any change of the root element restyles the whole page.
 */
export function applyTheme(id: string = 'dark') {
  const root = document.documentElement;
  const theme = isThemeId(id) ? themes[id] : undefined;
  root.classList.toggle('dark', theme?.dark === true);
  for (const theme of themeIds.filter(hasOwnClass)) {
    root.classList.toggle(`theme-${theme}`, theme === id);
  }
  if (isThemeId(id) && hasOwnClass(id)) root.dataset.theme = id;
  else root.removeAttribute('data-theme');

  const bar = theme?.bar ?? themes.dark.bar;
  colourPhoneBar(bar, theme !== undefined && !theme.dark);
  document.querySelector('meta[name="theme-color"]')?.setAttribute('content', bar);
}

function colourPhoneBar(colour: string, light: boolean) {
  const bridge = (globalThis as { AndroidThemeBridge?: PhoneBridge }).AndroidThemeBridge;
  try {
    bridge?.updateNavBarColor?.(colour, light);
  } catch {
    console.warn('Could not sync theme with Android nav bar');
  }
}
