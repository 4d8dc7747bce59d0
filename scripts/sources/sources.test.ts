/*
 * Feeds the source checks small projects written as strings. Each text goes through
 * `parseSources`, and the list of faults is compared as a whole, so an extra fault fails a test as
 * much as a missing one.
 */
import { expect, test } from 'vitest';
import { iconFaults } from './icons.ts';
import { importFaults } from './imports.ts';
import { parseSources } from './parse.ts';
import { secureContextFaults } from './secureContext.ts';

/**
 * The files that the import cases build on. `core/a.ts` already imports `./b`, so a case that adds
 * a `core/b.ts` importing `./a` closes a circle.
 */
const project = {
  'ui/Icon.tsx': '',
  'core/a.ts': `import './b';`,
  'modules/recipes/index.ts': `export * from './data';`,
  'modules/recipes/data.ts': '',
  'modules/recipes/Editor.tsx': '',
};

test.each([
  ['modules/selfcare/a.ts', `import '@/modules/recipes';`, undefined],
  ['modules/selfcare/a.ts', `import '../recipes/data';`, 'use @/modules/recipes'],
  ['pages/home/a.ts', `import('@/modules/recipes/Editor');`, 'use @/modules/recipes'],
  ['modules/finance/a.ts', `import '@/modules/recipes';`, 'may not use recipes'],
  ['core/c.ts', `import { Icon } from '../ui/Icon';`, 'core may not import ui'],
  ['core/b.ts', `export * from './a';`, 'cycle'],
  ['core/b.ts', `import type { A } from './a';`, undefined],
  ['modules/recipes/data.ts', `import './Editor';`, 'lazy'],
  ['modules/recipes/data.ts', `lazy(() => import('./Editor'));`, undefined],
  ['modules/recipes/routes.ts', `import './data';`, 'only types'],
])('imports: %s with %s', (file, code, fault) => {
  // The case's file is spread last, so it replaces a file of the same path:
  // `modules/recipes/data.ts` is empty until a case fills it.
  const faults = importFaults(parseSources({ ...project, [file]: code }));
  expect(faults).toEqual(fault ? [expect.stringContaining(fault)] : []);
});

test.each([
  `<Icon name={kind === 'new' ? 'add' : 'chekc'} />`,
  `<Row name="other" icon={row.icon ?? 'chekc'} iconClass="x1" />`,
  `const rows = [{ id: 'x1', icon: 'chekc' }, { icon: 'nights_stay' }]`,
  `const MEAL_ICONS = { lunch: 'chekc', breakfast: 'free_breakfast' } as const`,
  `const row = (id: string, icon: string) => {}; row('x1', 'chekc')`,
])('only the misspelt icon is reported in %s', (code) => {
  // One expected entry also proves that the valid icon names and the unrelated `x1` are left
  // alone.
  expect(iconFaults(parseSources({ 'a.tsx': code }))).toEqual([expect.stringContaining('"chekc"')]);
});

test('crypto.randomUUID is reported in the client, not in its tests', () => {
  const code = 'const id = crypto.randomUUID();';
  // The same code under two paths: only the path can make the difference.
  const sources = parseSources({ 'admin/a.ts': code, 'admin/a.test.ts': code });
  expect(secureContextFaults(sources)).toEqual([expect.stringContaining('admin/a.ts')]);
});
