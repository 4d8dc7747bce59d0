/*
 * Holds the shared state and the event handlers by which cards move around a board. Both ways of
 * moving, a drop and a picker choice, reduce the card to a target and end in the same move
 * function, which calls the caller's project or task function. The returned props are spread onto
 * cards, buttons and places.
 */
import { type DragEvent, useState, useSyncExternalStore } from 'react';
import { type BoardCard, type CardTarget, targetOf } from '../rules/boards';

/**
 * Equals Tailwind's default md breakpoint, so the script and the md: classes switch layout
 * together.
 */
const WIDE = '(width >= 48rem)';
const PAYLOAD = 'application/json';

/**
 * Stands outside the hook to keep one identity; a new function on each render would make React
 * subscribe again each time.
 */
function onWidthChange(notify: () => void) {
  const query = matchMedia(WIDE);
  query.addEventListener('change', notify);
  return () => query.removeEventListener('change', notify);
}

interface Moves<Place> {
  moveProject: (projectId: string, place: Place) => unknown;
  moveTask: (taskId: string, place: Place) => unknown;
  /** The name under which a drag carries the place that it started from. */
  sourceKey: string;
}

export type Board<Place> = ReturnType<typeof useBoard<Place>>;

/** Moves cards between the places of a board: by dragging on wide screens, and by one picker at a time. */
export function useBoard<Place>({ moveProject, moveTask, sourceKey }: Moves<Place>) {
  const isWide = useSyncExternalStore(onWidthChange, () => matchMedia(WIDE).matches);
  const [dropTarget, setDropTarget] = useState<Place>();
  const [pickerId, setPickerId] = useState<string>();

  function move({ type, projectId, taskId }: CardTarget, place: Place) {
    // A target with neither id moves nothing.
    if (type === 'project' && projectId) moveProject(projectId, place);
    else if (taskId) moveTask(taskId, place);
  }

  return {
    isWide,
    dropTarget,
    pickerId,
    pickerButton: ({ id }: BoardCard) => ({
      'aria-expanded': pickerId === id,
      onClick: () => setPickerId(pickerId === id ? undefined : id),
    }),
    choose(card: BoardCard, place: Place) {
      move(targetOf(card), place);
      setPickerId(undefined);
    },
    dragProps: (card: BoardCard, source: Place) => ({
      draggable: isWide,
      onDragStart({ dataTransfer }: DragEvent) {
        // The target's fields lie flat in the payload, so the drop can hand the parsed object
        // straight to move.
        dataTransfer.setData(PAYLOAD, JSON.stringify({ ...targetOf(card), [sourceKey]: source }));
        dataTransfer.effectAllowed = 'move';
      },
      // Also fires when a drag is cancelled or ends outside the board, where no drop clears the
      // highlight.
      onDragEnd: () => setDropTarget(undefined),
    }),
    dropProps: (place: Place) => ({
      onDragOver(event: DragEvent) {
        // Text dragged into a field of the board is left to the browser.
        if (!event.dataTransfer.types.includes(PAYLOAD)) return;
        // Browsers refuse a drop unless dragover is cancelled. Only the types can be checked at
        // this point, as the data itself stays unreadable until the drop.
        event.preventDefault();
        event.dataTransfer.dropEffect = 'move';
        setDropTarget(place);
      },
      onDragLeave({ currentTarget, relatedTarget }: DragEvent) {
        // Moving onto a child also fires dragleave, so the highlight goes only when the pointer
        // really leaves the place. Outside the window relatedTarget is null, which counts as
        // leaving.
        if (!currentTarget.contains(relatedTarget as Node | null)) setDropTarget(undefined);
      },
      onDrop(event: DragEvent) {
        setDropTarget(undefined);
        const payload = event.dataTransfer.getData(PAYLOAD);
        if (!payload) return;
        event.preventDefault();
        // Other drag sources can use the same type, so the text may not parse; the error is logged
        // and the card stays put.
        try {
          move(JSON.parse(payload), place);
        } catch (error) {
          console.error('Error on drop:', error);
        }
      },
    }),
  };
}
