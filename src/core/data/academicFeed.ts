/*
 * Turns the window event `changed-elsewhere` into `invalidate-academic-queries` when its detail
 * includes one of the academic tables. The store's state holds the function that removes the
 * current listener, so callers in different places subscribe and unsubscribe the same one.
 */
import { create } from 'zustand';

const tables = [
  'academic_semesters',
  'academic_subjects',
  'academic_projects',
  'academic_grades',
  'academic_resources',
];

interface AcademicRealtimeStore {
  /** Ends the subscription. */
  realtimeSubscription: (() => void) | null;
  subscribeToChanges: () => void;
  unsubscribe: () => void;
  handleRealtimeEvent: () => void;
}

/**
 * Dispatches `invalidate-academic-queries` when another device has changed academic rows. The cached queries
 * don't need it: `useLiveChanges` refetches them.
 */
export const useAcademicRealtimeStore = create<AcademicRealtimeStore>()((set, get) => ({
  realtimeSubscription: null,
  subscribeToChanges() {
    // Without this, a second call would leave the first listener attached with nothing left to
    // remove it, and each change would be announced twice.
    get().unsubscribe();
    const follow = ({ detail }: WindowEventMap['changed-elsewhere']) => {
      if (tables.some((table) => detail.includes(table))) get().handleRealtimeEvent();
    };
    window.addEventListener('changed-elsewhere', follow);
    set({
      realtimeSubscription: () => window.removeEventListener('changed-elsewhere', follow),
    });
  },
  unsubscribe() {
    get().realtimeSubscription?.();
    set({ realtimeSubscription: null });
  },
  handleRealtimeEvent: () => {
    window.dispatchEvent(new Event('invalidate-academic-queries'));
  },
}));
