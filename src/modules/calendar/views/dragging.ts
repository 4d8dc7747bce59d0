import type { DragEvent } from 'react';
import type { CalendarEntry } from '../rules/entry';

/** A type of our own, so that text dragged in from elsewhere is never taken for an entry. */
const ENTRY_ID = 'eventid';

/** A series is moved in the editor, which asks whether one appointment is meant or all. */
export const dragSource = (entry: CalendarEntry) => ({
  draggable: !entry.is_recurring && !entry.isClass,
  onDragStart({ dataTransfer }: DragEvent) {
    dataTransfer.setData(ENTRY_ID, entry.id);
    dataTransfer.effectAllowed = 'move';
  },
});

/** The element has the attribute `data-drop` while an entry hovers over it. */
export const dropTarget = (onDrop: (entryId: string) => void) => ({
  onDragOver(event: DragEvent) {
    if (!event.dataTransfer.types.includes(ENTRY_ID)) return;
    event.preventDefault();
    event.dataTransfer.dropEffect = 'move';
    event.currentTarget.toggleAttribute('data-drop', true);
  },
  onDragLeave: (event: DragEvent) => event.currentTarget.removeAttribute('data-drop'),
  onDrop(event: DragEvent) {
    event.preventDefault();
    event.currentTarget.removeAttribute('data-drop');
    onDrop(event.dataTransfer.getData(ENTRY_ID));
  },
});
