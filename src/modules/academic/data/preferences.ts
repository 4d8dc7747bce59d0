import { useMemo, useState } from 'react';
import { usePreferencesStore } from '@/core/preferences';
import { readScale } from '../rules/grades';

declare module '@/core/preferences/document' {
  interface UserPreferences {
    academic_grading_scale?: string;
  }
}

export const DEFAULT_CAREER_CREDITS = 160;

export function useGradingScale() {
  const stored = usePreferencesStore(({ preferences }) => preferences.academic_grading_scale);
  return useMemo(() => readScale(stored), [stored]);
}

/**
 * The scale on which a form's grades are typed. It is sent with them as `entered_scale`: another tab or
 * device may convert the grades meanwhile, and the database then converts these, too.
 */
export function useTypedScale() {
  const present = useGradingScale();
  return useState(present)[0];
}

export function useCareerCredits() {
  const total = usePreferencesStore(({ preferences }) => preferences.academic_total_career_credits);
  const approved = usePreferencesStore(({ preferences }) => preferences.academic_approved_credits);
  return { total: total || DEFAULT_CAREER_CREDITS, approved: approved || 0 };
}
