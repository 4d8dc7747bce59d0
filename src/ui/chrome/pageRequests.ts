import { useEffect, useEffectEvent } from 'react';
import { useLocation, useNavigate } from 'react-router';

/** The bottom bar's central button: the page on screen answers with its add sheet. */
export function useAddButton(openAdd: () => void) {
  const answer = useEffectEvent(openAdd);
  useEffect(() => {
    const listen = () => answer();
    window.addEventListener('fab-clicked', listen);
    return () => window.removeEventListener('fab-clicked', listen);
  }, []);
}

/**
 * What another page or the search asks of this one through the router's state, such as
 * `openTransactionId`. It is answered once: going back or reloading doesn't ask again.
 */
export function usePageRequest(key: string, open: (value: string) => void) {
  const { pathname, search, state } = useLocation();
  const navigate = useNavigate();
  const value: unknown = state?.[key];
  const answer = useEffectEvent((request: string) => {
    void navigate(pathname + search, { replace: true });
    open(request);
  });
  useEffect(() => {
    if (typeof value === 'string') answer(value);
  }, [value]);
}
