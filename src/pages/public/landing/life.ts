import { isSafeHttpUrl } from '@/core/security';
import { asObject } from '@/core/system/settingRules';
import { insertRow, readSettingValue } from './service';

type Theme = 'light' | 'dark';
type Links = Record<string, string>;

interface Surroundings {
  changeTheme: (theme: Theme) => void;
  /** Inside the application, its own pages open without a page load. */
  navigate?: (path: string) => void;
}

export function showTheme(page: HTMLElement, theme: string) {
  for (const button of page.querySelectorAll<HTMLElement>('[data-theme-choice]')) {
    const isChosen = (button.dataset.themeChoice === 'light') === (theme === 'light');
    button.setAttribute('aria-pressed', String(isChosen));
  }
}

/** At most one answer is open. */
function toggleAnswer(page: HTMLElement, pressed: Element) {
  for (const question of page.querySelectorAll('[aria-expanded]')) {
    const opens = question === pressed && question.getAttribute('aria-expanded') === 'false';
    question.setAttribute('aria-expanded', String(opens));
    const answer = page.querySelector(`#${question.getAttribute('aria-controls')}`);
    answer?.toggleAttribute('hidden', !opens);
  }
}

/** Links that can't be read are as good as none: the page then says "soon". */
async function readLinks(): Promise<Links> {
  const setting = asObject(await readSettingValue('dynamic_links').catch(() => undefined));
  const links = { android: setting?.android, windows: setting?.windows || setting?.pc };
  return Object.fromEntries(
    Object.entries(links).filter((link): link is [string, string] => isSafeHttpUrl(link[1])),
  );
}

function showDownloads(page: HTMLElement, links: Links) {
  for (const platform of Object.keys(links)) {
    page.querySelector(`[data-download=${platform}]`)?.removeAttribute('hidden');
    page.querySelector(`[data-soon=${platform}]`)?.setAttribute('hidden', '');
  }
}

function download(platform: string, link: string | undefined) {
  const details = { platform, timestamp: new Date().toISOString() };
  // Counted when possible; the download never waits for it.
  insertRow('app_audit_logs', { action: 'download_click', details }).catch(() => {});
  if (link) window.open(link, '_blank', 'noopener,noreferrer');
}

/** A section's place is known once those above it have been laid out. */
const renderWhole = (page: HTMLElement) =>
  page.querySelector('.landing')?.setAttribute('data-whole', '');

const opensElsewhere = (event: MouseEvent) =>
  event.button !== 0 || event.ctrlKey || event.metaKey || event.shiftKey || event.altKey;

/** Makes the start page's markup interactive; returns the function that removes the listeners. */
export function bringToLife(page: HTMLElement, { changeTheme, navigate }: Surroundings) {
  let links: Links = {};
  const end = new AbortController();

  readLinks().then((found) => {
    links = found;
    if (!end.signal.aborted) showDownloads(page, links);
  });

  const press = (event: MouseEvent) => {
    const target = event.target instanceof Element ? event.target.closest('button, a') : null;
    if (target instanceof HTMLButtonElement) {
      const { themeChoice, download: platform } = target.dataset;
      if (themeChoice) changeTheme(themeChoice as Theme);
      else if (platform) download(platform, links[platform]);
      else if (target.ariaExpanded) toggleAnswer(page, target);
      return;
    }
    const address = target?.getAttribute('href') ?? '';
    if (address.startsWith('#')) renderWhole(page);
    else if (address && navigate && !opensElsewhere(event)) {
      event.preventDefault();
      navigate(address);
    }
  };
  page.addEventListener('click', press, { signal: end.signal });
  return () => end.abort();
}
