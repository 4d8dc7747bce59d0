import type { ReactNode } from 'react';

/** A state in words, behind a dot that pulses in green while it is on. */
export function StatusDot({ isOn, children }: { isOn: boolean; children: ReactNode }) {
  return (
    <span
      className={`inline-flex items-center gap-1.5 font-medium ${isOn ? 'text-success' : 'text-on-surface-variant'}`}
    >
      <span
        className={`size-2 shrink-0 rounded-full ${isOn ? 'bg-success motion-safe:animate-pulse' : 'bg-outline'}`}
      />
      {children}
    </span>
  );
}
