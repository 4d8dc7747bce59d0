import { db } from '../data/database';
import type { TableName } from '../data/request';
import { dropQueuedDeletion } from '../offline/dropQueuedDeletion';
import { isDuplicate } from '../offline/failures';
import { UNDO_MS } from '../offline/undoTime';
import { translate } from '../texts';
import { showToast } from './toast';

interface Undo {
  message: string;
  onUndo: () => void;
  undoLabel?: string;
  duration?: number;
}

export function showUndoToast({ message, onUndo, undoLabel, duration }: Undo) {
  showToast({
    message,
    icon: 'restore',
    action: { label: undoLabel || translate('common.undo'), onClick: onUndo },
    duration: duration || UNDO_MS,
  });
}

/** Puts a deleted row back as it was. Returns false when that failed, and the caller tells the user. */
export async function restoreDeletedRow(table: TableName, row: { id: string } | null | undefined) {
  if (!row) return false;
  if (await dropQueuedDeletion(table, row.id)) return true;
  // The row came from this very table.
  const answer = await db.from(table).insert(row as never);
  if (isDuplicate(answer)) return true;
  const { error } = answer;
  if (error) console.error('Undo: no se pudo restaurar la fila en', table, error);
  return !error;
}
