/*
 * Reads from the request headers how an answer is to be formed and how a write treats defaults and
 * conflicts. Schemas other than public, media types that can't be served and preferences that
 * can't be kept are refused here by throwing, before any SQL is built.
 */
import { RestError, unsupported } from './errors.ts';
import type { ResultForm } from './read.ts';

export interface Preferences extends ResultForm {
  wantsRows: boolean;
  /** An absent key of an inserted row means the column's default, not null. */
  fillsDefaults: boolean;
  onConflict: 'merge' | 'ignore' | undefined;
}

const known = new Set(['application/json', '*/*', 'application/vnd.pgrst.object+json']);

function acceptedType(headers: Headers): string {
  const types = (headers.get('accept') ?? '*/*')
    .split(',')
    .map((type) => type.trim().split(';')[0]);
  const found = types.find((type) => type && known.has(type));
  if (found && !headers.get('accept')?.includes('nulls=stripped')) return found;
  const message = `None of these media types are available: ${headers.get('accept')}`;
  throw new RestError(406, 'PGRST107', message);
}

export function readPreferences(headers: Headers): Preferences {
  const schema = headers.get('content-profile') ?? headers.get('accept-profile') ?? 'public';
  if (schema !== 'public') {
    throw new RestError(
      406,
      'PGRST106',
      `Invalid schema: ${schema}`,
      null,
      'Only public is served.',
    );
  }
  // Repeated headers arrive joined by commas, so they split like a single one.
  const preferences = new Set((headers.get('prefer') ?? '').split(/[,;]\s*/));
  // Ignoring these two would change rows that the caller wants to protect.
  for (const one of preferences) {
    if (one === 'tx=rollback' || one.startsWith('max-affected='))
      throw unsupported(`Prefer: ${one}`);
  }
  // When both are asked for, "merge" wins by standing first.
  const resolution = ['merge', 'ignore'] as const;
  return {
    isSingle: acceptedType(headers) === 'application/vnd.pgrst.object+json',
    isCounted: ['exact', 'planned', 'estimated'].some((way) => preferences.has(`count=${way}`)),
    wantsRows: preferences.has('return=representation'),
    fillsDefaults: preferences.has('missing=default'),
    onConflict: resolution.find((way) => preferences.has(`resolution=${way}-duplicates`)),
  };
}
