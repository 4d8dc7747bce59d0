import { useEffect, useState } from 'react';
import { getCurrentUserId } from '@/core/auth/session';
import { must } from '@/core/data';
import { db } from '@/core/data/database';
import { searchPattern } from '@/core/formats';
import { isNetworkError, useOfflineStore } from '@/core/offline';
import { searchRoutines } from './routines';
import { type SearchChip, type SearchRow, type SearchSource, sourcesOf } from './sources';

const PAUSE_MS = 250;
const MOST_PER_SOURCE = 5;

export interface SearchSection {
  source: SearchSource;
  rows: SearchRow[];
}

/** Why the answer may be short of hits. */
export type SearchTrouble = 'offline' | 'failed';

async function searchSource(source: SearchSource, text: string, signal: AbortSignal) {
  if (source.key === 'fitness') {
    return { source, rows: (await searchRoutines(text, signal)).slice(0, MOST_PER_SOURCE) };
  }
  // The tables differ, the columns read of them are all optional.
  const rows = await must(
    db
      .from(source.table as 'recipes')
      .select((source.columns ?? '*') as '*')
      .regexIMatch(source.column, searchPattern(text))
      .eq('user_id', getCurrentUserId())
      .limit(MOST_PER_SOURCE)
      .abortSignal(signal),
  );
  return { source, rows: rows as SearchRow[] };
}

type Answers = PromiseSettledResult<SearchSection>[];

function read(answers: Answers) {
  const errors = answers.flatMap((answer) => (answer.status === 'rejected' ? [answer.reason] : []));
  const sections = answers.flatMap((answer) =>
    answer.status === 'fulfilled' && answer.value.rows.length > 0 ? [answer.value] : [],
  );
  const trouble: SearchTrouble = errors.some(isNetworkError) ? 'offline' : 'failed';
  return { sections, trouble: errors.length > 0 ? trouble : undefined };
}

/** What the user's own data holds of the text, a moment after the typing has paused. */
export function useSearch(text: string, chip: SearchChip) {
  const online = useOfflineStore((state) => state.online);
  const [found, setFound] = useState<SearchSection[]>();
  const [trouble, setTrouble] = useState<SearchTrouble>();
  const [isSearching, setIsSearching] = useState(false);

  // biome-ignore lint/correctness/useExhaustiveDependencies: once the connection is back, the search begins again
  useEffect(() => {
    setIsSearching(text !== '');
    setFound(undefined);
    if (text === '') return undefined;
    const control = new AbortController();
    const show = (answers: Answers) => {
      // A newer search has begun, whose answers may already be there.
      if (control.signal.aborted) return;
      const { sections, trouble } = read(answers);
      setFound(sections);
      setTrouble(trouble);
    };
    const timer = setTimeout(async () => {
      const searches = sourcesOf(chip).map((source) => ({
        answer: searchSource(source, text, control.signal),
        // They wait for the exercise catalogue.
        isSlow: source.key === 'fitness',
      }));
      const all = Promise.allSettled(searches.map(({ answer }) => answer));
      const quick = searches.filter(({ isSlow }) => !isSlow);
      show(await Promise.allSettled(quick.map(({ answer }) => answer)));
      show(await all);
      if (!control.signal.aborted) setIsSearching(false);
    }, PAUSE_MS);
    return () => {
      clearTimeout(timer);
      control.abort();
    };
  }, [text, chip, online]);

  return { found, isSearching, trouble };
}
