/*
 * Edits the journal entry of one day in a sheet. What the user changes is kept apart from the
 * stored entry by `useEdits`, and a field shows the edit first, then the stored value, then a
 * default. Saving reads the entry again, asks through `ReplaceQuestion` when it would overwrite
 * something the user hasn't seen, and otherwise writes the columns.
 */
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
import { useEdits } from '@/ui/useEdits';
import { useSheet } from '@/ui/useSheet';
import { type JournalEntry, useJournalEntry, useSaveJournalEntry } from '../data/journal';
import { extendStreak } from '../feedback';
import { DEFAULT_ENERGY, DEFAULT_MOOD, dayFactors } from '../rules/journal';
import { dayInWords } from './dayInWords';
import { EditorFooter } from './EditorFooter';
import { MoodAndEnergy } from './MoodAndEnergy';
import { ReplaceQuestion } from './ReplaceQuestion';

interface JournalModalProps extends SheetProps {
  selectedDate: Date;
  /** For an entry that has no mood of its own. */
  initialMood: string | null | undefined;
}

/** Undefined leaves the stored text alone. */
const storedText = (typed: string | null | undefined) =>
  typed === undefined ? undefined : typed?.trim() || null;

export function JournalModal({ selectedDate, initialMood, onClose }: JournalModalProps) {
  const { t } = useTranslation();
  const date = toDayKey(selectedDate);
  // Another device may have written since the page read the entry.
  const stored = useJournalEntry(date, { staleTime: 0 });
  const saveEntry = useSaveJournalEntry();
  // While this is undefined the sheet shows the fallback and the save button is disabled, so
  // defaults are not offered as if they were the day's entry.
  const entry = stored.data;
  const { edits, edit, unseenIn } = useEdits<JournalEntry>(entry);
  const [unseen, ask, closeQuestion] = useSheet<Partial<JournalEntry>>();
  // `||` passes over an empty stored mood as well as a missing one: with no edit, a stored '' and
  // an `initialMood` of null, the result is `DEFAULT_MOOD`.
  const mood = edits.mood ?? (entry?.mood || initialMood || DEFAULT_MOOD);
  const energy = edits.energy_level ?? entry?.energy_level ?? DEFAULT_ENERGY;
  const tags = edits.tags ?? entry?.tags ?? [];
  // Starts from the tags on screen, stored ones included, because an edit replaces the whole list.
  const toggle = (tag: string) => edit({ tags: toggled(tags, tag) });

  // `shown` is undefined on the first attempt. When the user agrees to replace, it holds the
  // values the question listed, so `unseenIn` can tell them from a change that arrived later.
  const save = async (shown?: Partial<JournalEntry>) => {
    // Typed texts are trimmed: ' tea ' is stored as 'tea', and a field of blanks as null, which
    // clears it.
    const columns = {
      ...edits,
      gratitude_text: storedText(edits.gratitude_text),
      reflection_text: storedText(edits.reflection_text),
    };
    // The entry on screen may come from the device, and another one may have written since.
    const { data: latest } = await stored.refetch({ throwOnError: true });
    const replaced = unseenIn(latest, columns, shown);
    // Nothing is written on this path. The question's replace button calls `save` again with these
    // values.
    if (Object.keys(replaced).length > 0) return ask(replaced);
    // Mood and energy are filled in only where the latest entry has none. With a stored energy of
    // 2 and no edit, undefined is passed instead of the level on screen; with none stored, the
    // level on screen is written even if the user never touched it.
    await saveEntry.mutateAsync({
      ...columns,
      date,
      mood: latest?.mood ? edits.mood : mood,
      energy_level: latest?.energy_level ? edits.energy_level : energy,
    });
    // Must stay behind the awaited write: a rejection above skips the streak, the toast and the
    // closing, and the footer then shows the failure.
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
            value={edits.gratitude_text ?? entry?.gratitude_text ?? ''}
            onChange={({ target }) => edit({ gratitude_text: target.value })}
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
            value={edits.reflection_text ?? entry?.reflection_text ?? ''}
            onChange={({ target }) => edit({ reflection_text: target.value })}
          />
        </>
      )}
      <EditorFooter icon="check" disabled={entry === undefined} onSave={save} onCancel={onClose}>
        {t('selfcare.journalFinish')}
      </EditorFooter>
      {unseen && (
        <ReplaceQuestion unseen={unseen} onReplace={() => save(unseen)} onClose={closeQuestion} />
      )}
    </Sheet>
  );
}
