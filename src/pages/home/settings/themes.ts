/*
 * Lists the themes with the subtitle, icon and sample colors that stand for each. The Theme type
 * ties the name to the id: light and dark may not carry one, while the others must, so code that
 * shows a name needs another source for those two.
 */
import type { ThemeId } from '@/core/preferences/theme';

interface Appearance {
  subtitle: string;
  icon: string;
  /** Of the page, of raised parts and of what can be pressed. */
  colors: [string, string, string];
}

/** Only the two plain themes are called differently in each language. */
export type Theme = Appearance &
  (
    | { id: 'light' | 'dark'; name?: undefined }
    | { id: Exclude<ThemeId, 'light' | 'dark'>; name: string }
  );

/**
 * The satisfies check rejects a rose without a name or a dark with one. The cast after it drops
 * the literal types but keeps a tuple of at least two, so the first two entries are known to exist
 * without a check.
 */
export const themes = [
  {
    id: 'light',
    subtitle: 'Clean Light',
    icon: 'light_mode',
    colors: ['#fdf8f8', '#d9d2d6', '#4c5ee2'],
  },
  {
    id: 'dark',
    subtitle: 'Charcoal M3',
    icon: 'dark_mode',
    colors: ['#121316', '#34363b', '#abb9fe'],
  },
  {
    id: 'amoled',
    name: 'AMOLED',
    subtitle: 'Midnight Pure',
    icon: 'contrast',
    colors: ['#000000', '#252628', '#abb9fe'],
  },
  {
    id: 'cyberpunk',
    name: 'Cyberpunk',
    subtitle: 'Neon Violet',
    icon: 'bolt',
    colors: ['#0b0c10', '#f35bca', '#06d8d9'],
  },
  {
    id: 'rose',
    name: 'Sakura',
    subtitle: 'Velvet Rose',
    icon: 'favorite',
    colors: ['#fff5f7', '#e1cfd2', '#cb2865'],
  },
  {
    id: 'emerald',
    name: 'Forest',
    subtitle: 'Nordic Pine',
    icon: 'forest',
    colors: ['#062016', '#31483d', '#5ed99e'],
  },
  {
    id: 'ocean',
    name: 'Ocean',
    subtitle: 'Deep Cobalt',
    icon: 'water',
    colors: ['#0a192f', '#2f4157', '#58cef8'],
  },
  {
    id: 'amber',
    name: 'Amber',
    subtitle: 'Sunset Solar',
    icon: 'wb_sunny',
    colors: ['#1c1917', '#413c39', '#f2b036'],
  },
] as const satisfies readonly Theme[] as readonly [Theme, Theme, ...Theme[]];
