/*
 * Holds the two forms for a subject's cuts: one adds a single cut, the other edits, adds and
 * deletes several in one save. Both keep what is typed as text lines, check it on saving and turn
 * it into rows with `toCut`. They share the frame `CutForm`, which runs one save at a time,
 * reports failures and blocks saving above 100%. The edit form also tracks what has been stored
 * and what the user saw, so that it can resume after a failure and notice changes from other
 * devices.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { isMissingRow } from '@/core/data';
import { showError } from '@/core/notices/toast';
import { holdsAlready } from '@/core/offline/sameValues';
import { useTranslation } from '@/core/texts';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { TextInput } from '@/ui/TextInput';
import { useDraft } from '@/ui/useDraft';
import { useRunOnce } from '@/ui/useRunOnce';
import type { CloseSheet } from '@/ui/useSheet';
import { type Grade, useAddGrade, useDeleteGrade, useUpdateGrade } from '../data/grades';
import { showSaveFailure } from '../data/notices';
import { useGradingScale, useTypedScale } from '../data/preferences';
import type { Subject } from '../data/subjects';
import {
  faultOfCuts,
  type GradeLine,
  isBadWeight,
  isCut,
  isEmptyLine,
  isOnScale,
  totalWeight,
  typedWeight,
} from '../rules/grades';
import { percentage, readNumber } from '../rules/numbers';
import { emptyLine, GradeLines } from './GradeLines';

interface CutFormProps {
  subject: Subject;
  cuts: Grade[];
  onClose: CloseSheet;
}

/**
 * Blank text means that no value was given and is stored as null, which differs from a typed 0.
 */
const numberOrNull = (text: string) => (text.trim() ? readNumber(text) : null);

/**
 * Turns a typed line into the fields of a row. The line's id becomes the row's id, so it stays the
 * same when a save is repeated.
 */
export const toCut = (line: GradeLine, subject: Subject) => ({
  id: line.id,
  subject_id: subject.id,
  title: line.title,
  weight: numberOrNull(line.weight),
  average: numberOrNull(line.grade),
  color: subject.color || 'bg-primary',
});

export function AddCutForm({ subject, cuts, onClose }: CutFormProps) {
  const { t } = useTranslation();
  const scale = useTypedScale();
  const add = useAddGrade();
  const [line, set] = useDraft(emptyLine);
  // Once the cut is added it may show up in `cuts` while the form is still open. Without this
  // filter it would count twice: 80 stored and 20 typed would give 120 and a false warning.
  const others = totalWeight(cuts.filter(({ id }) => id !== line.id));

  const save = async () => {
    if (isBadWeight(line.weight)) return showError(t('academicPage.grades.badWeight'));
    // A grade may be left blank for a cut that hasn't been marked yet; only a typed one must lie
    // on the scale.
    if (line.grade.trim() && !isOnScale(readNumber(line.grade), scale.max)) {
      return showError(t('academic.gradeOutOfRange', { max: scale.max }));
    }
    // Goes with the grade so that the database knows on which scale it was typed.
    await add.mutateAsync({ ...toCut(line, subject), entered_scale: scale.name });
    onClose();
  };

  return (
    <CutForm
      isOverweight={percentage(others + typedWeight([line])) > 100}
      isIncomplete={!isCut(line)}
      onSave={save}
      onCancel={onClose}
    >
      <TextInput
        label={t('academic.gradeName')}
        placeholder={t('academic.gradeNameShortPlaceholder')}
        value={line.title}
        onChange={set('title')}
      />
      <div className="grid grid-pairs items-end gap-3">
        <TextInput
          inputMode="decimal"
          label={t('academic.gradeWeight')}
          value={line.weight}
          onChange={set('weight')}
        />
        <TextInput
          inputMode="decimal"
          label={t('academic.gradeValueLabel', { scale: scale.name })}
          value={line.grade}
          onChange={set('grade')}
        />
      </div>
    </CutForm>
  );
}

