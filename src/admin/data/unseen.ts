/** A colleague has stored something that a write would replace, and its author hasn't seen it. */
export class UnseenChange<Values> extends Error {
  constructor(
    readonly stored: Values,
    /** In words, for the author. */
    readonly summary: string,
  ) {
    super('Changed by somebody else meanwhile');
  }
}

/**
 * Throws when the stored values of the changed fields are no longer those that the form showed. `seen` is to
 * become `stored` then: whoever has been told may replace them.
 */
export function refuseUnseen<Values extends object>(
  changes: Partial<Values>,
  seen: Values,
  stored: Values,
) {
  const fields = Object.keys(changes) as (keyof Values)[];
  const unseen = fields.filter(
    (field) => stored[field] !== seen[field] && stored[field] !== changes[field],
  );
  if (unseen.length === 0) return;
  throw new UnseenChange(stored, unseen.map((field) => stored[field] ?? '').join(', '));
}
