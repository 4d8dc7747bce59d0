/*
 * Checks the built-in legal texts against the code that fills and reads them: placeholders must
 * have a setting, numbered headings must count up, and in-page links must reach the section they
 * name.
 */
import { expect, test } from 'vitest';
import { config } from '@/core/config';
import { defaultLegalDocs } from './defaultLegalDocs';
import { fillLegalText } from './fillLegalText';
import { findSection, readContents, readLegalLinks } from './sections';

const sources = import.meta.glob<string>('./*.md', {
  query: '?raw',
  import: 'default',
  eager: true,
});
const { version, updated_at, ...texts } = defaultLegalDocs;

test('a line goes when its datum is unknown', () => {
  // One empty datum is enough to drop a line, even beside a known owner. The '$&' would be
  // expanded if it were passed as a replacement string.
  const text = 'Write to us.\nOr call {phone}.\n\n- {owner}, {city}\n- {owner}';
  expect(fillLegalText(text, { owner: 'Ana $& Co', city: '', phone: '' })).toBe(
    'Write to us.\n\n- Ana $& Co',
  );
});

test('the documents ask only for data that the settings have', () => {
  const known = ['databaseUrl', ...Object.keys(config.legal)];
  const asked = Object.values(sources).flatMap((text) => text.match(/(?<=\{)[^}]*(?=\})/g) ?? []);
  // An empty list would pass the next check, so this proves that the sources were found.
  expect(asked).toContain('owner');
  expect(known).toEqual(expect.arrayContaining(asked));
});

test.each(Object.entries(texts))('every link within %s leads to its section', (_, text) => {
  const links = readLegalLinks(text);
  const headings = readContents(text, links).map(({ id, title, alias = '', number = '' }) => ({
    id,
    slug: id,
    alias,
    number,
    text: title,
  }));
  const numbered = headings.filter(({ number }) => number);
  // Numbers must run 1, 2, 3 without gaps; headings without one are skipped.
  expect(numbered.map(({ number }) => Number(number))).toEqual(
    numbered.map((_, place) => place + 1),
  );

  for (const [, label = '', key = ''] of text.matchAll(/\[([^\]]+)\]\(#([^)]+)\)/g)) {
    const found = findSection(headings, key, links);
    // Finding a section is not enough, since `findSection` also accepts partial matches.
    expect(found?.alias, label).toBe(key);
    const number = label.match(/^(?:section )?(\d+)/)?.[1];
    if (number) expect(found?.number, label).toBe(number);
    if (/^\d/.test(label)) expect(found?.text).toBe(label);
  }
});
