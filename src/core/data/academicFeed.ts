import { create } from 'zustand';
import { openFeed } from './feeds';

const tables = [
  'academic_semesters',
  'academic_subjects',
  'academic_projects',
  'academic_grades',
  'academic_resources',
];

interface AcademicRealtimeStore {
  /** Closes the open feed. */
  realtimeSubscription: (() => void) | null;
  subscribeToChanges: () => void;
  unsubscribe: () => void;
  handleRealtimeEvent: () => void;
}

/** Tells the academic page that its rows have changed elsewhere. */
export const useAcademicRealtimeStore = create<AcademicRealtimeStore>()((set, get) => ({
  realtimeSubscription: null,
  subscribeToChanges() {
    get().unsubscribe();
    const watched = tables.map((table) => ({ table }));
    const notify = () => get().handleRealtimeEvent();
    const close = openFeed('academic-changes-all', watched, notify, notify);
    set({ realtimeSubscription: close });
  },
  unsubscribe() {
    get().realtimeSubscription?.();
    set({ realtimeSubscription: null });
  },
  handleRealtimeEvent: () => {
    window.dispatchEvent(new Event('invalidate-academic-queries'));
  },
}));
