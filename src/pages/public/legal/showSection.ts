import { focusArea } from '@/ui/focusArea';
import { findSection, type LegalLinks } from './sections';

/** Height of the page's fixed header and some air. */
const HEADER_PX = 90;
const HIGHLIGHT_MS = 1500;

function readHeading(element: HTMLElement) {
  const { slug = '', alias = '', number = '' } = element.dataset;
  return { element, id: element.id, slug, alias, number, text: element.textContent ?? '' };
}

/** The contents above may still be closing, and the section moves up with them. */
const closingHeight = (article: HTMLElement) =>
  article.parentElement?.querySelector<HTMLElement>('.legal-contents[data-open="false"]')
    ?.offsetHeight ?? 0;

/**
 * Brings the section to the top that the target means: an id, an alias, a number or a part of its
 * title. Gives the section's id, and nothing when there is none.
 */
export function scrollToLegalSection(
  article: HTMLElement | null,
  target: string,
  links: LegalLinks,
  takesFocus = true,
): string | undefined {
  const key = target.toLowerCase().trim().replace(/^#/, '');
  if (!article || !key) return undefined;
  const headings = [...article.querySelectorAll<HTMLElement>('h1, h2, h3')].map(readHeading);
  const found = findSection(headings, key, links);
  if (!found) return undefined;

  const { element } = found;
  const top = element.getBoundingClientRect().top + scrollY - HEADER_PX - closingHeight(article);
  scrollTo({ top: Math.max(0, top), behavior: 'smooth' });
  if (takesFocus) focusArea(element);
  element.dataset.highlighted = '';
  setTimeout(() => delete element.dataset.highlighted, HIGHLIGHT_MS);
  try {
    history.replaceState(history.state, '', `#${key}`);
  } catch {
    // Some browsers limit how often the address may change.
  }
  return element.id || key;
}
