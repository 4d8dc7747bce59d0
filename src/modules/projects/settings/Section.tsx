/*
 * Wraps SettingsCard so that the icon sits inside the title at a fixed size, passing the danger
 * flag and the children through.
 */
import type { ReactNode } from 'react';
import { Icon } from '@/ui/Icon';
import { SettingsCard } from '@/ui/SettingsCard';

interface SectionProps {
  icon: string;
  title: string;
  danger?: boolean;
  children: ReactNode;
}

export function Section({ icon, title, ...card }: SectionProps) {
  return (
    <SettingsCard
      {...card}
      title={
        <span className="flex items-center gap-1.5">
          <Icon name={icon} size={18} />
          {title}
        </span>
      }
    />
  );
}
