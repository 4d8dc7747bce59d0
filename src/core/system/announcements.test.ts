/*
 * Checks which announcements are visible, how their keys change and where their texts come from.
 * The time is passed in as a fixed `now`, so the results don't depend on the clock.
 */
import { expect, test } from 'vitest';
import { announcementKey, announcementTexts, isAnnouncementVisible } from './announcements';

const now = Date.parse('2026-03-10T12:00:00Z');
const before = '2026-03-10T11:00:00+00:00';
const after = '2026-03-10T13:00:00+00:00';

// The banner starts an hour after `now` and ends an hour before it, which would hide a persistent
// notice on either count.
test.each([
  ['a banner whatever its dates', 'banner', after, before, true],
  ['a notice without dates', 'persistent', null, null, true],
  ['a notice within its dates', 'persistent', before, after, true],
  ['a notice that is yet to come', 'persistent', after, null, false],
  ['a notice that is over', 'persistent', null, before, false],
  ['any other kind', 'popup', null, null, false],
])('%s', (_case, display_type, starts_at, ends_at, visible) => {
  expect(isAnnouncementVisible({ display_type, starts_at, ends_at }, now)).toBe(visible);
});

test('an announcement sent again is new to everybody', () => {
  const row = { id: 'a', created_at: before, last_sent_at: null };
  expect(announcementKey(row)).toBe(`a_${before}`);
  // The new sending time replaces the creation time in the key, so a key this device stored
  // earlier no longer matches.
  expect(announcementKey({ ...row, last_sent_at: after })).toBe(`a_${after}`);
});

test('each text falls back to the row by itself', () => {
  const row = { title: 'Hola', message: 'Mundo', translations: { en: { title: 'Hello' } } };
  // English has a title but no message here, so only the message comes from the row.
  expect(announcementTexts(row, 'en')).toEqual({ title: 'Hello', message: 'Mundo' });
  expect(announcementTexts({ ...row, translations: null }, 'en').title).toBe('Hola');
});
