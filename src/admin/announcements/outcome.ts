import { isMissingRow } from '@/core/data';
import { translate } from '@/core/texts';
import type { Shortfalls } from '../data/announcements';
import { showSuccess, showWarning } from '../shared/feedback';

/** Says what was done and, as a warning, what could not be. */
export function showOutcome(done: string, shortfalls: Shortfalls, icon?: string) {
  const warnings = (['untranslated', 'noPush'] as const)
    .filter((name) => shortfalls[name])
    .map((name) => translate(`adminPage.warnings.${name}`));
  if (warnings.length > 0) showWarning([done, ...warnings].join(' '));
  else showSuccess(done, icon);
}

/** Why a write has failed, if a colleague has deleted the announcement. */
export const goneOr = (failure: string) => (error: unknown) =>
  isMissingRow(error) ? translate('adminPage.announcements.gone') : failure;
