import { create } from 'zustand';
import { getCurrentUserId, NOBODY } from '@/core/auth/session';
import { addDays, type DayKey, toDayKey } from '@/core/dates';
import { readLocal, removeLocal, writeLocal } from '@/core/device/localValues';
import { showToast } from '@/core/notices/toast';
import { storedLanguage } from '@/core/texts';

type Kind = 'fitness' | 'selfcare';

interface Streaks {
  fitnessStreak: number;
  /** Extended today, or kept by a day without training. */
  fitnessActive: boolean;
  selfCareStreak: number;
  selfCareActive: boolean;
}

interface StreakStore extends Streaks {
  reload: () => void;
  /** `keptUntil` is the last of the days without training that follow today, if any do. They don't break it. */
  incrementFitnessStreak: (keptUntil?: DayKey) => void;
  incrementSelfCareStreak: () => void;
}

const countKey = (kind: Kind) => `${kind}_streak`;
/** Under it stands the last day on which the streak counts as extended, which may be a day to come. */
const dayKey = (kind: Kind) => `${kind}_streak_last`;
const grownKey = (kind: Kind) => `${kind}_streak_grown`;
const ofUser = (key: string) => `${key}_${getCurrentUserId()}`;

const today = () => toDayKey(new Date());

const lastDay = (kind: Kind) => readLocal(ofUser(dayKey(kind))) ?? '';
const wasExtendedToday = (kind: Kind) => lastDay(kind) >= today();

/** 0 once a day has passed without it. */
const readCount = (kind: Kind) =>
  lastDay(kind) >= toDayKey(addDays(new Date(), -1))
    ? Number.parseInt(readLocal(ofUser(countKey(kind))) ?? '', 10) || 0
    : 0;

/** Older installations kept one streak for the whole device. */
function adoptDeviceStreaks() {
  if (getCurrentUserId() === NOBODY) return;
  for (const key of (['fitness', 'selfcare'] as const).flatMap((kind) => [
    countKey(kind),
    dayKey(kind),
  ])) {
    const value = readLocal(key);
    if (value === null) continue;
    if (readLocal(ofUser(key)) === null) writeLocal(ofUser(key), value);
    removeLocal(key);
  }
}

function readStreaks(): Streaks {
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

/** Once a day, also on one that was kept without it. */
function extend(kind: Kind, keptUntil = today()) {
  const grownOn = readLocal(ofUser(grownKey(kind))) ?? lastDay(kind);
  if (grownOn >= today()) return;
  const days = readCount(kind) + 1;
  writeLocal(ofUser(countKey(kind)), String(days));
  writeLocal(ofUser(dayKey(kind)), keptUntil);
  writeLocal(ofUser(grownKey(kind)), today());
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
    incrementFitnessStreak: (keptUntil) => {
      extend('fitness', keptUntil);
      reload();
    },
    incrementSelfCareStreak: () => {
      extend('selfcare');
      reload();
    },
  };
});
