// @vitest-environment jsdom
import { act, cleanup, render, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fetchText, fillText, type TextKey, TranslationProvider, useTranslation } from '.';
import { translator } from './lookup';

// The stored language decides what `fetchText` and the provider start with, so an `en` left by
// another test would change the Spanish results.
beforeEach(() => localStorage.clear());
afterEach(cleanup);

// A path that runs past a text, as `common.save.more` does, finds nothing and gives the fallback.
// `errors.404` is a group, so a text fallback replaces it, and `constructor` is inherited, not a
// key of the document.
test.each([
  ['common.save', undefined, 'Guardar'],
  ['common.months.0', undefined, 'Enero'],
  ['common.save.more', undefined, ''],
  ['common.save.more', 'Más', 'Más'],
  ['errors.404', 'x', 'x'],
  ['', 'x', ''],
  ['common.constructor', undefined, ''],
])('%j with the fallback %j gives %j', (key, fallback, text) => {
  // In development a missing text is reported with `console.error`; the spy keeps the expected
  // misses quiet.
  vi.spyOn(console, 'error').mockReturnValue();
  expect(translator('es')(key as TextKey, fallback)).toBe(text);
});

test.each([
  ['{n} de {n}', { n: 0 }, '0 de 0'],
  ['{name}: {n}', { name: '$& {n}', n: 2 }, '$& {n}: 2'],
  ['{n} {constructor}', {}, '{n} {constructor}'],
])('%j filled with %j gives %j', (text, values, filled) => {
  expect(fillText(text, values)).toBe(filled);
});

test('a lookup takes its values, also before its catalogue has loaded', async () => {
  expect(await fetchText('financePage.credited', { account: 'Ahorro' })).toContain('Ahorro');
});

test('groups and lists come as they are', () => {
  const t = translator('en');
  expect(t('errors.404').title).toBe('Page not found');
  expect(t('common.daysShort')).toHaveLength(7);
});

function Page() {
  const { t, changeLanguage } = useTranslation();
  return (
    <>
      <p>{t('infoHelp.helpCenter', 'Ayuda')}</p>
      {['en', 'fr'].map((code) => (
        <button key={code} type="button" onClick={() => changeLanguage(code)}>
          {code}
        </button>
      ))}
    </>
  );
}

test('a catalogue arrives after its first lookup, and the former language stands in meanwhile', async () => {
  render(
    <TranslationProvider>
      <Page />
    </TranslationProvider>,
  );
  const text = () => screen.getByRole('paragraph').textContent;
  // Neither language has `infoHelp` yet, so the fallback shows, and this first lookup starts the
  // fetch.
  expect(text()).toBe('Ayuda');
  await waitFor(() => expect(text()).toBe('Centro de Ayuda'));

  act(() => screen.getByText('en').click());
  // The English document is only now being fetched. The Spanish one is loaded, and its text goes
  // before the fallback.
  expect(text()).toBe('Centro de Ayuda');
  await waitFor(() => expect(text()).toBe('Help Center'));
  expect(localStorage.getItem('app_language')).toBe('en');

  // `isLanguage` turns `fr` down before anything is stored or set.
  act(() => screen.getByText('fr').click());
  expect(text()).toBe('Help Center');
});