/**
 * The way back from `toCut`: null becomes blank text, while a 0 stays "0" because `??` replaces
 * only null and undefined.
 */
const toLine = ({ id, title, weight, average }: Grade): GradeLine => ({
  id,
  title,
  weight: String(weight ?? ''),
  grade: String(average ?? ''),
});

/**
 * Used as a ref, so React calls it when the notice appears, and with null when it goes. As it is
 * the same function on each render, it doesn't scroll again while the notice stands.
 */
const scrollTo = (notice: HTMLElement | null) => notice?.scrollIntoView({ block: 'nearest' });

/** Stands by the cut that it is about, which a toast would cover on a small screen. */
export const CutNotice = ({ children }: { children: string }) => (
  <p ref={scrollTo} role="alert" className="text-sm text-error">
    {children}
  </p>
);

/** Edits all cuts at once. Those that arrive from elsewhere meanwhile are left alone. */
export function EditCutsForm({ subject, cuts, onClose }: CutFormProps) {
  const { t } = useTranslation();
  const { max, name: entered_scale } = useTypedScale();
  const add = useAddGrade();
  const update = useUpdateGrade();
  const remove = useDeleteGrade();
  // Taken from `cuts` only once, when the form opens. Later changes to `cuts` don't overwrite what
  // is being typed.
  const [lines, setLines] = useState(() => cuts.map(toLine));
  // Follows every write, so that saving again after a failure does only what is left.
  const [stored] = useState(() => new Map(lines.map((line) => [line.id, line])));
  // The cuts as the user last saw them. An update sends its entry along, and `giveBack` renews it
  // when a changed cut is shown again.
  const [seen] = useState(() => new Map(cuts.map((cut) => [cut.id, cut])));
  // After a conversion all grades differ, and it isn't worth a question.
  const isConverted = useGradingScale().name !== entered_scale;
  const total = typedWeight(lines);
  const [notice, setNotice] = useState('');

  // Sends only the fields that differ from the stored line. If the weight goes from "30" to "40",
  // the update holds just the id, `seen` and the weight 40, so a title changed elsewhere isn't
  // overwritten. The scale goes along only with a changed grade. A line that isn't in `stored` is
  // added whole.
  const write = async (line: GradeLine) => {
    const before = stored.get(line.id);
    const cut = toCut(line, subject);
    if (before) {
      await update.mutateAsync({
        id: line.id,
        seen: isConverted ? undefined : seen.get(line.id),
        ...(line.title !== before.title && { title: cut.title }),
        ...(line.weight !== before.weight && { weight: cut.weight }),
        ...(line.grade !== before.grade && { average: cut.average, entered_scale }),
      });
    } else await add.mutateAsync({ ...cut, entered_scale });
    // Reached only when the write succeeded. If the third of five lines fails, the next save finds
    // nothing to change in the first two.
    stored.set(line.id, line);
  };

  // Compares the present cut with the line as it was last stored, not with what is typed now, so
  // the user's own edits don't count as changes from elsewhere.
  const isChangedElsewhere = (cut: Grade) => {
    const line = stored.get(cut.id);
    if (!line) return false;
    const { title, weight, average } = toCut(line, subject);
    return !holdsAlready({ ...cut }, { title, weight, average });
  };

  // Checks come first, then writes, then deletions. Each early return leaves the form open with
  // its lines, and an error that is thrown reaches the failure handler of `CutForm`.
  const save = async () => {
    // The callback tells new lines from stored ones, which `faultOfCuts` can't see from the lines
    // alone.
    const fault = faultOfCuts(lines, max, (line) => !stored.has(line.id));
    const messages = {
      weight: t('academicPage.grades.badWeight'),
      range: t('academic.gradesOutOfRange', { max }),
      incomplete: t('academicPage.grades.incomplete'),
    };
    setNotice('');
    if (fault) return showError(messages[fault]);

    const isListed = (id: string) => lines.some((line) => line.id === id);
    // A cut counts as removed only if this form knew it. One that arrived meanwhile is in `cuts`
    // but not in `stored`, and without that test it would be deleted for not being listed.
    const removed = cuts.filter(({ id }) => stored.has(id) && !isListed(id));
    // Puts a removed cut back into the list with its present values and explains why. `stored` and
    // `seen` take these values over, so removing it again and saving deletes it without a second
    // question, unless it has changed once more.
    const giveBack = (cut: Grade) => {
      const line = toLine(cut);
      stored.set(line.id, line);
      seen.set(line.id, cut);
      setLines([...lines, line]);
      setNotice(t('academicPage.grades.changed', { name: line.title }));
    };
    // Asked before anything is written, so the user decides with all edits still pending.
    const changed = removed.find(isChangedElsewhere);
    if (changed) return giveBack(changed);

    for (const line of lines) {
      // A new line that was left empty is skipped. A stored one that was emptied is not, as that
      // is an edit.
      if (!stored.has(line.id) && isEmptyLine(line)) continue;
      try {
        await write(line);
      } catch (error) {
        // The cut was deleted elsewhere while it was being edited. Its line is dropped and the
        // save stops to say so; the lines behind it are written by the next save.
        if (!isMissingRow(error)) throw error;
        stored.delete(line.id);
        setLines((now) => now.filter(({ id }) => id !== line.id));
        return setNotice(t('academicPage.grades.gone', { name: line.title }));
      }
    }
    for (const cut of removed) {
      // The deletion itself checks once more, which catches a change that hadn't reached `cuts`
      // yet. It then resolves with the present cut instead of deleting it.
      const unseen = await remove.mutateAsync(cut);
      if (unseen) return giveBack(unseen);
    }
    // Closes only after every write and deletion has gone through.
    onClose();
  };

  return (
    <CutForm isOverweight={total > 100} onSave={save} onCancel={onClose}>
      <p className="flex justify-between gap-3 text-sm font-semibold">
        {t('academic.editMode')}
        <span className={`tabular-nums ${total > 100 ? 'text-error' : ''}`}>
          {`${t('academic.total')}: ${total}%`}
        </span>
      </p>
      <GradeLines
        lines={lines}
        onChange={setLines}
        namePlaceholder={t('academic.nameLabel')}
        addText={t('academic.addGrade')}
      />
      {notice && <CutNotice>{notice}</CutNotice>}
    </CutForm>
  );
}

