/*
 * Offers a set of colours as round swatches, of which one can be chosen. Each swatch is a label
 * around an invisible radio button that fills it, so the browser supplies the keyboard handling
 * and the one-of-many behaviour, while the chosen value stays with the caller. A choice travels
 * out through `onChange` and shows only once it comes back as `value`.
 */
import { type ReactNode, useId } from 'react';
import { useTranslation } from '@/core/texts';
import { COLOR_NAMES, type ColorName, type ColorValue, resolveColorBackground } from './colors';
import { Icon } from './Icon';

interface ColorPickerProps {
  label?: ReactNode;
  value: ColorValue | null | undefined;
  onChange: (color: ColorValue) => void;
  /** Bare names or stored class texts; all 17 names unless given. */
  colors?: readonly ColorValue[];
  /** Stands before the swatches, such as a button for no colour. */
  children?: ReactNode;
}

/**
 * Finds the colour name for a swatch's spoken label. A bare name matches itself, a class text
 * matches by the name between two hyphens, and `bg-primary` or `bg-tertiary` is tried only after
 * that. Without a match the result is undefined and the label falls back to `neutral`.
 */
const nameOf = (color: ColorValue) =>
  COLOR_NAMES.find((name): name is ColorName => color === name || color.includes(`-${name}-`)) ??
  (['primary', 'tertiary'] as const).find((name) => color.includes(`bg-${name}`));

export function ColorPicker({
  label,
  value,
  onChange,
  colors = COLOR_NAMES,
  children,
}: ColorPickerProps) {
  const { t } = useTranslation();
  // Radio buttons with the same name exclude each other, so two pickers in one form need different
  // ones.
  const group = useId();
  return (
    <fieldset className="min-w-0">
      {label && (
        <legend className="mb-1.5 text-sm font-medium text-on-surface-variant">{label}</legend>
      )}
      <div className="flex flex-wrap gap-1">
        {children}
        {colors.map((color) => (
          <label
            key={color}
            className="relative flex size-11 cursor-pointer items-center justify-center rounded-full has-focus-visible:outline-2 has-focus-visible:outline-primary"
          >
            <input
              type="radio"
              name={group}
              checked={color === value}
              onChange={() => onChange(color)}
              aria-label={t(`common.controls.colors.${nameOf(color) ?? 'neutral'}`)}
              className="peer absolute inset-0 size-full cursor-pointer opacity-0"
            />
            <span
              className={`flex size-9 items-center justify-center rounded-full text-white transition-transform duration-450 ease-spring peer-checked:scale-115 ${resolveColorBackground(color)}`}
            >
              {color === value && (
                <Icon name="check" size={22} className="rounded-full bg-black/35 p-0.5" />
              )}
            </span>
          </label>
        ))}
      </div>
    </fieldset>
  );
}
