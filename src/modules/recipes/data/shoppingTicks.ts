import { useState } from 'react';
import { getCurrentUserId } from '@/core/auth/session';
import type { DayKey } from '@/core/dates';
import { readLocalJson, writeLocalList } from '@/core/device/localValues';

/** The ticked items of one week's shopping list, by their keys. They are kept on the device. */
export function useShoppingTicks(week: DayKey) {
  const place = `shopping_ticks_${getCurrentUserId()}_${week}`;
  const [changed, setChanged] = useState<Record<string, string[]>>({});
  const stored = changed[place] ?? readLocalJson(place);
  const ticked: string[] = Array.isArray(stored) ? stored : [];
  const tick = (keys: string[]) => {
    writeLocalList(place, keys);
    setChanged({ ...changed, [place]: keys });
  };
  return [ticked, tick] as const;
}
