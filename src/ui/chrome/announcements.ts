/*
 * Fetches the active announcements and works out which of them this device hasn't shown yet. The
 * drawer and the top bar share one cached query, while the list of seen keys lives on the device.
 * Since each of them holds its own copy of that list, a window event brings the bar up to date
 * once the drawer has stored new keys.
 */
import { queryOptions, useQuery } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { allRows } from '@/core/data';
import { db } from '@/core/data/database';
import { useRealtimeInvalidation } from '@/core/data/feeds';
import {
  announcementKey,
  isAnnouncementVisible,
  readAnnouncementKeys,
} from '@/core/system/announcements';

const BUBBLE_MS = 5000;
/**
 * Shared by the query and the realtime invalidation; if the two differed, a change in the table
 * wouldn't refresh the list.
 */
const KEY = ['active_announcements'];

/** Sent when everything that is announced now has been seen. */
export const ANNOUNCEMENTS_READ = 'announcements-read';

const activeAnnouncements = queryOptions({
  queryKey: KEY,
  queryFn: () =>
    allRows(
      db
        .from('app_announcements')
        .select('*')
        .eq('is_active', true)
        .order('created_at', { ascending: false }),
    ),
  staleTime: 0,
});

/** What staff announce at the moment, the newest first. */
export function useAnnouncements() {
  const { data, error, isLoading } = useQuery(activeAnnouncements);
  // Undefined until the first data is there, hence the defaults in the callers. The filter builds
  // a new array on each render, so the array itself is no use as an effect dependency.
  return { announcements: data?.filter((row) => isAnnouncementVisible(row)), error, isLoading };
}

/** How many announcements this device hasn't shown yet, and whether to point at the bell. */
export function useUnseenAnnouncements() {
  useRealtimeInvalidation('app_announcements', KEY);
  const { announcements = [] } = useAnnouncements();
  const [seen, setSeen] = useState(() => readAnnouncementKeys('readAnnouncements'));
  const [isNew, setIsNew] = useState(false);

  // Joined to a string, which stays equal as long as the keys do, so the listener below isn't
  // replaced on each render.
  const keys = announcements.map(announcementKey).join('\n');
  const count = announcements.filter((row) => !seen.includes(announcementKey(row))).length;

  useEffect(() => {
    // Adds the current keys to the stored ones, so the count drops to 0 for all that is announced
    // now.
    const clear = () =>
      setSeen([...readAnnouncementKeys('readAnnouncements'), ...keys.split('\n')]);
    window.addEventListener(ANNOUNCEMENTS_READ, clear);
    return () => window.removeEventListener(ANNOUNCEMENTS_READ, clear);
  }, [keys]);

  // Going from 0 to 2 shows the bubble for 5000 ms, and a change to 3 starts that time again. At 0
  // it goes at once.
  useEffect(() => {
    setIsNew(count > 0);
    const timer = setTimeout(() => setIsNew(false), BUBBLE_MS);
    return () => clearTimeout(timer);
  }, [count]);

  return { count, isNew };
}
