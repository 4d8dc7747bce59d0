/*
 * Checks how the data of a push message turns into the address a press opens and into a notice's
 * category, using plain objects and no mocks.
 */
import { expect, test } from 'vitest';
import { addressOf, toInApp } from './messages';

// The entry's id has to land before the fragment: `/calendar?view=day#top` already has a query, so
// `&eventId=7` goes in ahead of `#top`.
test.each([
  [{}, '/'],
  [{ url: '/calendar' }, '/calendar'],
  [{ url: '/calendar', eventId: 'a b' }, '/calendar?eventId=a%20b'],
  [{ url: '/calendar?view=day#top', eventId: '7' }, '/calendar?view=day&eventId=7#top'],
  [{ url: 'https://example.org/news' }, 'https://example.org/news'],
  [{ url: 'javascript:alert(1)' }, '/'],
])('a press on %o leads to %s', (data, address) => {
  expect(addressOf(data)).toBe(address);
});

test('the category comes from the channel when the message names none', () => {
  const category = (data: Record<string, string>) => toInApp({ data }).category;
  expect(category({ channelId: 'finance_channel' })).toBe('finance');
  expect(category({ channelId: 'finance_channel', category: 'academic' })).toBe('academic');
  expect(category({})).toBe('system');
});
