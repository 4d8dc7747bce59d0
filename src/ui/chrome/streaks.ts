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

interface Extension {
  /** The last of the days without training that follow today, if any do. They don't break the streak. */
  keptUntil?: DayKey;
  /** Today was such a day, and was completed all the same. */
  isExtra?: boolean;
}

interface StreakStore extends Streaks {
  reload: () => void;
  incrementFitnessStreak: (extension?: Extension) => void;
  incrementSelfCareStreak: () => void;
}

const countKey = (kind: Kind) => `${kind}_streak`;
const dayKey = (kind: Kind) => `${kind}_streak_last`;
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

/** Once a day. */
function extend(kind: Kind, { keptUntil = today(), isExtra }: Extension = {}) {
  if (wasExtendedToday(kind) && !isExtra) return;
  const days = readCount(kind) + 1;
  writeLocal(ofUser(countKey(kind)), String(days));
  writeLocal(ofUser(dayKey(kind)), keptUntil);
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
    incrementFitnessStreak: (extension) => {
      extend('fitness', extension);
      reload();
    },
    incrementSelfCareStreak: () => {
      extend('selfcare');
      reload();
    },
  };
});
