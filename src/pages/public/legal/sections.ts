// Legal texts come from staff as well as from us, often pasted from a word processor. Everything here
// works on the text after `normaliseLegalMarkdown`.

export interface LegalTocEntry {
  id: string;
  title: string;
  level: 1 | 2 | 3;
  /** The section's own number, as the heading begins with it. */
  number?: string;
  /** The short word by which the document's links name the section. */
  alias?: string;
}

export interface LegalLinks {
  legalAliasTable: Map<string, { title: string; number?: string }>;
  legalNumberTable: Map<string, string>;
}

const BOLD_HEADING = /^(\s*)\*\*#{1,3}\s+(.+?)\s*\*\*/gm;
const OPEN_BOLD_HEADING = /^(\s*)\*\*#{1,3}\s+/gm;

/** Headings wrapped in bold marks, which no renderer takes for headings, become plain ones. */
export const normaliseLegalMarkdown = (text: string | null | undefined): string =>
  (text ?? '').replace(BOLD_HEADING, '$1## $2').replace(OPEN_BOLD_HEADING, '$1## ');

export function slugifyHeading(text: string | null | undefined): string {
  return (text ?? '')
    .toLowerCase()
    .trim()
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .replace(/[^a-z0-9_\-\s]/g, '')
    .replace(/[\s_-]+/g, '-')
    .replace(/^-|-$/g, '');
}

const numberOf = (title: string) => title.match(/^(\d+)[.\s]/)?.[1];

export function readLegalLinks(text: string): LegalLinks {
  const legalAliasTable: LegalLinks['legalAliasTable'] = new Map();
  const legalNumberTable: LegalLinks['legalNumberTable'] = new Map();
  for (const [, label = '', address = ''] of text.matchAll(/\[([^\]\n]*)\]\(#([^)\n]*)\)/g)) {
    const title = label.replace(/[*_]/g, '').trim();
    const alias = address.trim().toLowerCase().replace(/^#/, '');
    const number = numberOf(title);
    legalAliasTable.set(alias, { title, number });
    if (number) legalNumberTable.set(number, alias);
  }
  return { legalAliasTable, legalNumberTable };
}

/** Gives the headings of one document their names, in document order: repeated titles get a count. */
export function headingNamer({ legalNumberTable }: LegalLinks) {
  const seen = new Map<string, number>();
  return (title: string): Pick<LegalTocEntry, 'id' | 'number' | 'alias'> => {
    const slug = slugifyHeading(title) || 'seccion';
    const count = seen.get(slug) ?? 0;
    seen.set(slug, count + 1);
    const number = numberOf(title);
    return {
      id: count ? `${slug}-${count}` : slug,
      number,
      alias: number && legalNumberTable.get(number),
    };
  };
}

export function readContents(text: string, links: LegalLinks): LegalTocEntry[] {
  const nameOf = headingNamer(links);
  return text.split('\n').flatMap((line) => {
    const [, marks = '', rest = ''] = line.match(/^(#{1,3})\s+(.*)$/) ?? [];
    if (!marks) return [];
    const title = rest
      .trim()
      .replaceAll('**', '')
      .replace(/\[([^\]]*)\]\([^)]*\)/g, '$1');
    return { title, level: marks.length as LegalTocEntry['level'], ...nameOf(title) };
  });
}

/** A heading as the page shows it. */
export interface ShownHeading {
  id: string;
  slug: string;
  alias: string;
  number: string;
  text: string;
}

/** The section that a link, an address or a person may mean by this key. */
export function findSection<Heading extends ShownHeading>(
  headings: readonly Heading[],
  key: string,
  { legalAliasTable }: LegalLinks,
): Heading | undefined {
  const number = legalAliasTable.get(key)?.number ?? (/^\d+$/.test(key) ? key : undefined);
  const isMeant: ((heading: Heading) => boolean)[] = [
    ({ id }) => id === key,
    ({ slug }) => slug === key,
    ({ alias }) => alias === key,
    (heading) => number !== undefined && heading.number === number,
    ({ text, slug, alias }) =>
      text.toLowerCase().includes(key) ||
      key.includes(slug) ||
      slug.includes(key) ||
      (alias !== '' && key.includes(alias)),
  ];
  for (const test of isMeant) {
    const found = headings.find(test);
    if (found) return found;
  }
  return undefined;
}
