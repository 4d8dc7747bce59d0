/*
 * Lets the user choose a clock time with the browser's own time field or from a row of presets,
 * optionally with a choice for no time. It keeps no state: the field and the choices report
 * through `onChange`, and the texts, colours and pressed choice follow from `value`.
 */
import type { MouseEvent, ReactNode } from 'react';
import { useTranslation } from '@/core/texts';
import { clockText, hasNoTime } from './dates/clock';
import { Icon } from './Icon';

interface TimeInputProps {
  /** A clock time (`18:30`); `none`, the empty text and `null` mean no time. */
  value?: string | null;
  /** Receives a clock time, or `none`. */
  onChange: (time: string) => void;
  label?: ReactNode;
  /**
   * Only adds the choice. A `value` without a time is shown as such even when this is false.
   */
  allowNone?: boolean;
  /**
   * Compared with `value` as text, so a preset `7:00` wouldn't be marked for `07:00`.
   */
  presets?: readonly string[];
  className?: string;
}

const PRESETS = ['07:00', '12:00', '18:00', '20:00'] as const;

/**
 * The field sits in a label, so a press anywhere on that row arrives here as a click. `showPicker`
 * throws where the browser lacks or refuses it, and then the field just gets the focus.
 */
function openPicker(event: MouseEvent<HTMLInputElement>) {
  try {
    event.currentTarget.showPicker();
  } catch {
    event.currentTarget.focus();
  }
}

export function TimeInput({
  value = '08:00',
  onChange,
  label,
  allowNone = false,
  presets = PRESETS,
  className = '',
}: TimeInputProps) {
  const { t } = useTranslation();
  // The default of `value` replaces `undefined` only: leaving it out shows 08:00 as chosen,
  // whereas `null` gets here unchanged.
  const none = hasNoTime(value);
  return (
    <fieldset className={`min-w-0 ${className}`}>
      {label && (
        <legend className="mb-1.5 text-sm font-medium text-on-surface-variant">{label}</legend>
      )}
      <label
        className={`flex flex-wrap min-h-16 cursor-pointer items-center gap-3 rounded-2xl border px-4 py-2.5 transition-colors ${none ? 'border-outline-variant bg-surface-container-low' : 'border-primary/40 bg-primary/10'}`}
      >
        <Icon
          name={none ? 'notifications_off' : 'schedule'}
          className={none ? 'text-on-surface-variant' : 'text-primary'}
        />
        <span className="flex-1">
          <span className="block text-xs text-on-surface-variant">
            {t(none ? 'common.controls.reminderState' : 'common.controls.chosenTime')}
          </span>
          <span className="block font-semibold tabular-nums">
            {none ? t('common.controls.noReminder') : clockText(value ?? '')}
          </span>
        </span>
        <input
          type="time"
          value={none ? '08:00' : (value ?? '08:00')}
          onClick={openPicker}
          onChange={(event) => {
            // Clearing the field gives an empty text, which isn't passed on: only the choice below
            // reports `none`.
            if (event.target.value) onChange(event.target.value);
          }}
          className="min-h-11 cursor-pointer rounded-xl bg-transparent px-1 tabular-nums"
        />
      </label>
      <div className="mt-2 flex flex-wrap gap-2">
        {allowNone && (
          <Choice isOn={none} onPress={() => onChange('none')}>
            {t('common.controls.noReminder')}
          </Choice>
        )}
        {presets.map((preset) => (
          <Choice key={preset} isOn={!none && value === preset} onPress={() => onChange(preset)}>
            {clockText(preset)}
          </Choice>
        ))}
      </div>
    </fieldset>
  );
}

interface ChoiceProps {
  isOn: boolean;
  onPress: () => void;
  children: ReactNode;
}

function Choice({ isOn, onPress, children }: ChoiceProps) {
  return (
    <button
      type="button"
      aria-pressed={isOn}
      onClick={onPress}
      className={`min-h-11 rounded-full border px-4 text-sm font-medium tabular-nums transition-colors ${isOn ? 'border-primary bg-primary text-on-primary' : 'border-outline-variant hover:bg-surface-container'}`}
    >
      {children}
    </button>
  );
}
