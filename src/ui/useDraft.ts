import { replaceEqualDeep } from '@tanstack/react-query';
import { type ChangeEvent, useCallback, useState } from 'react';

type FieldEvent = ChangeEvent<HTMLInputElement | HTMLTextAreaElement | HTMLSelectElement>;

/** A string field also accepts its input's change event. */
type Change<Value> = (next: Value | (string extends Value ? FieldEvent : never)) => void;

interface SetDraft<Draft> {
  /** The `onChange` of the control for this field. */
  <Key extends keyof Draft>(field: Key): Change<Draft[Key]>;
  /** Changes several fields at once. */
  (changes: Partial<Draft>): void;
}

const isEvent = (value: unknown): value is FieldEvent =>
  typeof value === 'object' && value !== null && 'currentTarget' in value && 'target' in value;

/** The values that differ from those before. */
export function changesSince<Values extends object>(before: Values, values: Values) {
  const changed = Object.entries(values).filter(([field, value]) => {
    const old = before[field as keyof Values];
    return !Object.is(replaceEqualDeep(old, value), old);
  });
  return Object.fromEntries(changed) as Partial<Values>;
}

/**
 * A form's state: `<TextInput value={draft.name} onChange={set('name')} />`. `initial` is read once, on
 * mount. An editor saves only `changes()`, so that it doesn't undo what another device has changed.
 */
export function useDraft<Draft extends object>(initial: Draft | (() => Draft)) {
  const [start] = useState(initial);
  const [draft, setDraft] = useState(start);
  const set = useCallback((fieldOrChanges: keyof Draft | Partial<Draft>) => {
    if (typeof fieldOrChanges === 'object') {
      setDraft((now) => ({ ...now, ...fieldOrChanges }));
      return;
    }
    return (next: unknown) => {
      const value = isEvent(next) ? next.target.value : next;
      setDraft((now) => ({ ...now, [fieldOrChanges]: value }));
    };
  }, []) as SetDraft<Draft>;

  /** The fields that differ from `initial`; with `toValues`, the mapped values that differ. */
  function changes<Values extends object = Draft>(toValues?: (draft: Draft) => Values) {
    const valuesOf = (form: Draft) => (toValues?.(form) ?? form) as Values;
    return changesSince(valuesOf(start), valuesOf(draft));
  }

  return [draft, set, changes] as const;
}
