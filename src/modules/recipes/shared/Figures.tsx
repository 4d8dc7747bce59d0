/*
 * Lays out label and value pairs as tiles that wrap. The label stands first in the markup, as a dl
 * needs, while flex-col-reverse shows it below; labels double as keys, so they must differ.
 */
import type { ReactNode } from 'react';

/** A row of values, each above its label. */
export function Figures({ figures }: { figures: { label: string; value: ReactNode }[] }) {
  return (
    <dl className="flex flex-wrap gap-2">
      {figures.map(({ label, value }) => (
        <div
          key={label}
          className="flex min-w-fit flex-1 flex-col-reverse justify-end rounded-xl bg-surface-container px-1.5 py-2 text-center"
        >
          <dt className="text-xs text-on-surface-variant">{label}</dt>
          <dd className="font-bold tabular-nums max-[22rem]:text-xs">{value}</dd>
        </div>
      ))}
    </dl>
  );
}
