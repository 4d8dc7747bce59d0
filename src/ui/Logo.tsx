/** The mark alone, in the theme's colour. */
export function Logo({ className = 'size-12' }: { className?: string }) {
  // The viewBox is fixed, so the mark scales to the size its class gives. A `className` replaces
  // the default size, so it must bring one.
  return (
    <svg viewBox="0 0 512 512" aria-hidden="true" className={`shrink-0 ${className}`}>
      <rect width="512" height="512" rx="116" className="fill-primary" />
      <path
        className="fill-on-primary"
        d="M392 124C262 96 128 152 120 274c-5 74 48 126 118 126 62 0 112-36 134-92-30 14-58 18-84 12-32-8-50-30-46-58 8-56 76-92 150-138Z"
      />
    </svg>
  );
}
