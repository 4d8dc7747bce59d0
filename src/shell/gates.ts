/** What stands between a person and the pages. */
export interface GateFacts {
  /** The pages show already: a lookup that fails once more, or is repeated, must not interrupt their user. */
  staysOpen: boolean;
  /** A lookup was refused, and nothing older is held. */
  failed: boolean;
  loading: boolean;
  online: boolean;
  suspended: boolean;
  updateRequired: boolean;
  termsRequired: boolean;
}

export type Gate = 'failed' | 'loading' | 'offline' | 'suspended' | 'update' | 'terms' | 'open';

/** The first gate that is shut. */
export function chooseGate(facts: GateFacts): Gate {
  if (!facts.staysOpen) {
    if (facts.failed) return 'failed';
    if (facts.loading) return facts.online ? 'loading' : 'offline';
  }
  if (facts.suspended) return 'suspended';
  if (facts.updateRequired) return 'update';
  return facts.termsRequired ? 'terms' : 'open';
}
