import { db } from '../database';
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
    action: { label: undoLabel || 'Deshacer', onClick: onUndo },
    duration: duration || 7000,
  });
}

/** Puts a deleted row back as it was; false when that failed, which the caller then tells. */
export async function restoreDeletedRow(table: string, row: object | null | undefined) {
  if (!row) return false;
  // The row types can't follow a name that is only known at run time.
  const { error } = await db.from(table as never).insert(row as never);
  if (error) console.error('Undo: no se pudo restaurar la fila en', table, error);
  return !error;
}
