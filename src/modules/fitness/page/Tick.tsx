/*
 * Draws a checkbox as an icon with a see-through native input stretched over it, so the browser
 * still handles focus, keyboard and presses. The parent holds the state: the icon changes once
 * `checked` comes back changed.
 */
import { vibrate } from '@/core/platform/haptics';
import { Icon } from '@/ui/Icon';

interface TickProps {
  label: string;
  checked: boolean;
  onChange: (checked: boolean) => void;
}

/** A round checkbox, large enough for a thumb. */
export function Tick({ label, checked, onChange }: TickProps) {
  return (
    <span className="relative flex size-12 shrink-0 items-center justify-center">
      <input
        type="checkbox"
        aria-label={label}
        checked={checked}
        onChange={({ target }) => {
          // The caller gets the new state first, then the device vibrates.
          onChange(target.checked);
          vibrate();
        }}
        className="absolute inset-0 z-1 size-full cursor-pointer appearance-none rounded-full"
      />
      <Icon
        name={checked ? 'check_circle' : 'circle'}
        filled={checked}
        size={36}
        className={checked ? 'animate-pop-in text-primary' : 'text-outline'}
      />
    </span>
  );
}
