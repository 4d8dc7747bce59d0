import { type ChangeEvent, useCallback, useState } from 'react';

type FieldEvent = ChangeEvent<HTMLInputElement | HTMLTextAreaElement | HTMLSelectElement>;

/** A field of texts also takes the event of the control that holds it. */
type Change<Value> = (next: Value | (string extends Value ? FieldEvent : never)) => void;

interface SetDraft<Draft> {
  /** The `onChange` of the control for this field. */
  <Key extends keyof Draft>(field: Key): Change<Draft[Key]>;
  /** Changes several fields at once. */
  (changes: Partial<Draft>): void;
}

const isEvent = (value: unknown): value is FieldEvent =>
  typeof value === 'object' && value !== null && 'currentTarget' in value && 'target' in value;

/**
 * What is being typed in a form: `<TextInput value={draft.name} onChange={set('name')} />`. It starts from
 * `initial` once and lives as long as the form is drawn.
 */
export function useDraft<Draft extends object>(initial: Draft | (() => Draft)) {
  const [draft, setDraft] = useState(initial);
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
  return [draft, set] as const;
}
