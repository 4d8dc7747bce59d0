/*
 * Shows the colour pairs of the theme as pills: first the families listed here, then the entries
 * of `COLOR_STYLES`, whose solid and tinted styles stand side by side.
 */
import { COLOR_STYLES } from '../colors';

/**
 * The background class has to come first, as the label is cut from it: `bg-primary` gives
 * `primary`.
 */
const FAMILIES = [
  'bg-primary text-on-primary',
  'bg-secondary text-on-secondary',
  'bg-tertiary text-on-tertiary',
  'bg-error text-on-error',
  'bg-warning text-on-warning',
  'bg-success text-on-success',
];

export function Colours() {
  return (
    <div className="flex flex-wrap gap-2 text-sm font-medium">
      {FAMILIES.map((classes) => (
        <span key={classes} className={`rounded-full px-4 py-2 ${classes}`}>
          {classes.split(' ')[0]?.slice(3)}
        </span>
      ))}
      {[...COLOR_STYLES].map(([name, style]) => (
        <span key={name} className="flex overflow-hidden rounded-full">
          <span className={`px-3 py-2 ${style.solid}`}>{name}</span>
          <span className={`px-3 py-2 ${style.tint} ${style.text}`}>{name}</span>
        </span>
      ))}
    </div>
  );
}
