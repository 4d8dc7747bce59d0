/** An amount on one line, in smaller type where it would be wider than the nearest `@container`. */
export function FittedAmount({ children }: { children: string }) {
  return (
    <span
      className="whitespace-nowrap"
      style={{ fontSize: `min(1em, ${150 / children.length}cqi)` }}
    >
      {children}
    </span>
  );
}
