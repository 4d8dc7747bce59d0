/*
 * Puts queued offline writes that need a decision before the user, one at a time. The offline
 * store decides what is shown: its first conflict, or, when there is none, the first stuck write
 * that isn't marked as kept. A choice goes back through `resolveConflict`, and the dialog changes
 * when the store's lists do. For a conflict, the differing values of the server's row and of the
 * local change are set side by side, without those that would mean little to a reader.
 */
import { useId } from 'react';
import { type ConflictChoice, type SyncConflict, useOfflineStore } from '@/core/offline';
import { nameOfTable } from '@/core/offline/names';
import { isSame } from '@/core/offline/sameValues';
import { useTranslation } from '@/core/texts';
import { DialogFrame } from '@/ui/dialog/DialogFrame';
import { Icon } from '@/ui/Icon';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { StuckWriteDialog } from './StuckWriteDialog';

/**
 * Endings of text keys: "Server" leads to `optionServer` and `optionServerDesc`. The store expects
 * the choices in lower case, so the buttons pass their own values.
 */
const CHOICES = ['Server', 'Merge'] as const;

/** Asks about queued writes that can't go on without the user, one after the other. */
export default function ConflictDialog() {
  const conflict = useOfflineStore((state) => state.conflicts[0]);
  const stuck = useOfflineStore((state) => state.stuck.find(({ isKept }) => !isKept));
  // The key makes the next conflict mount a new dialog instead of changing the text inside the
  // open one.
  if (conflict) return <Question key={conflict.id} conflict={conflict} />;
  return stuck ? <StuckWriteDialog key={stuck.op.id} op={stuck.op} /> : null;
}

/** Which version to keep; only a choice closes it. */
function Question({ conflict }: { conflict: SyncConflict }) {
  const { t } = useTranslation();
  const resolveConflict = useOfflineStore((state) => state.resolveConflict);
  const id = useId();
  // Calling `choose('merge')` while rendering only builds the click handler. The handler doesn't
  // close anything itself; the question goes when its conflict is no longer first in the store.
  const choose = (choice: ConflictChoice) => () => void resolveConflict(conflict.id, choice);

  return (
    <DialogFrame labelledBy={`${id}-title`} describedBy={`${id}-text`}>
      <div className="sync-conflict flex flex-col items-center px-6 pt-8 pb-4 text-center">
        <span className="mb-4 flex size-16 items-center justify-center rounded-full bg-warning/15 text-warning">
          <Icon name="sync_problem" size={32} />
        </span>
        <h2 id={`${id}-title`} className="text-xl font-bold">
          {t('common.sync.conflictTitle')}
        </h2>
        <p id={`${id}-text`} className="mt-2 text-on-surface-variant">
          {t('common.sync.conflictDesc', { table: nameOfTable(conflict.table, t) })}
        </p>
        <Difference conflict={conflict} />
        <dl className="mt-5 w-full rounded-2xl bg-surface-container p-4 text-left text-sm">
          {CHOICES.map((choice) => (
            <div key={choice} className="not-first:mt-3">
              <dt className="font-semibold">{t(`common.sync.option${choice}`)}</dt>
              <dd className="mt-0.5 text-on-surface-variant">
                {t(`common.sync.option${choice}Desc`)}
              </dd>
            </div>
          ))}
        </dl>
        <div className="mt-6 flex w-full flex-wrap gap-3 *:flex-1 *:px-3! *:whitespace-nowrap">
          <PrimaryButton variant="secondary" onClick={choose('server')}>
            {t('common.sync.useServer')}
          </PrimaryButton>
          <PrimaryButton onClick={choose('merge')}>{t('common.sync.useMerge')}</PrimaryButton>
        </div>
      </div>
    </DialogFrame>
  );
}

/** What the choice is about: the record, and the values of the server beside those of the user. */
function Difference({ conflict: { localRow, serverRow } }: { conflict: SyncConflict }) {
  const { t, language } = useTranslation();
  // A missing row or a list of rows counts as no change. Then no column is compared, and at most
  // the name of the record is shown.
  const change = localRow && !Array.isArray(localRow) ? localRow : {};
  // Goes through the columns of the user's change, so a column that only the server's row has
  // isn't listed. A column also needs readable text on at least one side: two different ids both
  // become '' and are left out.
  const differing = Object.keys(change).filter(
    (column) =>
      !isSame(serverRow[column], change[column]) &&
      [serverRow, change].some((row) => toText(row[column], language)),
  );
  // If `title` and `status` differ, only `title` is shown. If `status` and `color` differ, no
  // plain column is left, and `status` is shown because it matches `TELLING`. If only `color`
  // differs, no values appear.
  const words = differing.filter((column) => !CODES.test(column));
  const columns = words.length > 0 ? words : differing.filter((column) => TELLING.test(column));
  // The dash holds the place of an empty value, so that both lines list the same columns in the
  // same order, as in "Rent · –".
  const textOf = (row: SyncConflict['serverRow']) =>
    columns.map((column) => toText(row[column], language) || '–').join(' · ');
  const name = serverRow.title ?? serverRow.name;
  return (
    <div className="mt-3 w-full text-left text-sm break-words">
      {typeof name === 'string' && <p className="font-semibold">{name}</p>}
      {columns.length > 0 && (
        <>
          <p>{`${t('common.sync.onServer')}: ${textOf(serverRow)}`}</p>
          <p>{`${t('common.sync.yourEdit')}: ${textOf(change)}`}</p>
        </>
      )}
    </div>
  );
}

/** Columns with values that no screen shows as they are. */
const CODES = /color|icon|status|priority|type|category|entered/;
/** Those that still say more than nothing. */
const TELLING = /status|priority|category/;

const LONGEST_TEXT = 80;

/** Nothing for ids, lists and the like, which tell a person nothing. */
function toText(value: unknown, language: string): string {
  if (typeof value === 'number') return String(value);
  // Null, booleans, lists, objects and lower-case UUIDs all end here.
  if (typeof value !== 'string' || /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/.test(value))
    return '';
  // A day without a time has no `T` and stays as it is. Through `Date` it would be read as
  // midnight UTC, which is still the day before in time zones west of it.
  if (!/^\d{4}-\d\d-\d\dT/.test(value)) return value.slice(0, LONGEST_TEXT);
  return new Date(value).toLocaleString(language, { dateStyle: 'medium', timeStyle: 'short' });
}
