/*
 * Puts the journal values that a save would overwrite into words and asks whether to replace them.
 * The remaining props go to `ReplaceDialog` as they are, so the caller decides what replacing and
 * closing do.
 */
import { useTranslation } from '@/core/texts';
import { ReplaceDialog } from '@/ui/ReplaceDialog';
import type { CloseSheet } from '@/ui/useSheet';
import type { JournalEntry } from '../data/journal';
import { dayFactors, shownMood } from '../rules/journal';
import { percentOf } from './MoodAndEnergy';

interface ReplaceQuestionProps {
  /** What another device has written and the user hasn't seen. */
  unseen: Partial<JournalEntry>;
  onReplace: () => Promise<unknown>;
  onClose: CloseSheet;
}

export function ReplaceQuestion({ unseen, ...dialog }: ReplaceQuestionProps) {
  const { t } = useTranslation();
  const { mood, energy_level, gratitude_text, reflection_text, tags } = unseen;
  // A column that isn't in `unseen`, or is empty, gives a falsy entry that is filtered out below.
  // With only an energy level of 3, one line remains, ending in '60%'. Tags are joined in the
  // order of `dayFactors`, not in the stored order.
  const lines = [
    mood && t(`selfcarePage.moods.${shownMood(mood).id}`),
    energy_level && `${t('selfcarePage.journal.energy')} ${percentOf(energy_level)}`,
    gratitude_text,
    dayFactors
      .filter((factor) => tags?.includes(factor))
      .map((factor) => t(`selfcarePage.factors.${factor}`))
      .join(', '),
    reflection_text,
  ];
  return (
    <ReplaceDialog {...dialog} title={t('selfcarePage.journal.changedElsewhere')}>
      <p>{t('selfcarePage.journal.wouldReplace')}</p>
      {lines.filter(Boolean).map((line) => (
        <p key={line} className="font-medium">
          {line}
        </p>
      ))}
    </ReplaceDialog>
  );
}
