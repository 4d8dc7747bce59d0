/*
 * Lets the user pick one of several choices, each a button with an icon and a label, in a grid
 * that adapts to its own width. It holds no selection: a press only reports the value through
 * onChoose, and the mark moves when the parent passes that value back.
 */
import { Icon } from '@/ui/Icon';
import type { Choice } from './options';

interface ChoiceGridProps<Value> {
  label: string;
  /**
   * Without it the label is still there for screen readers.
   */
  showsLabel?: boolean;
  choices: Choice<Value>[];
  value: Value;
  onChoose: (value: Value) => void;
}

/** Buttons rather than radios: on a card a choice is saved at once, which arrow keys must not do. */
export function ChoiceGrid<Value extends string>({
  label,
  showsLabel,
  choices,
  value,
  onChoose,
}: ChoiceGridProps<Value>) {
  // Four choices stay at two columns, as a third would leave one alone in the second row.
  return (
    <fieldset className="@container min-w-0 animate-fade-in">
      <legend
        className={showsLabel ? 'mb-1.5 text-sm font-medium text-on-surface-variant' : 'sr-only'}
      >
        {label}
      </legend>
      <div
        className={`grid gap-1.5 @[17rem]:grid-cols-2 ${choices.length === 4 ? '' : '@sm:grid-cols-3'}`}
      >
        {choices.map((choice) => (
          <button
            key={choice.value}
            type="button"
            aria-pressed={choice.value === value}
            onClick={() => onChoose(choice.value)}
            className={`flex min-h-11 items-center gap-1.5 rounded-xl border px-2.5 text-left text-sm font-medium transition-colors ${
              choice.value === value
                ? `border-current bg-current/8 ${choice.color}`
                : 'border-outline-variant text-on-surface-variant hover:bg-surface-container'
            }`}
          >
            <Icon name={choice.icon} size={18} />
            <span className="min-w-0">{choice.label}</span>
          </button>
        ))}
      </div>
    </fieldset>
  );
}
