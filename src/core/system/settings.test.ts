/*
 * Pins down how loosely written values are read: flags, module switches, role rows, versions and
 * JSON settings go in, and the plain result is compared. The rules come through `./settings`,
 * which re-exports them, and the cases pass their values directly, so no query runs and their
 * order does not matter.
 */
import { describe, expect, test } from 'vitest';
import {
  canBypassMaintenance,
  compareVersions,
  findModule,
  hasAdminRole,
  isMaintenanceOn,
  isModuleActive,
  readSetting,
} from './settings';

test.each([
  [true, true],
  [1, true],
  [' TRUE ', true],
  ['"yes"', true],
  ["'on'", true],
  [{ maintenance_mode: '1' }, true],
  [false, false],
  [0, false],
  ['enabled', false],
  [null, false],
  [{}, false],
])('maintenance with %j: %s', (value, on) => {
  expect(isMaintenanceOn(value)).toBe(on);
});

// The default is the reverse of maintenance: null or an unknown word leaves a module on, so
// 'inactive' still gives true.
test.each([
  [false, false],
  [0, false],
  ['0', false],
  ['off', false],
  ['"No"', false],
  [null, true],
  ['inactive', true],
])('a module whose switch says %j is active: %s', (is_active, active) => {
  expect(isModuleActive({ is_active })).toBe(active);
});

test('a module is known by its id or either of its names', () => {
  const row = (id: string, name: string) => ({ id, name, is_active: true });
  const rows = [row('7', 'Cuidado Personal'), row('8', 'FINANCE'), row('recipes', '')];
  // 'selfcare' is found by its Spanish name, 'finance' despite the capitals, and 'recipes' by its
  // id, although that row's name is empty.
  const ids = (['selfcare', 'finance', 'recipes', 'fitness'] as const).map(
    (id) => findModule(rows, id)?.id,
  );
  expect(ids).toEqual(['7', '8', 'recipes', undefined]);
});

test.each([
  { rows: [{ roles: { name: 'owner' } }], admin: true, bypass: true },
  { rows: [{ roles: [{ name: 'support' }, { name: 'admin' }] }], admin: true, bypass: true },
  { rows: [{ name: 'beta_tester' }], admin: false, bypass: true },
  { rows: [{ roles: { name: 'support' } }, { roles: null }], admin: false, bypass: false },
  { rows: undefined, admin: false, bypass: false },
])('roles $rows', ({ rows, admin, bypass }) => {
  expect([hasAdminRole(rows), canBypassMaintenance(rows)]).toEqual([admin, bypass]);
});

describe('versions', () => {
  // Parts compare as numbers: 1.10 is above 1.9, though as text it would sort below. A missing
  // part counts as zero, so 1.2 equals 1.2.0.
  test.each([
    ['1.2', '1.2.0', true],
    ['1.2.0', '1.2', true],
    ['1.10', '1.9', true],
    ['1.9', '1.10', false],
    ['1.0.0', '1.0.0b', true],
    ['1.0.0', '1.0.1', false],
    ['', '9', true],
    ['1', undefined, true],
  ])('%s is at least %s: %s', (a, b, atLeast) => {
    expect(compareVersions(a, b)).toBe(atLeast);
  });
});

test.each([
  [{ version: 3 }, 3],
  ['{"version":3}', 3],
  ['not JSON', undefined],
  ['[3]', undefined],
])('the setting %j', (value, version) => {
  expect(readSetting({ legal_docs: value }, 'legal_docs')?.version).toBe(version);
});
