import type { ComponentType } from 'react';
import type { ModuleId } from '@/core/system/settings';
import type { Namespace, TextKey } from '@/core/texts';
import type { Visitors } from './guards';

/** The catalogues of the top and bottom bars. They come with every signed-in page. */
export const BAR_TEXTS: Namespace[] = ['dashboard', 'search', 'collaboration', 'user'];

interface Page {
  path: string;
  /** The page is the file's default export. */
  load: () => Promise<{ default: ComponentType }>;
  /** Catalogues fetched together with the page, so that it never shows without its texts. */
  texts?: Namespace[];
  /** Left out: only signed-in users may open the page. `welcome`: visitors as well. `only`: visitors alone. */
  visitors?: Visitors;
  /** Mails link to this page: users who must sign in first come back to it afterwards. */
  isMailed?: true;
  staff?: boolean;
  /**
   * The address at which tests and benchmarks open the page; by default `path`, with an id that no
   * row has for each parameter. `null` for a page that only forwards.
   */
  example?: string | null;
}

interface SettingsRow {
  label: Extract<TextKey, `settings.${string}`>;
  icon: string;
  /** Lower numbers come first. */
  order: number;
}

/**
 * An entry of a folder's `routes.ts`. That file is loaded with every page and read by Node, so it
 * imports only types. A page with a `settingsRow` has no `module`, so that a module's settings stay
 * reachable while the module is closed.
 */
export type PageRoute = Page &
  ({ module?: ModuleId; settingsRow?: never } | { module?: never; settingsRow: SettingsRow });
