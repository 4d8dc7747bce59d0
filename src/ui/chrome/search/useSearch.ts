import { useEffect, useState } from 'react';
import { must } from '@/core/data';
import { db } from '@/core/database';
import { getCurrentUserId } from '@/core/session';
import { type SearchRow, type SearchSource, sourcesOf } from './sources';

const PAUSE_MS = 250;
const MOST_PER_SOURCE = 5;

export interface SearchSection {
  source: SearchSource;
  rows: SearchRow[];
}

/** The typed text as it stands: none of its characters has a meaning of its own in the pattern. */
export const asPattern = (text: string) => text.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&');

async function searchSource(source: SearchSource, text: string, signal: AbortSignal) {
  // The tables differ, the columns read of them are all optional.
  const rows = await must(
    db
      .from(source.table as 'recipes')
      .select((source.columns ?? '*') as '*')
      .regexIMatch(source.column, asPattern(text))
      .eq('user_id', getCurrentUserId())
      .limit(MOST_PER_SOURCE)
      .abortSignal(signal),
  ).catch(() => []);
  return { source, rows: rows as SearchRow[] };
}

/** What the user's own data holds of the text, a moment after the typing has paused. */
export function useSearch(text: string, chip: string) {
  const [found, setFound] = useState<SearchSection[]>();
  const [isSearching, setIsSearching] = useState(false);

  useEffect(() => {
    setIsSearching(text !== '');
    if (text === '') {
      setFound(undefined);
      return undefined;
    }
    const search = new AbortController();
    const timer = setTimeout(async () => {
      const sections = await Promise.all(
        sourcesOf(chip).map((source) => searchSource(source, text, search.signal)),
      );
      // A newer search has begun, whose answers may already be there.
      if (search.signal.aborted) return;
      setFound(sections.filter(({ rows }) => rows.length > 0));
      setIsSearching(false);
    }, PAUSE_MS);
    return () => {
      clearTimeout(timer);
      search.abort();
    };
  }, [text, chip]);

  return { found, isSearching };
}
