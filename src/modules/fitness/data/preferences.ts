import { useEffect, useMemo } from 'react';
import { getCurrentUserId, SESSION_KEY } from '@/core/auth/session';
import { readLocal, readLocalJson, writeLocal } from '@/core/device/localValues';
import { savePreferences, usePreferencesStore } from '@/core/preferences';
import type { FitnessProfile } from '../rules/metrics';
import { FORMULAS, type Formula } from '../rules/oneRepMax';

declare module '@/core/preferences/document' {
  interface UserPreferences {
    fitness_profile?: FitnessProfile;
    /** In seconds. */
    fitness_rest_timer?: number;
    fitness_auto_timer?: boolean;
    fitness_metric_units?: boolean;
    /** A clock time, or `none`. */
    fitness_reminder_time?: string;
    fitness_1rm_formula?: Formula;
    /** 0 for no reminder. */
    weight_log_interval_days?: number;
    /** Of the last save or snooze, in milliseconds. */
    last_weight_log_timestamp?: number;
  }
}

export const DEFAULT_REMINDER_TIME = '08:00';
export const DEFAULT_WEIGHT_INTERVAL = 7;
export const WEIGHT_INTERVALS = [7, 14, 30, 0] as const;

const FORMULA_KEY = 'fitness_1rm_formula';
const profileKey = () => `fitness_profile_${getCurrentUserId()}`;

/** The preference, or the device's copy of it while the preferences haven't arrived. */
export function useFitnessProfile(): FitnessProfile {
  const stored = usePreferencesStore(({ preferences }) => preferences.fitness_profile);
  useEffect(() => {
    if (stored) writeLocal(profileKey(), JSON.stringify(stored));
  }, [stored]);
  return useMemo(
    () => stored ?? (readLocalJson(profileKey()) as FitnessProfile | undefined) ?? {},
    [stored],
  );
}

/** Until it is chosen in the settings, the answer given at sign-up, which the session on the device holds. */
export function genderOf({ gender }: FitnessProfile) {
  const session = readLocalJson(SESSION_KEY) as
    | { user?: { user_metadata?: { gender?: string } } }
    | undefined;
  const given = session?.user?.user_metadata?.gender === 'female' ? 'female' : 'male';
  return gender ?? given;
}

/** The estimates follow the device's choice. */
export function readFormula(): Formula {
  const name = readLocal(FORMULA_KEY)?.toLowerCase() ?? '';
  return Object.hasOwn(FORMULAS, name) ? (name as Formula) : 'epley';
}

export function saveFormula(formula: Formula) {
  writeLocal(FORMULA_KEY, formula);
  void savePreferences({ fitness_1rm_formula: formula });
}
