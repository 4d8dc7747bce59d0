import { useEffect, useState } from 'react';
import { getCurrentUserId } from '@/core/auth/session';
import type { DayKey } from '@/core/dates';
import { readLocalJson, removeLocal, writeLocal } from '@/core/device/localValues';
import { toggled } from '@/core/lists';
import { useChecklistStatus } from '@/modules/fitness';

function readTicks(key: string): string[] {
  const stored = readLocalJson(key);
  return Array.isArray(stored) ? stored : [];
}

/**
 * The ticked items of a day, kept on this device; their share becomes the day's fitness status.
 * Ticks of items that are no longer listed are kept but don't count.
 */
export function useDayTicks(date: DayKey, itemIds: readonly string[]) {
  const ticksKey = `${getCurrentUserId()}_day_routine_completed_${date}`;
  const [ticks, setTicks] = useState(() => readTicks(ticksKey));
  const report = useChecklistStatus(date);

  // Otherwise the next tick here would undo those made in another tab.
  useEffect(() => {
    const follow = ({ key }: StorageEvent) => key === ticksKey && setTicks(readTicks(ticksKey));
    window.addEventListener('storage', follow);
    return () => window.removeEventListener('storage', follow);
  }, [ticksKey]);

  const store = (next: string[]) => {
    setTicks(next);
    writeLocal(ticksKey, JSON.stringify(next));
    const count = itemIds.filter((id) => next.includes(id)).length;
    const progress = Math.round((count / itemIds.length) * 100) / 100;
    report(count === itemIds.length ? 'done' : 'in_progress', progress);
  };

  return {
    completed: new Set(itemIds.filter((id) => ticks.includes(id))),
    toggle: (id: string) => store(toggled(ticks, id)),
    completeAll: () => store([...itemIds]),
    clearAll() {
      setTicks([]);
      removeLocal(ticksKey);
      report('pending', 0);
    },
  };
}
