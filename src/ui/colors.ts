// Has the classes of every colour.
import '@/allStyles.css';

/** A colour as rows store it: CSS classes ("bg-red-500 text-white") or a bare name ("blue"). */
export type ColorValue = string;

/** The 17 colours offered wherever people choose one. */
export const COLOR_NAMES = [
  'red',
  'orange',
  'amber',
  'yellow',
  'lime',
  'green',
  'emerald',
  'teal',
  'cyan',
  'sky',
  'blue',
  'indigo',
  'violet',
  'purple',
  'fuchsia',
  'pink',
  'rose',
] as const;

export type ColorName = (typeof COLOR_NAMES)[number];

export interface ColorStyle {
  /** Background with the text colour that reads on it. */
  solid: string;
  tint: string;
  border: string;
  text: string;
}

const WITH_BLACK_TEXT = new Set(['amber', 'yellow', 'lime', 'cyan', 'sky']);

function namedStyle(name: string): ColorStyle {
  const black = WITH_BLACK_TEXT.has(name);
  return {
    solid: `bg-${name}-500 ${black ? 'text-black' : 'text-white'}`,
    tint: `bg-${name}-500/${black ? 20 : 15}`,
    border: `border-${name}-500`,
    text: `text-${name}-500`,
  };
}

const themeStyle = (family: string): ColorStyle => ({
  solid: `bg-${family} text-on-${family}`,
  tint: `bg-${family}/15`,
  border: `border-${family}`,
  text: `text-${family}`,
});

const PRIMARY = themeStyle('primary');

export const COLOR_STYLES: ReadonlyMap<string, ColorStyle> = new Map([
  ['primary', PRIMARY],
  ['error', themeStyle('error')],
  ...[...COLOR_NAMES, 'gray'].map((name) => [name, namedStyle(name)] as const),
]);

const backgrounds: ReadonlyMap<string, string> = new Map([
  ['primary', 'bg-primary'],
  ...COLOR_NAMES.map((name) => [name, `bg-${name}-500`] as const),
]);

/** Solid, tint, border and text of a stored colour; the theme's primary colour for what can't be read. */
export function resolveColorStyle(value?: ColorValue | null): ColorStyle {
  if (!value || value.includes('bg-primary')) return PRIMARY;
  if (value.includes('bg-error')) return COLOR_STYLES.get('error') ?? PRIMARY;
  if (value.includes('bg-surface')) return COLOR_STYLES.get('gray') ?? PRIMARY;
  const name = value.match(/bg-([a-z]+)-\d+/)?.[1];
  return (name && COLOR_STYLES.get(name)) || COLOR_STYLES.get(value) || PRIMARY;
}

/** One background class of a stored colour. */
export function resolveColorBackground(
  value: ColorValue | null | undefined,
  fallback = 'bg-primary',
): string {
  if (!value) return fallback;
  const [first = fallback, ...others] = value.split(' ');
  if (others.length > 0) return first;
  return backgrounds.get(value) ?? (value.startsWith('bg-') ? value : fallback);
}
