// @vitest-environment jsdom
import { render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { LegalText } from './LegalText';
import { readLegalLinks } from './sections';

it('shows tables and links, and leaves bare addresses as they are', () => {
  const text = [
    '| Writes to |',
    '| --- |',
    '| ana@example.org |',
    '',
    'See www.example.org and https://example.org/a, [the rules](https://example.org/b)',
    'or <https://example.org/c>.',
  ].join('\n');
  render(<LegalText text={text} links={readLegalLinks(text)} onFollow={() => {}} />);

  expect(screen.getByRole('cell').textContent).toBe('ana@example.org');
  // Links survive when their source is longer than their text: the angle brackets alone make it 23
  // characters against 21. The three bare addresses, which the table extension also turns into
  // links, come out as plain text.
  expect(screen.getAllByRole('link').map((link) => link.getAttribute('href'))).toEqual([
    'https://example.org/b',
    'https://example.org/c',
  ]);
});
