import { create } from 'zustand';
import type { OfflineOperation, Row } from './operation';

export interface SyncConflict {
  /** The id of the operation that is held back. */
  id: string;
  table: string;
  localRow: OfflineOperation['payload'];
  serverRow: Row;
  op: OfflineOperation;
}

/** `merge` and `local` differ in lists: `local` stores them exactly as the user has them. */
export type ConflictChoice = 'server' | 'merge' | 'local';

/** A queued write on which the database fails time after time. */
export interface StuckWrite {
  op: OfflineOperation;
  /** The user has chosen to keep trying, and isn't asked again until the write holds something else up. */
  isKept: boolean;
}

interface OfflineState {
  online: boolean;
  probing: boolean;
  /** The signed-in user's writes that the server hasn't got yet. */
  pending: number;
  /** Those of the user whose session has ended in this page, until somebody signs in. */
  leftBehind: number;
  /** The writes in the fitness module's own queue, which outlasts a sign-out. */
  pendingApart: number;
  lastSyncAt: number | null;
  lastSyncedSomething: boolean;
  conflicts: SyncConflict[];
  stuck: StuckWrite[];
  setOnline(online: boolean): void;
  setProbing(probing: boolean): void;
  setLastSyncAt(time: number, syncedSomething?: boolean): void;
  addConflict(conflict: SyncConflict): void;
  resolveConflict(id: string, choice: ConflictChoice): Promise<void>;
  setStuckKept(ids: string[], isKept: boolean): void;
}

type Resolve = (conflict: SyncConflict, choice: ConflictChoice) => Promise<void>;

export const createOfflineStore = (resolve: Resolve) =>
  create<OfflineState>()((set, get) => ({
    online: isPlatformOnline(),
    probing: false,
    pending: 0,
    leftBehind: 0,
    pendingApart: 0,
    lastSyncAt: null,
    lastSyncedSomething: false,
    conflicts: [],
    stuck: [],
    setOnline: (online) => set({ online }),
    setProbing: (probing) => set({ probing }),
    setLastSyncAt: (lastSyncAt, lastSyncedSomething = false) =>
      set({ lastSyncAt, lastSyncedSomething }),
    addConflict: (conflict) =>
      set(({ conflicts }) =>
        conflicts.some(({ id }) => id === conflict.id)
          ? {}
          : { conflicts: [...conflicts, conflict] },
      ),
    async resolveConflict(id, choice) {
      const conflict = get().conflicts.find((candidate) => candidate.id === id);
      if (conflict) await resolve(conflict, choice);
    },
    setStuckKept: (ids, isKept) =>
      set(({ stuck }) => ({
        stuck: stuck.map((one) => (ids.includes(one.op.id) ? { ...one, isKept } : one)),
      })),
  }));

export type OfflineStore = ReturnType<typeof createOfflineStore>;

export const isPlatformOnline = () => globalThis.navigator?.onLine !== false;
