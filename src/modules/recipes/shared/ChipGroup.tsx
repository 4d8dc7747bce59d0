/*
 * Renders a labelled set of filter chips from which several can be chosen, while the parent holds
 * the choice.
 */
import { toggled } from '@/core/lists';
import { FilterChip } from '@/ui/FilterChip';

/**
 * `onChange` receives the whole new selection, not the chip pressed, and the chips change only
 * once the parent passes it back as `chosen`. Each `value` must be unique, as it is the React key.
 */
interface ChipGroupProps<Value> {
  label: string;
  options: readonly { value: Value; label: string; icon?: string }[];
  chosen: readonly Value[];
  onChange: (chosen: Value[]) => void;
}

/** Any number of a few, all in sight. */
export function ChipGroup<Value extends string>({
  label,
  options,
  chosen,
  onChange,
}: ChipGroupProps<Value>) {
  return (
    <fieldset className="min-w-0">
      <legend className="mb-1.5 text-sm font-medium text-on-surface-variant">{label}</legend>
      <div className="flex flex-wrap gap-2">
        {options.map(({ value, ...chip }) => (
          <FilterChip
            key={value}
            {...chip}
            variant="primary"
            active={chosen.includes(value)}
            onPress={() => onChange(toggled(chosen, value))}
          />
        ))}
      </div>
    </fieldset>
  );
}
