/*
 * Puts an icon before a title's text, which wraps below the icon when its longest word doesn't fit
 * beside it.
 */
import { Icon } from './Icon';

interface SheetTitleProps {
  icon: string;
  color?: string;
  children: string;
}

/** A sheet's title with an icon before it. */
export function SheetTitle({ icon, color = 'text-primary', children }: SheetTitleProps) {
  return (
    <span className="flex flex-wrap items-center gap-x-2">
      <Icon name={icon} className={color} />
      <span className="max-w-full flex-1">{children}</span>
    </span>
  );
}
