/*
 * Renders an editable list of weighted lines and supplies the blank and default lines to fill it
 * with. The list keeps no copy of its own: each edit, addition or removal hands a new array to
 * onChange, and the change appears once the parent passes that array back as lines. Values stay as
 * typed text here, with no checks or conversion.
 */
import { useRef } from 'react';
import { randomUuid } from '@/core/ids';
import { translate, useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { ignoreSecondPress } from '@/ui/ignoreSecondPress';
import { TextInput } from '@/ui/TextInput';
import { DEFAULT_CUT_NUMBERS, DEFAULT_CUT_WEIGHT, type GradeLine } from '../rules/grades';
import { DASHED_BUTTON } from '../shared/buttons';

/**
 * The id doubles as the React key, so an input keeps its focus while edits replace the line object
 * around it.
 */
export const emptyLine = (): GradeLine => ({ id: randomUuid(), title: '', weight: '', grade: '' });

/**
 * Uses translate rather than the hook because this runs outside rendering. The titles are
 * therefore plain text in the language of that moment, and the grades stay empty.
 */
export const defaultCuts = (): GradeLine[] =>
  DEFAULT_CUT_NUMBERS.map((n) => ({
    ...emptyLine(),
    title: translate('academic.gradeCut', { n }),
    weight: String(DEFAULT_CUT_WEIGHT),
  }));

interface GradeLinesProps {
  lines: GradeLine[];
  onChange: (lines: GradeLine[]) => void;
  namePlaceholder: string;
  addText: string;
  /**
   * Drops the grade field; the column templates below must then have one column less.
   */
  withoutGrade?: boolean;
}

/** Cuts or items, a line of fields each. */
export function GradeLines(props: GradeLinesProps) {
  const { lines, onChange, namePlaceholder, addText, withoutGrade } = props;
  const { t } = useTranslation();
  const addButton = useRef<HTMLButtonElement>(null);
  // Removing the line also removes the button that was pressed, so focus moves to the add button,
  // which is present even with no lines left.
  const remove = (line: GradeLine) => {
    onChange(lines.filter((one) => one !== line));
    addButton.current?.focus({ preventScroll: true });
  };
  // Lines are matched by object identity, so the line passed in must come from the current lines
  // array. Only the edited one is copied; the others keep their identity. The label counts from
  // one: the line at index 1 is announced with a 2.
  const bind = (line: GradeLine, field: 'title' | 'weight' | 'grade', name: string) => ({
    'aria-label': `${name} ${lines.indexOf(line) + 1}`,
    value: line[field],
    onChange: ({ target }: { target: { value: string } }) =>
      onChange(lines.map((one) => (one === line ? { ...one, [field]: target.value } : one))),
  });
  // In a narrow container the title spans a full row, so the first template counts only the fields
  // below it: weight, grade and button make three columns. From 17rem on, the title takes a column
  // too, making four.
  const columns = withoutGrade
    ? 'grid-cols-[1fr_auto] @[17rem]:grid-cols-[minmax(0,1fr)_4.75rem_auto]'
    : 'grid-cols-[4fr_3fr_auto] @[17rem]:grid-cols-[minmax(0,1fr)_4.5rem_3.25rem_auto]';

  return (
    <div className="@container flex flex-col gap-2">
      {lines.map((line) => (
        <div
          key={line.id}
          className={`-mr-2 grid items-center gap-1.5 @max-[17rem]:*:first:col-span-full ${columns}`}
        >
          <TextInput
            placeholder={namePlaceholder}
            className="px-3"
            {...bind(line, 'title', t('academic.gradeName'))}
          />
          <div className="relative">
            <TextInput
              inputMode="decimal"
              className="pr-[1.35em] pl-1 text-right tabular-nums"
              {...bind(line, 'weight', t('academic.itemWeight'))}
            />
            <span className="pointer-events-none absolute inset-y-0 right-1.5 flex items-center text-xs text-on-surface-variant">
              %
            </span>
          </div>
          {!withoutGrade && (
            <TextInput
              inputMode="decimal"
              placeholder={t('academic.itemGrade')}
              className="px-1 text-center tabular-nums"
              {...bind(line, 'grade', t('academic.itemGrade'))}
            />
          )}
          <IconButton
            icon="close"
            size={20}
            label={
              line.title
                ? t('academicPage.removeNamed', { name: line.title })
                : t('academic.removeItem')
            }
            onPress={() => remove(line)}
            onClickCapture={ignoreSecondPress}
          />
        </div>
      ))}
      <button
        ref={addButton}
        type="button"
        onClick={() => onChange([...lines, emptyLine()])}
        className={`${DASHED_BUTTON} min-h-11 text-sm`}
      >
        <Icon name="add" size={18} />
        {addText}
      </button>
    </div>
  );
}
