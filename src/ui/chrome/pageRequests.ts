import { useEffect, useEffectEvent } from 'react';
import { type Location, useLocation, useNavigate } from 'react-router';

/** The bottom bar's central button: the page on screen answers with its add sheet. */
export function useAddButton(openAdd: () => void) {
  const answer = useEffectEvent(openAdd);
  useEffect(() => {
    const listen = () => answer();
    window.addEventListener('fab-clicked', listen);
    return () => window.removeEventListener('fab-clicked', listen);
  }, []);
}

interface RequestOptions {
  /** The request waits while this is false, for example until the page's lists have loaded. */
  ready?: boolean;
  /** A query parameter that makes the same request. */
  param?: string;
}

/** Requests handled in the same render must not put each other back into the history entry. */
const remaining = new WeakMap<
  Location,
  { state: Record<string, unknown>; query: URLSearchParams }
>();

/**
 * Handles a request that another page or the search passes in the router's state, such as
 * `openTransactionId`; a flag arrives as "true". The request is then removed from the history entry, so
 * going back or reloading doesn't repeat it. `open` also gets the whole state, for accompanying values.
 */
export function usePageRequest(
  key: string,
  open: (value: string, state: Record<string, unknown>) => void,
  { ready = true, param }: RequestOptions = {},
) {
  const location = useLocation();
  const navigate = useNavigate();
  const { pathname, search, hash, state } = location;
  const given: unknown = state?.[key] ?? (param && new URLSearchParams(search).get(param));
  const isRequest = given === true || typeof given === 'number' || typeof given === 'string';
  const value = isRequest ? String(given) : '';

  const handle = useEffectEvent(() => {
    const rest = remaining.get(location) ?? {
      state: { ...state },
      query: new URLSearchParams(search),
    };
    remaining.set(location, rest);
    delete rest.state[key];
    if (param) rest.query.delete(param);
    void navigate(
      { pathname, search: rest.query.toString(), hash },
      { replace: true, state: { ...rest.state } },
    );
    open(value, state ?? {});
  });
  useEffect(() => {
    if (ready && value) handle();
  }, [ready, value]);
}
