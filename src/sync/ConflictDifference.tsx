import { useEffect, useState } from 'react';
import { must } from '@/core/data';
import { db } from '@/core/data/database';
import type { SyncConflict } from '@/core/offline';
import type { Row } from '@/core/offline/operation';
import { useTranslation } from '@/core/texts';
import { differences, type Lists } from './differences';

/** Shows what the user chooses between: the row's name, the server's values and the user's own. */
export default function ConflictDifference({ conflict }: { conflict: SyncConflict }) {
  const translation = useTranslation();
  const { t } = translation;
  const { serverRow } = conflict;
  const pairs = differences(conflict, useStoredLists(conflict), translation);
  const name = serverRow.title ?? serverRow.name;
  const textOf = (side: 0 | 1) => pairs.map((pair) => pair[side] || '–').join(' · ');
  return (
    <div className="mt-3 w-full text-left text-sm break-words">
      {typeof name === 'string' && <p className="font-semibold">{name}</p>}
      {pairs.length > 0 && (
        <>
          <p>{`${t('common.sync.onServer')}: ${textOf(0)}`}</p>
          <p>{`${t('common.sync.yourEdit')}: ${textOf(1)}`}</p>
        </>
      )}
    </div>
  );
}

/**
 * The server's versions of the lists that the user's edit replaces, if they have tables of their own, such as a
 * recipe's steps. Empty until they have been read.
 */
function useStoredLists({ localRow, serverRow }: SyncConflict): Lists {
  const [lists, setLists] = useState<Lists>({});
  const edited = (localRow as Row | undefined)?.new_lists as Lists | undefined;
  useEffect(() => {
    const tables = Object.keys(edited ?? {}).filter((name) => name !== 'before');
    const read = async (table: string) => {
      const rows: Row[] = await must(
        db
          .from(table as 'recipe_steps')
          .select()
          .eq('recipe_id', String(serverRow.id)),
      );
      return [table, rows.sort((one, other) => Number(one.position) - Number(other.position))];
    };
    Promise.all(tables.map(read)).then(
      (entries) => setLists(Object.fromEntries(entries)),
      (error) => console.warn('The lists on the server could not be read:', error),
    );
  }, [edited, serverRow.id]);
  return lists;
}
