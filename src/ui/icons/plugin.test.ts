/*
 * Runs the name scan against the real icon pictures, so an expected name needs both a match in the
 * text and an SVG file.
 */
import { expect, test } from 'vitest';
import { iconsNamedIn } from './plugin';

test('a module brings the paths it names, older names and filled ones included', () => {
  const names = (code: string) => Object.keys(iconsNamedIn(code));
  // `x1` has the shape of a name, but no picture, so it drops out.
  expect(names(`const icon = 'error_outline', other = 'x1'`)).toEqual(['error_outline']);
  expect(names(`<Icon name="star" filled={on} />`)).toEqual(['star', 'star-fill']);
  // `star` is a real icon, yet the text never says "icon".
  expect(names(`const key = 'star'`)).toEqual([]);
});
