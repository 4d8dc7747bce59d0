/*
 * Counts the days of the fitness and self-care streaks in the device's local values, under keys of
 * the current user, and mirrors them in a zustand store. An increment writes the values first and
 * then reloads the store from them. After a change of user the store still shows the former one's
 * numbers until reload is called.
 */
import { create } from 'zustand';
import { getCurrentUserId, NOBODY } from '@/core/auth/session';
import { toDayKey } from '@/core/dates';
import { readLocal, removeLocal, writeLocal } from '@/core/device/localValues';
import { showToast } from '@/core/notices/toast';
import { storedLanguage } from '@/core/texts';

type Kind = 'fitness' | 'selfcare';

interface Streaks {
  fitnessStreak: number;
  /** Extended today. */
  fitnessActive: boolean;
  selfCareStreak: number;
  selfCareActive: boolean;
}

interface StreakStore extends Streaks {
  reload: () => void;
  incrementFitnessStreak: () => void;
  incrementSelfCareStreak: () => void;
}

const countKey = (kind: Kind) => `${kind}_streak`;
const dayKey = (kind: Kind) => `${kind}_streak_last`;
/**
 * Reads the user id at the time of the call, so the same key leads to another value once the user
 * changes.
 */
const ofUser = (key: string) => `${key}_${getCurrentUserId()}`;

const today = () => toDayKey(new Date());

/**
 * A missing or unreadable count parses to NaN, which becomes 0.
 */
const readCount = (kind: Kind) => Number.parseInt(readLocal(ofUser(countKey(kind))) ?? '', 10) || 0;
const wasExtendedToday = (kind: Kind) => readLocal(ofUser(dayKey(kind))) === today();

/** Older installations kept one streak for the whole device. */
function adoptDeviceStreaks() {
  // Otherwise the old streak would be moved to the key of nobody, and the user who signs in next
  // would not get it.
  if (getCurrentUserId() === NOBODY) return;
  for (const key of (['fitness', 'selfcare'] as const).flatMap((kind) => [
    countKey(kind),
    dayKey(kind),
  ])) {
    const value = readLocal(key);
    if (value === null) continue;
    // A value the user already has wins over the device's.
    if (readLocal(ofUser(key)) === null) writeLocal(ofUser(key), value);
    // Removed even if it wasn't copied, so the first user to sign in takes the streak and a second
    // one on this device doesn't inherit it.
    removeLocal(key);
  }
}

function readStreaks(): Streaks {
  // Has to come before the reads, or an adopted streak would show as 0 until the next reload.
  adoptDeviceStreaks();
  return {
    fitnessStreak: readCount('fitness'),
    fitnessActive: wasExtendedToday('fitness'),
    selfCareStreak: readCount('selfcare'),
    selfCareActive: wasExtendedToday('selfcare'),
  };
}

const messages = {
  fitness: {
    es: (days: number) => `¡Racha Fitness de ${days} días! 🔥`,
    en: (days: number) => `Fitness streak of ${days} days! 🔥`,
  },
  selfcare: {
    es: (days: number) => `¡Racha Bienestar de ${days} días! 🔥`,
    en: (days: number) => `Wellness streak of ${days} days! 🔥`,
  },
};

/** Once a day. Days without it don't start the count again. */
function extend(kind: Kind) {
  // A second call on the same day writes nothing and shows no message.
  if (wasExtendedToday(kind)) return;
  // With 4 stored and any earlier last day, this gives 5.
  const days = readCount(kind) + 1;
  writeLocal(ofUser(countKey(kind)), String(days));
  // From here on wasExtendedToday is true, which closes the day for this kind.
  writeLocal(ofUser(dayKey(kind)), today());
  showToast({
    message: messages[kind][storedLanguage()](days),
    icon: 'local_fire_department',
    colorClass: 'bg-[#FF9800] text-white',
  });
}

export const useStreakStore = create<StreakStore>()((set) => {
  const reload = () => set(readStreaks());
  return {
    ...readStreaks(),
    reload,
    incrementFitnessStreak: () => {
      extend('fitness');
      reload();
    },
    incrementSelfCareStreak: () => {
      extend('selfcare');
      reload();
    },
  };
});
