/*
 * Checks the console's rules as plain functions, without rendering or a server. The cases dwell on
 * the edges: missing against unreadable settings, roles that overlap, and times that depend on the
 * device's zone. Times are mostly written without a zone, so they are read as local and the
 * results hold on any machine.
 */
import { expect, test } from 'vitest';
import { endsBeforeStart, isWorthAPush, toColumns, toForm } from './announcements';
import { toDateTimeLocalValue } from './dates';
import { countDownloads, satisfactionOf } from './metrics';
import { isMinVersion, readLegalDocs, readLinks, readMinVersion, spanishContent } from './settings';
import { formatUptime } from './status';
import { tabToOpen, toViewer, type Viewer, visibleGroups } from './tabs';
import { displayName, growthSeries, mayManage } from './users';

/**
 * Takes the roles as one text, split at the spaces. The cast hides the undefined that toViewer
 * returns for somebody who is not staff, which the beta_tester case below relies on.
 */
const viewer = (roles: string) => toViewer('me', roles.split(' ')) as Viewer;

// The counts follow from the access rule: all 9 tabs for an owner, 8 without the owner's metrics,
// and 2 for support, users and support. The last row pins an exception: support staff asking for
// the owner's tab land on users.
test.each([
  ['owner', 'owner-metrics', 'owner-metrics', 9],
  ['admin', 'owner-metrics', 'users', 8],
  ['admin support', null, 'users', 8],
  ['support', null, 'support', 2],
  ['support', 'settings', 'support', 2],
  ['support', 'owner-metrics', 'users', 2],
])('%s asking for %s opens %s, one of %i tabs', (roles, asked, opened, count) => {
  expect(tabToOpen(asked, viewer(roles))).toBe(opened);
  expect(visibleGroups(viewer(roles)).flatMap(({ tabs }) => tabs as unknown[])).toHaveLength(count);
});

test('nobody manages an account above their own, and a tester is not staff', () => {
  const reach = (roles: string) =>
    ['support', 'admin', 'owner'].filter((name) =>
      mayManage(viewer(roles), { roles: [{ id: name, name }] }),
    );
  // Each row lists the accounts that support, admin and owner can manage, in that order.
  expect(['support', 'admin', 'owner'].map(reach)).toEqual([
    ['support'],
    ['support', 'admin'],
    ['support', 'admin', 'owner'],
  ]);
  expect(viewer('beta_tester')).toBeUndefined();
});

// A blank name falls back to the address like a missing one. In '2nd' the n stays small, because a
// capital is only set at the start of a word and the digit is already part of it.
test.each([
  [' Ana ', 'x@example.org', 'Ana'],
  [' ', 'team.lead_ops@example.org', 'Team Lead Ops'],
  [null, '2nd-shift@example.org', '2nd Shift'],
  [null, null, 'Usuario'],
])('the name %j of %s is listed as %s', (name, email, listed) => {
  expect(displayName(name, email)).toBe(listed);
});

test('growth adds up local months in calendar order', () => {
  // The times are out of order, and two lie ten minutes from the edges of January. The running
  // total goes from 1 to 1 + 2 = 3 and then to 4.
  const times = ['2026-10-01T00:10', '2026-01-31T23:50', '2025-12-05T12:00', '2026-01-01T00:10'];
  expect(growthSeries(times.map((created_at) => ({ created_at })))).toEqual([
    { name: '2025-12', Total: 1 },
    { name: '2026-01', Total: 3 },
    { name: '2026-10', Total: 4 },
  ]);
});

test('the owner’s figures are counted, never invented', () => {
  expect(satisfactionOf([])).toMatchObject({ avgRating: undefined, satisfactionRate: undefined });
  expect(satisfactionOf([5, 4, 1, 1])).toMatchObject({ avgRating: '2.8', satisfactionRate: 50 });
  // A platform that is not counted must not reach the total, and a null record must not throw.
  expect(countDownloads([{ platform: 'mac' }, { platform: 'pc' }, null])).toMatchObject({
    mac: 1,
    total: 1,
  });
});

// One millisecond short of a minute still reads as 0, since minutes are rounded down. 25 hours are
// 1500 minutes: one day, with 60 minutes left over for the hour.
test.each([
  [0, '0m'],
  [59_999, '0m'],
  [3_600_000, '1h 0m'],
  [25 * 3_600_000, '1d 1h 0m'],
  [undefined, '—'],
])('an uptime of %s ms reads %s', (ms, text) => {
  expect(formatUptime(ms)).toBe(text);
});

test('a missing setting is empty, an unreadable one is not', () => {
  // A lone brace is JSON that breaks off, unlike a key that is absent.
  const broken = { dynamic_links: '{', app_versions: '{', legal_docs: '{' };
  for (const read of [readLinks, readMinVersion, readLegalDocs]) {
    expect(read({})).toBeDefined();
    expect(read(broken)).toBeUndefined();
  }
  expect(readLinks({ dynamic_links: '{"pc":"old"}' })?.windows).toBe('old');
  expect(['{"es":"Hola"}', 'Plain'].map(spanishContent)).toEqual(['Hola', 'Plain']);
});

test('a minimum version has numbers and dots only, or is lifted', () => {
  expect(['', '2', '1.10.0'].filter(isMinVersion)).toHaveLength(3);
  expect(['v1.2', '1.', '1..2', '1.0-beta', 'latest'].filter(isMinVersion)).toEqual([]);
});

test('bounds survive the editor, and a banner has none', () => {
  // The start goes from local time to UTC and back, and must come out as the same text in any
  // zone.
  const form = { ...toForm(), display_type: 'persistent', starts_at: '2026-07-01T23:30' };
  expect(toDateTimeLocalValue(toColumns(form).starts_at)).toBe(form.starts_at);
  expect(toColumns({ ...form, display_type: 'banner' }).starts_at).toBeNull();
  // The end lies one minute before the start. The plain form in the list below has no end, so it
  // can't end too early.
  const early = { ...form, ends_at: '2026-07-01T23:29' };
  expect([early, { ...early, display_type: 'banner' }, form].map(endsBeforeStart)).toEqual([
    true,
    false,
    false,
  ]);
  expect(toDateTimeLocalValue('soon')).toBe('');
});

// The bounds lie at least a week from the moment tested, so the zone of the machine can't change
// the outcome.
test.each([
  [{}, true],
  [{ is_active: false }, false],
  [{ display_type: 'persistent', starts_at: '2026-06-01T00:00' }, true],
  [{ display_type: 'persistent', starts_at: '2026-06-22T00:00' }, false],
  [{ display_type: 'persistent', ends_at: '2026-06-01T00:00' }, false],
])('a new announcement with %j is pushed in mid-June: %s', (form, isPushed) => {
  expect(isWorthAPush(toColumns({ ...toForm(), ...form }), Date.parse('2026-06-15'))).toBe(
    isPushed,
  );
});
