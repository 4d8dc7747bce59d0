/** What stands between a person and the pages. */
export interface GateFacts {
  /** The pages show already, so a lookup that is repeated, or fails then, must not interrupt their user. */
  staysOpen: boolean;
  /** The server has answered a lookup with an error, and the device has no older answer. */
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
