import type { ReactNode } from 'react';
import { SettingsHeader } from './SettingsHeader';

interface SettingsPageProps {
  title: string;
  subtitle: string;
  className?: string;
  /** Side by side on wide screens: a `SettingsColumn` or a single card each. */
  children: ReactNode;
}

/** The frame of a module's settings. */
export function SettingsPage({ title, subtitle, className = '', children }: SettingsPageProps) {
  return (
    <>
      <SettingsHeader title={title} subtitle={subtitle} />
      <main
        className={`page-column grid grid-cols-1 items-start gap-6 py-6 *:min-w-0 lg:grid-cols-2 ${className}`}
      >
        {children}
      </main>
    </>
  );
}

export const SettingsColumn = ({ children }: { children: ReactNode }) => (
  <div className="space-y-6">{children}</div>
);
