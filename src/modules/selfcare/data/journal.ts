/*
 * Reads and saves the journal entry of a day, of which a user has one per date. A save puts the
 * stored row in that day's cache, then refreshes what depends on the table, including the range
 * that shows the moods.
 */
import { getCurrentUserId } from '@/core/auth/session';
import { defineQuery, must, queryClient, useUserMutation, useUserQuery } from '@/core/data';
import type { Row } from '@/core/data/database.types';
import { type NewRow, ownRows } from '@/core/data/ownRows';
import type { DayKey } from '@/core/dates';

export type JournalEntry = Row<'selfcare_journal_entries'>;

const journalRows = ownRows('selfcare_journal_entries');

export const journalQuery = defineQuery(
  'selfcare_journal',
  (userId, date: DayKey): Promise<JournalEntry | null> =>
    must(journalRows.select(userId).eq('date', date).maybeSingle()),
  { dependsOn: ['selfcare_journal_entries'] },
);

/** Null is a day without an entry; undefined, one that hasn't been read. */
export const useJournalEntry = (date: DayKey, options?: { staleTime: number }) =>
  useUserQuery(journalQuery(date), options);

/** Columns that aren't given keep their stored values. */
export const useSaveJournalEntry = () =>
  useUserMutation(
    async (userId, entry: NewRow<'selfcare_journal_entries'>) => {
      const row = { ...entry, updated_at: new Date().toISOString() };
      // Saving the same date again updates its row, because user and date together are the
      // conflict target.
      const stored = await journalRows.upsert(userId, row, 'user_id,date');
      // Another account may have signed in during the write. The key is made from the date alone,
      // so without this check the entry could show up for the wrong user.
      if (userId === getCurrentUserId()) {
        queryClient.setQueryData(journalQuery(entry.date).queryKey, stored);
      }
      return stored;
    },
    { refreshes: ['selfcare_journal_entries'] },
  );
