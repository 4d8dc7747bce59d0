import { useEffect, useState } from 'react';
import { randomUuid } from '@/core/ids';
import { mergeMessages, type SupportMessage } from '../rules/messages';
import {
  type GuestKey,
  type GuestRefusal,
  type GuestTicket,
  readGuestTicket,
  writeGuestLine,
} from './guestTickets';
import { useAttempt } from './requests';

const POLL_MS = 5000;

interface GuestView {
  ticket?: GuestTicket;
  lines?: SupportMessage[];
  /** The server's refusal, or a first read that failed. */
  denial?: GuestRefusal | 'unreachable';
}

/** A guest's ticket, polled because guests get no change feed. It stays out of the query cache. */
export function useGuestConversation({ id, pin }: GuestKey) {
  const [view, setView] = useState<GuestView>({});
  const attempt = useAttempt(randomUuid);

  useEffect(() => {
    let isShown = true;
    let timer: ReturnType<typeof setTimeout> | undefined;

    async function loadGuestTicket(isFirst: boolean) {
      const answer = await readGuestTicket({ id, pin }).catch((error) => void console.error(error));
      if (!isShown) return;
      // Asking on with a refused PIN would keep the ticket locked, for its new PIN too.
      if (answer ? !answer.ok : isFirst) {
        setView({ denial: answer?.ok === false ? answer : 'unreachable' });
        return;
      }
      if (answer?.ok) {
        const { ticket, messages } = answer;
        setView(({ lines }) => ({ ticket, lines: mergeMessages(lines, messages) }));
      }
      timer = setTimeout(loadGuestTicket, POLL_MS, false);
    }

    void loadGuestTicket(true);
    return () => {
      isShown = false;
      clearTimeout(timer);
    };
  }, [id, pin]);

  async function send(text: string) {
    const answer = await attempt(text, (lineId) => writeGuestLine({ id, pin }, lineId, text));
    if (answer.ok)
      setView((now) => ({ ...now, lines: mergeMessages(now.lines, [answer.message]) }));
    return answer;
  }

  return { ...view, send };
}
