/*
 * Edits the ingredients and the steps of a recipe as lists of rows. Both lists share `useLines`,
 * which turns adding, changing and removing into a new array for `onChange`; the owner keeps the
 * lines, and the array it passed in is not modified. Rows are matched by id, while their position
 * only supplies the number that is shown or read out. The one state kept here is the id of the
 * line added last, which gives the new row the focus.
 */
import { useState } from 'react';
import { useTranslation } from '@/core/texts';
import { AddButton } from '@/ui/AddButton';
import { IconButton } from '@/ui/IconButton';
import { ignoreSecondPress } from '@/ui/ignoreSecondPress';
import { Select } from '@/ui/Select';
import { TextArea } from '@/ui/TextArea';
import { TextInput } from '@/ui/TextInput';
import { useFocusAfterRemoval } from '@/ui/useFocusAfterRemoval';
import {
  type IngredientLine,
  ingredientLine,
  type StepLine,
  stepLine,
  typedQuantity,
  withMeasure,
} from '../rules/draft';
import { UNITS } from '../rules/units';

interface LinesProps<Line> {
  lines: Line[];
  /**
   * Gets the whole new list, not just the line that changed.
   */
  onChange: (lines: Line[]) => void;
}

/**
 * Ids must be unique within a list: `change` and `remove` touch every line that has the given id,
 * and the rows use it as their React key.
 */
function useLines<Line extends { id: number }>({ lines, onChange }: LinesProps<Line>) {
  // Undefined until a line is added, so no row claims the focus when the list first appears.
  const [addedId, setAddedId] = useState<number>();
  // Goes on the wrapper of the add button, which stays when a row and its focused delete button
  // disappear. Its `tabIndex={-1}` lets code focus it without making it a stop for the Tab key.
  const end = useFocusAfterRemoval<HTMLDivElement>(lines.length);
  return {
    end,
    /** The line that takes the focus. */
    addedId,
    // Both updates belong to the same press and are rendered together. The new row therefore
    // mounts with `autoFocus` already true, which matters because React looks at `autoFocus` only
    // on mounting.
    add(line: Line) {
      setAddedId(line.id);
      onChange([...lines, line]);
    },
    change: (line: Line) => onChange(lines.map((one) => (one.id === line.id ? line : one))),
    remove: (line: Line) => onChange(lines.filter((one) => one.id !== line.id)),
  };
}

/**
 * Quantity and unit are both changed through `withMeasure`, so the draft rules see every edit of
 * the measure; the name is no part of it and is set directly.
 */
export function IngredientLines(props: LinesProps<IngredientLine>) {
  const { t } = useTranslation();
  const { lines } = props;
  const { end, addedId, add, change, remove } = useLines(props);
  // Widened to string because a line may hold a unit that UNITS lacks. Each name in UNITS needs a
  // text under `recipesPage.editor.units`.
  const units = UNITS.map(([value, name]) => ({
    value: value as string,
    label: t(`recipesPage.editor.units.${name}`),
  }));

  // The delete button is missing while only one line is left, so the list can't be emptied from
  // here. After a removal the next row moves up to where the pointer is, and `ignoreSecondPress`
  // runs in the capture phase, before the button's own handler.
  return (
    <>
      {lines.map((line, at) => (
        <div key={line.id} className="control-card flex flex-col gap-2 p-3">
          <div className="flex flex-wrap gap-2 *:min-w-0 *:flex-[2_4rem] *:last:flex-[3_6rem]">
            <TextInput
              autoFocus={line.id === addedId}
              aria-label={t('recipesPage.editor.quantity', { n: at + 1 })}
              placeholder={t('recipes.ingredientAmountPlaceholder')}
              inputMode="decimal"
              maxLength={20}
              value={line.quantity}
              onChange={({ target }) =>
                change(withMeasure(line, { quantity: typedQuantity(target.value) }))
              }
            />
            <Select
              ariaLabel={t('recipesPage.editor.unit', { n: at + 1 })}
              // A unit from a file or the community stays until another is chosen.
              placeholder={line.unit || '—'}
              options={units}
              value={line.unit}
              onChange={(unit) => change(withMeasure(line, { unit }))}
            />
          </div>
          <div className="flex items-center gap-1">
            <TextInput
              aria-label={t('recipesPage.editor.ingredient', { n: at + 1 })}
              placeholder={t('recipes.ingredientNamePlaceholder')}
              maxLength={200}
              value={line.name}
              onChange={({ target }) => change({ ...line, name: target.value })}
            />
            {lines.length > 1 && (
              <IconButton
                icon="delete"
                label={t('recipesPage.editor.removeIngredient', { n: at + 1 })}
                onPress={() => remove(line)}
                onClickCapture={ignoreSecondPress}
              />
            )}
          </div>
        </div>
      ))}
      <div ref={end} tabIndex={-1} className="self-start outline-none">
        <AddButton onPress={() => add(ingredientLine())}>{t('recipes.addIngredientBtn')}</AddButton>
      </div>
    </>
  );
}

/**
 * Works like IngredientLines with one text for each line. The visible number is hidden from screen
 * readers because the label of the text area already carries it. It comes from the position, so
 * removing step 2 of 3 turns the third step into step 2.
 */
export function StepLines(props: LinesProps<StepLine>) {
  const { t } = useTranslation();
  const { lines } = props;
  const { end, addedId, add, change, remove } = useLines(props);
  return (
    <>
      {lines.map((line, at) => (
        <div key={line.id} className="flex items-start gap-2">
          <span
            aria-hidden
            className="mt-2 flex size-7 shrink-0 items-center justify-center rounded-full bg-primary/10 text-sm font-bold text-primary"
          >
            {at + 1}
          </span>
          <TextArea
            autoFocus={line.id === addedId}
            rows={2}
            aria-label={t('recipesPage.editor.instruction', { n: at + 1 })}
            placeholder={t('recipes.prepStepPlaceholder')}
            maxLength={2000}
            value={line.instruction}
            onChange={({ target }) => change({ ...line, instruction: target.value })}
          />
          {lines.length > 1 && (
            <IconButton
              icon="delete"
              label={t('recipesPage.editor.removeInstruction', { n: at + 1 })}
              onPress={() => remove(line)}
              onClickCapture={ignoreSecondPress}
            />
          )}
        </div>
      ))}
      <div ref={end} tabIndex={-1} className="self-start outline-none">
        <AddButton onPress={() => add(stepLine())}>{t('recipes.addStepBtn')}</AddButton>
      </div>
    </>
  );
}
