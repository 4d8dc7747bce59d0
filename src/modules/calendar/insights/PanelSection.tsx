/*
 * Gives the blocks inside the cycle panels a common look: a dividing line on top, a heading with
 * an icon, and evenly spaced content.
 */
import type { ReactNode } from 'react';
import { Icon } from '@/ui/Icon';

interface PanelSectionProps {
  icon: string;
  title: string;
  children: ReactNode;
}

export function PanelSection({ icon, title, children }: PanelSectionProps) {
  return (
    <div className="mt-4 space-y-3 border-t border-outline-variant/60 pt-4">
      <h3 className="flex items-center gap-2 text-sm font-semibold">
        <Icon name={icon} size={18} className="text-primary" />
        {title}
      </h3>
      {children}
    </div>
  );
}
