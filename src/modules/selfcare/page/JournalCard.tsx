/*
 * Sums up the day's journal entry: its mood in the subtitle and the beginning of its texts below.
 * Both the button and the preview call `onOpen`; nothing is edited here. Mood and texts are judged
 * separately, so an entry without a mood still shows its texts, though the button then offers to
 * log and not to edit.
 */
import { useTranslation } from '@/core/texts';
import { PillButton } from '@/ui/PillButton';
import type { JournalEntry } from '../data/journal';
import { journalMoods } from '../rules/journal';
import { ACCENTS, Card } from './Card';

interface JournalCardProps {
  /**
   * Null and undefined look the same here: the general description and no preview.
   */
  entry: JournalEntry | null | undefined;
  onOpen: () => void;
}

export function JournalCard({ entry, onOpen }: JournalCardProps) {
  const { t } = useTranslation();
  // Older entries may hold a mood that is no longer offered.
  const mood = journalMoods.find(({ id }) => id === entry?.mood);
  // Empty texts drop out together with their labels. With a note but no gratitude text one line
  // remains; with neither, the preview button isn't drawn.
  const previews = [
    { label: t('selfcarePage.journal.gratitudePreview'), text: entry?.gratitude_text },
    { label: t('selfcarePage.journal.notePreview'), text: entry?.reflection_text },
  ].filter(({ text }) => text);

  return (
    <Card
      icon="auto_stories"
      accent={ACCENTS.journal}
      title={t('selfcarePage.journal.title')}
      subtitle={
        entry?.mood
          ? t('selfcarePage.journal.recorded', {
              mood: t(mood ? `selfcarePage.moods.${mood.id}` : 'selfcarePage.journal.someMood'),
            })
          : t('selfcare.journalDesc')
      }
      className="justify-center"
      aside={
        <PillButton icon="edit_note" color={ACCENTS.journal} onClick={onOpen}>
          {t(entry?.mood ? 'common.edit' : 'selfcarePage.journal.log')}
        </PillButton>
      }
    >
      {previews.length > 0 && (
        <button
          type="button"
          onClick={onOpen}
          className="min-h-11 rounded-xl bg-surface-container px-3 py-2 text-left text-sm transition-colors hover:bg-surface-container-high"
        >
          {previews.map(({ label, text }) => (
            <span key={label} className="block truncate">
              <span className="font-semibold">{label}</span> {text}
            </span>
          ))}
        </button>
      )}
    </Card>
  );
}