interface FrameProps {
  isOverweight: boolean;
  isIncomplete?: boolean;
  onSave: () => Promise<void>;
  onCancel: () => void;
  children: ReactNode;
}

function CutForm({ isOverweight, isIncomplete, onSave, onCancel, children }: FrameProps) {
  const { t } = useTranslation();
  // One runner serves the whole form, so its state also drives the loading sign of the save
  // button.
  const { run, isRunning } = useRunOnce(showSaveFailure);
  const form = useRef<HTMLFormElement>(null);
  // The button that opened it may be gone.
  useEffect(() => form.current?.querySelector('input')?.focus(), []);
  return (
    <form
      ref={form}
      noValidate
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and reload the page.
        event.preventDefault();
        void run(onSave);
      }}
      className={`flex animate-fade-in flex-col gap-3 rounded-2xl border p-3 ${isOverweight ? 'border-error' : 'border-primary/50'}`}
    >
      {children}
      {isOverweight && (
        <p role="alert" className="text-sm text-error">
          {t('academic.percentageExceedError')}
        </p>
      )}
      <div className="flex gap-3 *:px-3">
        <PrimaryButton variant="secondary" onClick={onCancel}>
          {t('common.cancel')}
        </PrimaryButton>
        <PrimaryButton type="submit" loading={isRunning} disabled={isOverweight || isIncomplete}>
          {t('common.save')}
        </PrimaryButton>
      </div>
    </form>
  );
}
