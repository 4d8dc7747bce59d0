/*
 * Puts an icon before a sheet's title; `min-w-0` lets a long title shrink and wrap.
 */
import { Icon } from '@/ui/Icon';

export function SheetTitle({ icon, children }: { icon: string; children: string }) {
  return (
    <span className="flex items-center gap-2">
      <Icon name={icon} className="text-primary" />
      <span className="min-w-0">{children}</span>
    </span>
  );
}
