import { useTranslation } from '@/core/texts';
import { ConfirmationModal } from '@/ui/ConfirmationModal';
import { useRunOnce } from '@/ui/useRunOnce';
import type { CloseSheet } from '@/ui/useSheet';
import type { JournalEntry } from '../data/journal';
import { reportFailure } from '../feedback';
import { dayFactors, shownMood } from '../rules/journal';
import { percentOf } from './MoodAndEnergy';

interface ReplaceQuestionProps {
  /** What another device has written and the user hasn't seen. */
  unseen: Partial<JournalEntry>;
  onReplace: () => Promise<unknown>;
  onClose: CloseSheet;
}

/** Shows what a save of the journal would replace, and asks. */
export function ReplaceQuestion({ unseen, onReplace, onClose }: ReplaceQuestionProps) {
  const { t } = useTranslation();
  const { run, isRunning } = useRunOnce(reportFailure);
  const { mood, energy_level, gratitude_text, reflection_text, tags } = unseen;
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
    <ConfirmationModal
      isOpen
      isBusy={isRunning}
      icon="sync_problem"
      title={t('selfcarePage.journal.changedElsewhere')}
      message={
        <>
          <p>{t('selfcarePage.journal.wouldReplace')}</p>
          {lines.filter(Boolean).map((line) => (
            <p key={line} className="mt-2 font-medium break-words whitespace-pre-line">
              {line}
            </p>
          ))}
        </>
      }
      confirmText={t('selfcarePage.journal.replace')}
      onConfirm={() => void run(() => onReplace().finally(onClose))}
      onClose={onClose}
    />
  );
}
