/*
 * Turns a request for an entry id into one call of onFound. A page request and a service worker
 * message both write the request, and one effect waits until the loaded entries contain it. It is
 * cleared as it is answered, so later refetches don't open the entry again.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { NOTIFICATION_CLICK } from '@/core/push/messages';
import { usePageRequest } from '@/ui/chrome/pageRequests';
import type { CalendarEntry } from '../rules/entry';

interface Entries {
  data: CalendarEntry[] | undefined;
  isFetching: boolean;
  refetch: () => unknown;
}

/** Opens the entry that another page, the search or a push notification asks for. */
export function useEntryLinks(
  { data, isFetching, refetch }: Entries,
  onFound: (entry: CalendarEntry) => void,
) {
  const [wanted, setWanted] = useState<{ id: string; day?: unknown }>();
  usePageRequest('openEventId', (id, state) => setWanted({ id, day: state.openEventDay }), {
    param: 'eventId',
  });

  const onMessage = useEffectEvent(({ data: message }: MessageEvent) => {
    if (message?.type !== NOTIFICATION_CLICK || !message.data?.eventId) return;
    void refetch();
    setWanted({ id: String(message.data.eventId) });
  });
  useEffect(() => {
    const listen = (event: MessageEvent) => onMessage(event);
    navigator.serviceWorker?.addEventListener('message', listen);
    return () => navigator.serviceWorker?.removeEventListener('message', listen);
  }, []);

  const open = useEffectEvent(onFound);
  useEffect(() => {
    if (!wanted || !data) return;
    // The id may name the stored event or one occurrence, so a series can match several times; the
    // wanted day decides, otherwise the first match.
    const matches = data.filter(({ id, original_id }) => [id, original_id].includes(wanted.id));
    const entry = matches.find(({ date }) => date === wanted.day) ?? matches[0];
    // An entry made on another device may come with the refetch.
    if (entry || !isFetching) setWanted(undefined);
    if (entry) open(entry);
  }, [wanted, data, isFetching]);
}
