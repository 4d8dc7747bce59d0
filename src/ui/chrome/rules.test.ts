// @vitest-environment jsdom
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import type { NotificationItem } from '@/core/notices/history';
import type { ToastDetail } from '@/core/notices/toast';
import { signInAs } from '@/core/testing/tables';
import { translate } from '@/core/texts';
import { drawerEntries, passesChip } from './drawerEntries';
import { greetingAt } from './greeting';
import { shortNavLabel } from './navItems';
import { styleOf } from './search/hitStyles';

// The streak test fills localStorage and expects exact values, so nothing may be left over from
// another test.
beforeEach(() => localStorage.clear());
afterEach(() => void vi.useRealTimers());

test.each([
  [4, 'goodEvening'],
  [5, 'goodMorning'],
  [11, 'goodMorning'],
  [12, 'goodAfternoon'],
  [18, 'goodAfternoon'],
  [19, 'goodEvening'],
])('at %i the greeting is %s', (hour, greeting) => {
  expect(greetingAt(hour)).toBe(greeting);
});

// The first three titles match a known part, such as "acad" in "Centro Académico", and get its
// translated short label. "Mi Rutina" and "Workout Log" match none and are cut to their first
// word. "Mi Bienestar" shows that a known part wins over the first word, and a blank title gives
// an empty label.
test.each([
  ['Home', 'Inicio'],
  ['Calendar & Tasks', 'Calendario'],
  ['Centro Académico', 'Académico'],
  ['Mi Rutina', 'Mi'],
  ['Workout Log', 'Workout'],
  ['Mi Bienestar', 'Bienestar'],
  ['  ', ''],
])('"%s" is "%s" in the bar', (title, label) => {
  expect(shortNavLabel({ title }, translate)).toBe(label);
});

// A chip accepts an entry by its category or by its link: the system notices pass through their
// links alone, whatever the case of the letters, and the recipe without a link passes by its
// category.
test.each([
  ['support', 'system', '/support/tickets', true],
  ['support', 'system', '/TICKET/1', true],
  ['recipe', 'recipe', null, true],
  ['recipe', 'system', '/recipes/explore', true],
  ['finance', 'system', '/calendar', false],
] as const)('chip %s, category %s, link %s', (chip, category, link, passes) => {
  expect(passesChip({ category, link }, chip)).toBe(passes);
});

test('notices and announcements stand in one list, the newest first', () => {
  const at = (day: number) => `2026-05-0${day}T10:00:00Z`;
  // The cast leaves out the other fields, so these notices have only what the order depends on.
  const notice = (id: string, timestamp: string) => ({ id, timestamp }) as NotificationItem;
  const row = {
    id: 'a',
    title: 'Hola',
    message: 'A todos',
    translations: { en: { title: 'Hello' } },
    type: 'info',
    display_type: 'banner',
    is_active: true,
    starts_at: null,
    ends_at: null,
    created_at: at(2),
    last_sent_at: at(4),
    target_url: null,
    link: 'https://example.org',
    target_button_text: null,
  };
  // The announcement was created on day 2 and sent again on day 4, while the seen list holds only
  // its day 2 key.
  const entries = drawerEntries(
    [notice('old', at(1)), notice('undated', ''), notice('same', at(2)), notice('new', at(3))],
    [row],
    { language: 'en', seen: [`a_${at(2)}`] },
  );
  // The announcement takes its place by its creation on day 2, after the notice of the same
  // moment, although its id carries day 4. The notice without a timestamp comes last.
  expect(entries.map(({ id }) => id)).toEqual(['new', 'same', `ann_a_${at(4)}`, 'old', 'undated']);
  // Sent again, it is new to those who have seen it before.
  expect(entries[2]).toMatchObject({
    title: 'Hello',
    body: 'A todos',
    link: row.link,
    read: false,
  });
});

