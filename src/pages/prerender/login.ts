// An inline script after the prerendered sign-in page. Its form can be filled in before the application runs, which
// then takes over what was typed.

import { reloadWhenLate } from '@/core/platform/reload';
import { afterPaint } from './afterPaint';
import { type AppFiles, loadApp } from './loadApp';
import { takeOver } from './takeOver';

/** Set by the build. */
declare const APP: AppFiles;

const prerendered = document.getElementById('prerendered-page');
const root = document.getElementById('root');

const LATE_MS = 12_000;
/**
 * The application's page is there when one of these elements is. The heading of `LoadingPage`, which only says that
 * loading takes long, doesn't count: it has no form that could take over what was typed.
 */
const READY = 'h1:not([role=alert] *), h2, form, main';

const fieldsOf = (page: HTMLElement) => page.querySelectorAll<HTMLInputElement>('form input');

/** Fills in a field as if by typing. If only `value` were set, React would ignore it. */
function type(field: HTMLInputElement, text: string) {
  Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set?.call(field, text);
  field.dispatchEvent(new Event('input', { bubbles: true }));
}

const buttonsOf = (page: HTMLElement) => [...page.querySelectorAll('button')];

function chooseLanguage(from: HTMLElement, to: HTMLElement) {
  const [chosen, shown] = [from, to].map((page) => page.querySelector('select'));
  if (!chosen || !shown || chosen.value === shown.value) return;
  shown.value = chosen.value;
  shown.dispatchEvent(new Event('change', { bubbles: true }));
}

/** Repeats in the application's page what the user has done in the prerendered one. */
function handOver(from: HTMLElement, to: HTMLElement, pressed: number[], isSent: boolean) {
  const fields = fieldsOf(to);
  for (const [place, { type: kind, value, checked }] of fieldsOf(from).entries()) {
    const field = fields[place];
    if (kind === 'checkbox') checked && field?.click();
    else if (field && value) type(field, value);
  }
  for (const button of pressed) buttonsOf(to)[button]?.click();
  chooseLanguage(from, to);
  const focused = document.activeElement as HTMLInputElement;
  const field = fields[[...fieldsOf(from)].indexOf(focused)];
  field?.focus();
  // A checkbox has no selection.
  const { selectionStart: start, selectionEnd: end } = focused;
  if (start !== null) field?.setSelectionRange(start, end);
  if (isSent) to.querySelector('form')?.requestSubmit();
}

function letFillIn(prerendered: HTMLElement, root: HTMLElement) {
  let isSent = false;
  const pressed: number[] = [];
  // The document holds the page in both languages.
  prerendered.querySelector(`:scope > :not(:lang(${document.documentElement.lang}))`)?.remove();
  prerendered.addEventListener('submit', (event) => {
    event.preventDefault();
    isSent = true;
    if (event.submitter instanceof HTMLButtonElement) event.submitter.disabled = true;
    setTimeout(() => prerendered.querySelector('form')?.classList.add('waiting'), LATE_MS);
  });
  const isFilledIn = () =>
    [...fieldsOf(prerendered)].some(({ type: kind, value }) => kind !== 'checkbox' && value);
  reloadWhenLate(() => !isFilledIn());
  // Buttons such as the theme's, or the one that shows the password, are pressed again in the application's page.
  prerendered.addEventListener('click', ({ target }) => {
    const button = target instanceof Element && target.closest<HTMLButtonElement>('[type=button]');
    if (button) pressed.push(buttonsOf(prerendered).indexOf(button));
  });
  const fillIn = () => handOver(prerendered, root, pressed, isSent);
  takeOver(prerendered, root, fillIn, READY);
}

if (document.documentElement.classList.contains('app-only') || !prerendered || !root) {
  prerendered?.remove();
  reloadWhenLate();
  void loadApp(APP);
} else {
  letFillIn(prerendered, root);
  afterPaint(() => void loadApp(APP, true));
}
