/*
 * Reads two style sheets from disk, works out the colours each theme ends up with, and measures
 * the contrast of texts against the grounds they stand on. `reader` merges the declarations of a
 * theme's selectors into one lookup, which the single parametrised test then asks for texts,
 * surfaces and tints. Pairs below the required ratio are gathered in `weak` and compared with an
 * empty list at the end, so one failure names them together.
 */
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { COLOR_STYLES } from './colors';

const css = ['themes.css', 'palette.css']
  .map((file) => readFileSync(new URL(file, import.meta.url), 'utf8'))
  .join('\n');

/**
 * The selector is the last line before the brace, after any comment, and has to match exactly:
 * `.dark` doesn't pick up `.dark.theme-ocean`.
 */
function declarations(selector: string): [string, string][] {
  return css
    .split('}')
    .filter(
      (rule) => rule.split('{')[0]?.split('*/').at(-1)?.trim().split('\n').at(-1) === selector,
    )
    .flatMap((rule) =>
      [...rule.matchAll(/--([\w-]+): ([^;]+);/g)].map(
        ([, name = '', value = '']): [string, string] => [name, value],
      ),
    );
}

/** What the cascade leaves for a theme: the rules that match the root element, in the order of the sheet. */
const themes = {
  light: [':root'],
  dark: [':root', '.dark'],
  amoled: [':root', '.dark', '.dark.theme-amoled'],
  cyberpunk: [':root', '.dark', '.dark.theme-cyberpunk'],
  rose: [':root', ':root.theme-rose:not(.dark)'],
  emerald: [':root', '.dark', '.dark.theme-emerald'],
  ocean: [':root', '.dark', '.dark.theme-ocean'],
  amber: [':root', '.dark', '.dark.theme-amber'],
};

type Rgb = [number, number, number];

function reader(selectors: string[]) {
  // For a repeated name the Map keeps the last value, so the selectors must go from general to
  // specific.
  const tokens = new Map(['@theme', ...selectors].flatMap(declarations));
  return function color(name: string): Rgb {
    // A name that is no token is read as a value itself, which lets `#000000` through; anything
    // else throws.
    const value = tokens.get(name) ?? name;
    const other = value.match(/^var\(--([\w-]+)\)$/)?.[1];
    if (other) return color(other);
    const parts = value.match(/^#(..)(..)(..)$/)?.slice(1);
    if (!parts) throw new Error(`No colour: ${name} ${value}`);
    return parts.map((part) => Number.parseInt(part, 16)) as Rgb;
  };
}

/**
 * Mixes channel by channel: 255 over 0 at a share of 0.2 gives 51.
 */
const over = (top: Rgb, below: Rgb, share: number) =>
  top.map((part, at) => part * share + (below[at] ?? 0) * (1 - share)) as Rgb;

function luminance(color: Rgb) {
  const [red = 0, green = 0, blue = 0] = color
    .map((part) => part / 255)
    .map((part) => (part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4));
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
}

function contrast(one: Rgb, other: Rgb) {
  // Sorting puts the lighter one on top whichever comes first, so the ratio runs from 1 to 21
  // (black and white).
  const [light = 0, dark = 0] = [luminance(one), luminance(other)].sort((a, b) => b - a);
  return (light + 0.05) / (dark + 0.05);
}

const SURFACES = [
  'background',
  'surface',
  'surface-container-low',
  'surface-container',
  'surface-container-high',
];
const TINTED = SURFACES.slice(0, 3);
const FAMILIES = ['primary', 'secondary', 'tertiary', 'error', 'warning', 'success'];
const PALETTE = [...COLOR_STYLES.keys()].filter((name) => !FAMILIES.includes(name));

test.each(Object.entries(themes))('texts can be read in the theme %s', (_theme, selectors) => {
  const color = reader(selectors);
  const weak: string[] = [];
  const check = (what: string, text: Rgb, ground: Rgb, least = 4.5) => {
    const found = contrast(text, ground);
    if (found < least) weak.push(`${what}: ${found.toFixed(2)}`);
  };

  for (const surface of SURFACES) {
    const ground = color(surface);
    for (const text of ['on-surface', 'on-surface-variant', ...FAMILIES.map((f) => `${f}-ink`)]) {
      check(`${text} on ${surface}`, color(text), ground);
    }
    // A border isn't text, so a ratio of 3 is enough.
    check(`border of a field on ${surface}`, color('outline'), ground, 3);
  }
  for (const surface of TINTED) {
    const ground = color(surface);
    for (const family of FAMILIES) {
      const tint = over(color(family), ground, 0.2);
      check(`${family} on its tint on ${surface}`, color(`${family}-ink`), tint);
    }
    for (const name of PALETTE) {
      // 0.2 is the strongest share that `tint` has in the colour styles.
      const tint = over(color(`color-${name}-500`), ground, 0.2);
      check(`${name} on its tint on ${surface}`, color(`ink-${name}`), tint);
    }
  }
  for (const family of FAMILIES) {
    check(`on-${family}`, color(`on-${family}`), color(family));
    check(`on-${family}-container`, color(`on-${family}-container`), color(`${family}-container`));
  }
  for (const name of PALETTE) {
    const text = COLOR_STYLES.get(name)?.solid.endsWith('black') ? '#000000' : '#ffffff';
    check(`text on ${name}`, color(text), color(`color-${name}-500`));
  }
  check('inverse', color('inverse-on-surface'), color('inverse-surface'));

  expect(weak).toEqual([]);
});
