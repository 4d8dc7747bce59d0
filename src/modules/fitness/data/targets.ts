/*
 * Lists, adds, edits, ticks off and replaces a user's fitness targets. The raw rows stay in the
 * cache, and `inOrder` shapes them only when a component reads them. Most changes name the list
 * query in `refreshes`; the toggle patches the cached rows instead.
 */
import { defineQuery, patchQuery, refresh, useUserMutation, useUserQuery } from '@/core/data';
import type { Row } from '@/core/data/database.types';
import { ownRows, type RowEdit } from '@/core/data/ownRows';

export type FitnessTarget = Row<'fitness_targets'> & { completed: boolean };

interface NewTarget {
  title: string;
  subtitle: string;
}

const targetRows = ownRows('fitness_targets');
const targetsQuery = defineQuery('fitness_targets', (userId) => targetRows.list(userId));
const refreshes = [targetsQuery];

/**
 * `map` makes a new array first, so the in-place `sort` leaves the cached rows in their order. A
 * null `completed` becomes false.
 */
const inOrder = (rows: Row<'fitness_targets'>[]): FitnessTarget[] =>
  rows
    .map((row) => ({ ...row, completed: Boolean(row.completed) }))
    .sort((a, b) => a.position - b.position);

export const useFitnessTargets = () => useUserQuery(targetsQuery(), { select: inOrder });

export const useAddFitnessTarget = () =>
  useUserMutation(
    (userId, { title, subtitle }: NewTarget) =>
      targetRows.insert(userId, { title, subtitle, position: Date.now() % 1000 }),
    { refreshes },
  );

export const useUpdateFitnessTarget = () => useUserMutation(targetRows.update, { refreshes });

export const useToggleFitnessTarget = () =>
  useUserMutation(
    (userId, edit: RowEdit<'fitness_targets'> & { completed: boolean }) =>
      targetRows.update(userId, edit),
    {
      // Works on the raw rows, before `inOrder`, and swaps in a new object only for the matching
      // id.
      optimistic: ({ id, completed }) => [
        patchQuery(targetsQuery, (rows) =>
          rows.map((row) => (row.id === id ? { ...row, completed } : row)),
        ),
      ],
    },
  );

export const useDeleteFitnessTarget = () => useUserMutation(targetRows.remove, { refreshes });

/** Adds before it removes, so that a failure never leaves the user with neither. */
export const useReplaceFitnessTargets = () =>
  useUserMutation(async (userId, { old, fresh }: { old: FitnessTarget[]; fresh: NewTarget[] }) => {
    // The inserts must finish before the first removal. If a removal fails, the loop stops, and
    // the old targets not yet removed stay beside the new ones.
    try {
      await targetRows.insertMany(
        userId,
        fresh.map((target, position) => ({ ...target, position })),
      );
      for (const { id } of old) await targetRows.remove(userId, id);
    } finally {
      // Also after a failure: a second attempt must know the rows that the first one added.
      refresh(refreshes);
    }
  });
