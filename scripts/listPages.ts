import { existsSync, readdirSync } from 'node:fs';
import type { PageRoute } from '../src/shell/pageRoute.ts';

export type Audience = 'visitor' | 'user' | 'staff';

export interface ListedPage {
  /** Such as `modules/finance`. */
  folder: string;
  address: string;
  audience: Audience;
}

const NO_SUCH_ID = '00000000-0000-4000-8000-000000000000';

const sources = new URL('../src/', import.meta.url);
const foldersIn = (parent: string) =>
  readdirSync(new URL(parent, sources)).map((name) => `${parent}/${name}`);

/** Every page that the `routes.ts` files declare, with an address at which it can be opened. */
export async function listPages(): Promise<ListedPage[]> {
  const pages: ListedPage[] = [];
  for (const folder of [...foldersIn('pages'), ...foldersIn('modules'), 'admin']) {
    const file = new URL(`${folder}/routes.ts`, sources);
    if (!existsSync(file)) continue;
    const routes: PageRoute[] = (await import(file.href)).default;
    for (const { path, example, visitors, staff } of routes) {
      if (example === null) continue;
      const address = example ?? path.replace(/:\w+\??/g, NO_SUCH_ID).replace(/\/\*$/, '');
      pages.push({ folder, address, audience: staff ? 'staff' : visitors ? 'visitor' : 'user' });
    }
  }
  return pages;
}
