import { useState } from 'react';
import { toDayKey } from '@/core/dates';
import { toggled } from '@/core/lists';
import { showToast } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { FilterChip } from '@/ui/FilterChip';
import { Icon } from '@/ui/Icon';
import { QueryFallback } from '@/ui/ListState';
import { Sheet, type SheetProps } from '@/ui/Sheet';
import { SheetTitle } from '@/ui/SheetTitle';
import { TextArea } from '@/ui/TextArea';
import { TextInput } from '@/ui/TextInput';
import { useJournalEntry, useSaveJournalEntry } from '../data/journal';
import { extendStreak } from '../feedback';
import { DEFAULT_ENERGY, DEFAULT_MOOD, dayFactors } from '../rules/journal';
import { dayInWords } from './dayInWords';
import { EditorFooter } from './EditorFooter';
import { MoodAndEnergy } from './MoodAndEnergy';

interface JournalModalProps extends SheetProps {
  selectedDate: Date;
  /** For an entry that has no mood of its own. */
  initialMood: string | null | undefined;
}

interface Edits {
  mood?: string;
  energy?: number;
  gratitude?: string;
  reflection?: string;
  tags?: string[];
}

/** Undefined leaves the stored text alone. */
const storedText = (typed: string | undefined) =>
  typed === undefined ? undefined : typed.trim() || null;

export function JournalModal({ selectedDate, initialMood, onClose }: JournalModalProps) {
  const { t } = useTranslation();
  const date = toDayKey(selectedDate);
  // Another device may have written since the page read the entry.
  const stored = useJournalEntry(date, { staleTime: 0 });
  const saveEntry = useSaveJournalEntry();
  // Fields that the user hasn't touched follow the stored entry, and aren't sent back.
  const [edits, setEdits] = useState<Edits>({});
  const edit = (changes: Edits) => setEdits({ ...edits, ...changes });

  const entry = stored.data;
  const mood = edits.mood ?? (entry?.mood || initialMood || DEFAULT_MOOD);
  const energy = edits.energy ?? entry?.energy_level ?? DEFAULT_ENERGY;
  const tags = edits.tags ?? entry?.tags ?? [];
  const toggle = (tag: string) => edit({ tags: toggled(tags, tag) });

  const save = async () => {
    await saveEntry.mutateAsync({
      date,
      mood: entry?.mood ? edits.mood : mood,
      energy_level: entry?.energy_level ? edits.energy : energy,
      gratitude_text: storedText(edits.gratitude),
      reflection_text: storedText(edits.reflection),
      tags: edits.tags,
    });
    extendStreak(date);
    showToast({ message: t('selfcarePage.journal.saved'), icon: 'auto_stories' });
    onClose();
  };
  const optional = <span className="text-xs font-normal">{t('selfcarePage.optional')}</span>;

  return (
    <Sheet
      title={<SheetTitle icon="auto_stories">{t('selfcare.journalTitle')}</SheetTitle>}
      subtitle={dayInWords(selectedDate, 'long', t)}
      onClose={onClose}
    >
      {entry === undefined ? (
        <QueryFallback query={stored} />
      ) : (
        <>
          <MoodAndEnergy mood={mood} energy={energy} onChange={edit} />
          <TextInput
            label={
              <>
                {t('selfcarePage.journal.gratitude')}{' '}
                <Icon name="favorite" size={14} filled className="text-rose-500" /> {optional}
              </>
            }
            placeholder={t('selfcarePage.journal.gratitudePlaceholder')}
            autoComplete="off"
            value={edits.gratitude ?? entry?.gratitude_text ?? ''}
            onChange={({ target }) => edit({ gratitude: target.value })}
          />
          <fieldset>
            <legend className="mb-1.5 text-sm font-medium text-on-surface-variant">
              {t('selfcarePage.journal.factors')} {optional}
            </legend>
            <div className="flex flex-wrap gap-2">
              {dayFactors.map((factor) => (
                <FilterChip
                  key={factor}
                  variant="primary"
                  label={t(`selfcarePage.factors.${factor}`)}
                  active={tags.includes(factor)}
                  onPress={() => toggle(factor)}
                />
              ))}
            </div>
          </fieldset>
          <TextArea
            label={
              <>
                {t('selfcarePage.journal.reflection')} {optional}
              </>
            }
            placeholder={t('selfcare.journalPlaceholder')}
            value={edits.reflection ?? entry?.reflection_text ?? ''}
            onChange={({ target }) => edit({ reflection: target.value })}
          />
        </>
      )}
      <EditorFooter icon="check" disabled={entry === undefined} onSave={save} onCancel={onClose}>
        {t('selfcare.journalFinish')}
      </EditorFooter>
    </Sheet>
  );
}