test('a streak grows once on each day of the device on which something was done, and never starts again', async () => {
  // Bogota is five hours behind UTC, so 23:30 there is already the next day in UTC. A streak that
  // counted UTC days would fail below.
  vi.stubEnv('TZ', 'America/Bogota');
  onTestFinished(() => void vi.unstubAllEnvs());
  // Only the clock is faked; real timers keep running, so the awaited import below can't hang on
  // them.
  vi.useFakeTimers({ toFake: ['Date'] });
  signInAs('ana');
  for (const [key, value] of Object.entries({
    fitness_streak: '6',
    fitness_streak_last: '2026-03-01',
    selfcare_streak: '9',
    selfcare_streak_ana: '2',
    // Earlier releases could store a day to come.
    selfcare_streak_last_ana: '2026-03-04',
  })) {
    localStorage.setItem(key, value);
  }
  const said: string[] = [];
  window.addEventListener('show-toast', (event) =>
    said.push((event as CustomEvent<ToastDetail>).detail.message),
  );
  // Imported only now, so that the store's module first runs with the user, the clock and the
  // stored values in place.
  const { useStreakStore } = await import('./streaks');
  const { reload, incrementFitnessStreak, incrementSelfCareStreak } = useStreakStore.getState();
  // Moves the clock to a local time, given with Bogota's offset, lets the store read its values
  // again and returns both streaks with their active flags.
  const at = (time: string) => {
    vi.setSystemTime(`${time}-05:00`);
    reload();
    const now = useStreakStore.getState();
    return [now.fitnessStreak, now.fitnessActive, now.selfCareStreak, now.selfCareActive];
  };
  const extendBoth = () => {
    incrementFitnessStreak();
    incrementSelfCareStreak();
  };

  expect(at('2026-03-03T08:00')).toEqual([6, false, 2, false]);
  // The user's own self-care value of 2 won over the shared 9, and the shared entry was removed.
  expect(localStorage.getItem('selfcare_streak')).toBeNull();
  extendBoth();
  // Still the same local day: the one extension since the morning made 7 and 3, although the
  // stored self-care day lay in the future.
  expect(at('2026-03-03T23:30')).toEqual([7, true, 3, true]);
  extendBoth();
  // Nothing was done on the 4th, yet both counts stay; only the active flags go back to false.
  expect(at('2026-03-05T00:30')).toEqual([7, false, 3, false]);
  extendBoth();
  expect(at('2026-03-05T12:00')).toEqual([8, true, 4, true]);
  // Three rounds of extending gave two rounds of messages, because the second fell on a day that
  // was already counted and said nothing.
  expect(said).toEqual([
    '¡Racha Fitness de 7 días! 🔥',
    '¡Racha Bienestar de 3 días! 🔥',
    '¡Racha Fitness de 8 días! 🔥',
    '¡Racha Bienestar de 4 días! 🔥',
  ]);
});

// The ending of a file is recognised in capitals too, an address without one falls back to the
// link icon, and a resource without an address gets the attachment icon and no accent. A subject
// keeps the icon of its source and takes the colour of its row.
test.each([
  ['resources', { url: 'https://example.org/a.PDF' }, 'picture_as_pdf', '#f43f5e'],
  ['resources', { url: 'https://example.org/', category: 'code' }, 'link', '#06b6d4'],
  ['resources', { title: 'Notes' }, 'attach_file', undefined],
  ['finance', { type: 'income' }, 'trending_up', '#10b981'],
  ['subjects', { color: '#ff8800' }, 'own', '#ff8800'],
] as const)('a hit of %s with %o shows %s', (key, row, icon, accent) => {
  const style = styleOf({ key, icon: 'own' }, { id: '1', ...row });
  expect([style.icon, style.accent]).toEqual([icon, accent]);
});

// Only the background class counts: "bg-red-500 text-white" gives the text, tile and accent
// classes of red-500, and the white is dropped. Whole class names matter because Tailwind finds
// classes by scanning the source for complete strings.
test('a stored colour of two classes gives three whole ones', () => {
  expect(
    styleOf({ key: 'events', icon: 'event' }, { id: '1', color: 'bg-red-500 text-white' }),
  ).toEqual({
    icon: 'event',
    iconClass: 'text-red-500',
    tileClass: 'bg-red-500/20',
    accentClass: 'bg-red-500',
  });
});
