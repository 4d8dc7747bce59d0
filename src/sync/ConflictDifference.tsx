/*
 * Lists the fields in which the two versions of a conflict differ, server on the left and user on
 * the right. What the row has in other tables is read first, and until then only the row's name is
 * shown. `differences` then turns both versions into texts. A failed read does not hold the table
 * back, it only leaves those extra values out.
 */
import { useEffect, useState } from 'react';
import { must } from '@/core/data';
import { db } from '@/core/data/database';
import type { SyncConflict } from '@/core/offline';
import type { Row } from '@/core/offline/operation';
import { useTranslation } from '@/core/texts';
import { differences } from './differences';

/** Shows what the user chooses between: the row's name, the server's values and the user's own. */
export default function ConflictDifference({ conflict }: { conflict: SyncConflict }) {
  const translation = useTranslation();
  const { t } = translation;
  const related = useRelated(conflict);
  // Waits for `related`, because `differences` skips a changed list whose stored version it does
  // not get.
  const fields = related ? differences(conflict, related, translation) : [];
  const name = conflict.serverRow.title ?? conflict.serverRow.name;
  return (
    <div className="mt-3 w-full text-left text-sm wrap-anywhere">
      {typeof name === 'string' && <p className="font-semibold">{name}</p>}
      {fields.length > 0 && (
        <table className="mt-2 w-full table-fixed align-top">
          <thead className="text-left text-on-surface-variant">
            <tr>
              <th className="pr-3 font-medium">{t('common.sync.onServer')}</th>
              <th className="font-medium">{t('common.sync.yourEdit')}</th>
            </tr>
          </thead>
          {fields.map(({ field, texts }) => (
            <tbody key={field}>
              <tr>
                <th colSpan={2} scope="rowgroup" className="pt-2 text-left font-semibold">
                  {field}
                </th>
              </tr>
              <tr>
                {texts.map((text, side) => (
                  // biome-ignore lint/suspicious/noArrayIndexKey: always the same two sides
                  <td key={side} className="pr-3 align-top last:pr-0">
                    <span className="line-clamp-6">{text || '–'}</span>
                  </td>
                ))}
              </tr>
            </tbody>
          ))}
        </table>
      )}
    </div>
  );
}

/** What `differences` needs from other tables of the server; undefined until that has been read. */
function useRelated(conflict: SyncConflict) {
  const [related, setRelated] = useState<Row>();
  useEffect(() => {
    readRelated(conflict).then(setRelated, (error) => {
      console.warn('What belongs to the row on the server could not be read:', error);
      // An empty object rather than undefined: it ends the waiting, and the columns of the
      // conflict itself can be compared.
      setRelated({});
    });
  }, [conflict]);
  return related;
}

async function readRelated({ localRow, serverRow }: SyncConflict): Promise<Row> {
  const { new_lists, entered_scale } = localRow as Row;
  // `before` stands among the lists but names no table to read. `{ recipe_steps: […], before: … }`
  // leads to one query, for `recipe_steps`.
  const tables = Object.keys(new_lists ?? {}).filter((name) => name !== 'before');
  const lists = tables.map(async (table) => {
    // The cast only satisfies the typed client; the table queried is the one in `table`. Each of
    // them needs the columns `recipe_id` and `position`.
    const query = db.from(table as 'recipe_steps').select();
    const rows: Row[] = await must(query.eq('recipe_id', String(serverRow.id)));
    // The query asks for no order, and `differences` reports lists that differ only in theirs.
    return [table, rows.sort((one, other) => Number(one.position) - Number(other.position))];
  });
  // The account may have been converted since this device read it.
  const account =
    typeof serverRow.account_id === 'string' &&
    (await must(
      db.from('finance_accounts').select('currency').eq('id', serverRow.account_id).maybeSingle(),
    ));
  // `account` is false without an account and may be null when none is found; spreading either
  // adds nothing. The result may look like `{ currency: 'COP' }`, or be empty.
  return {
    ...Object.fromEntries(await Promise.all(lists)),
    ...account,
    ...(entered_scale ? { scale: await readScale(String(serverRow.user_id)) } : {}),
  };
}

/** The grades may have been converted, too. */
async function readScale(userId: string) {
  const query = db.from('app_user_preferences').select('preferences').eq('user_id', userId);
  // A user without stored preferences yields null, which could not be destructured without the
  // fallback.
  const { preferences } = (await must(query.maybeSingle())) ?? {};
  return (preferences as Row | undefined)?.academic_grading_scale ?? '';
}
