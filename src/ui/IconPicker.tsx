/*
 * Lets one icon be chosen from a grid of radio buttons. It holds no choice of its own: `value`
 * decides which radio is checked and a press only reports the icon through `onChange`, so the
 * parent must pass the new value back for the grid to change.
 */
import { type ReactNode, useId } from 'react';
import { Icon } from './Icon';

interface IconPickerProps {
  label: ReactNode;
  value: string;
  onChange: (icon: string) => void;
  icons: readonly { icon: string; label: string }[];
}

/** A grid of icons; the chosen one's name stands beside the label. */
export function IconPicker({ label, value, onChange, icons }: IconPickerProps) {
  // Radios with the same name form one group in the browser, so each picker on a page needs a name
  // of its own.
  const group = useId();
  // A value that is not among the icons leaves this undefined: no radio is checked, and the legend
  // shows the raw value.
  const chosen = icons.find(({ icon }) => icon === value);
  return (
    <fieldset className="min-w-0">
      <legend className="mb-1.5 flex w-full flex-wrap justify-between gap-x-3 text-sm font-medium text-on-surface-variant">
        {label}
        <span className="truncate text-primary">{chosen?.label ?? value}</span>
      </legend>
      <div className="grid max-h-64 grid-cols-5 gap-2 overflow-y-auto rounded-2xl border border-outline-variant/60 bg-surface-container-low p-2 md:max-h-70 md:grid-cols-6">
        {icons.map(({ icon, label: name }) => (
          <label
            key={icon}
            title={name}
            className="relative flex aspect-square min-h-[44px] cursor-pointer items-center justify-center rounded-xl text-on-surface-variant transition-colors hover:bg-surface-container-high has-checked:bg-primary has-checked:text-on-primary has-focus-visible:outline-2 has-focus-visible:outline-primary"
          >
            <input
              type="radio"
              name={group}
              checked={icon === value}
              onChange={() => onChange(icon)}
              aria-label={name}
              className="absolute inset-0 size-full cursor-pointer opacity-0"
            />
            <Icon name={icon} />
          </label>
        ))}
      </div>
    </fieldset>
  );
}
