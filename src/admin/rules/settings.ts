import { asObject, readVersion, type SystemSettings } from '@/core/system/settingRules';

/** A missing setting is empty. An unreadable one is undefined, so that nobody saves blanks over it. */
const storedObject = (value: unknown) =>
  value === undefined || value === null ? {} : asObject(value);

const textOf = (value: unknown) => String(value ?? '');

export type DynamicLinks = Record<'contact' | 'android' | 'windows' | 'mac' | 'linux', string>;

export const NO_LINKS: DynamicLinks = { contact: '', android: '', windows: '', mac: '', linux: '' };

export function readLinks(settings: SystemSettings): DynamicLinks | undefined {
  const links = storedObject(settings.dynamic_links);
  return (
    links && {
      contact: textOf(links.contact),
      android: textOf(links.android),
      windows: textOf(links.windows || links.pc),
      mac: textOf(links.mac),
      linux: textOf(links.linux),
    }
  );
}

export function readMinVersion(settings: SystemSettings): string | undefined {
  const versions = storedObject(settings.app_versions);
  return versions && textOf(versions.min_version);
}

/** Numbers and dots: the applications count anything else as 0. An empty text lifts the requirement. */
export const isMinVersion = (text: string) => /^(\d+(\.\d+)*)?$/.test(text);

export const LEGAL_TYPES = ['terms', 'privacy', 'cookies'] as const;
export type LegalType = (typeof LEGAL_TYPES)[number];

/** The Spanish texts, and the version that they were read from. */
export type LegalDocs = Record<LegalType, string> & { version: number };

export function readLegalDocs(settings: SystemSettings): LegalDocs | undefined {
  const docs = storedObject(settings.legal_docs);
  return (
    docs && {
      version: readVersion(docs.version) || 1,
      terms: textOf(docs.terms_es),
      privacy: textOf(docs.privacy_es),
      cookies: textOf(docs.cookies_es),
    }
  );
}

/** Old rows of the history hold a plain text instead of both languages. */
export function spanishContent(content: string): string {
  const languages = asObject(content);
  return languages ? textOf(languages.es) : content;
}

const MODULE_VISUALS = [
  { name: /finanz|finance/i, icon: 'payments', tone: 'emerald' },
  { name: /proyect|project/i, icon: 'assignment', tone: 'blue' },
  { name: /calend|hábit|habit/i, icon: 'calendar_month', tone: 'indigo' },
  { name: /fitness|entrena|gimnasio/i, icon: 'fitness_center', tone: 'amber' },
  { name: /recet|nutri|comida|recipe/i, icon: 'restaurant_menu', tone: 'orange' },
  { name: /académ|academic|univers|estudio/i, icon: 'school', tone: 'purple' },
  { name: /auto|bienestar|selfcare|salud/i, icon: 'spa', tone: 'rose' },
] as const;

export const getModuleVisuals = (name: string) =>
  MODULE_VISUALS.find((visuals) => visuals.name.test(name)) ??
  ({ icon: 'widgets', tone: 'primary' } as const);
