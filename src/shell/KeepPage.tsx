import {
  Activity,
  createContext,
  type ReactNode,
  type RefObject,
  Suspense,
  use,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { useLocation } from 'react-router';
import { sessionId } from '@/core/totp/verifiedSession';
import { LoadingPage } from './LoadingPage';

interface Place {
  top: number;
  focused: Element | null;
}

/**
 * Notes the scroll position and the focused element when the page is hidden. It is rendered before the page's
 * content, so that React calls its cleanup before that of an open dialog, which moves the focus.
 */
function NotePlace({ place }: { place: RefObject<Place | undefined> }) {
  useLayoutEffect(
    () => () => {
      place.current = { top: window.scrollY, focused: document.activeElement };
    },
    [place],
  );
  return null;
}

/** Whether a `KeepPage` further out hides its page, and with it everything inside. */
const CoveredContext = createContext(false);

interface KeepPageProps {
  /** The screen of a gate that is shut, such as that of the maintenance. */
  under: ReactNode;
  children: ReactNode;
}

/**
 * Shows the screen of a shut gate in place of the page. A page that this session had open at this address stays
 * alive underneath, with its sheets and what was typed in them. Any other page isn't rendered until the gate opens.
 */
export function KeepPage({ under, children }: KeepPageProps) {
  const isCovered = use(CoveredContext);
  const isShut = Boolean(under);
  const isHidden = isShut || isCovered;
  const address = `${sessionId()} ${useLocation().pathname}`;
  const [openAddress, setOpenAddress] = useState<string>();
  const staysAlive = !isHidden || openAddress === address;
  const nextAddress = staysAlive ? address : undefined;
  if (openAddress !== nextAddress) setOpenAddress(nextAddress);

  const place = useRef<Place>(undefined);
  useLayoutEffect(() => {
    if (isShut || !place.current) return;
    const { top, focused } = place.current;
    place.current = undefined;
    window.scrollTo({ top, behavior: 'instant' });
    if (focused instanceof HTMLElement) focused.focus({ preventScroll: true });
  }, [isShut]);

  return (
    <>
      {staysAlive && (
        <Activity mode={isShut ? 'hidden' : 'visible'}>
          <NotePlace place={place} />
          <CoveredContext value={isHidden}>{children}</CoveredContext>
        </Activity>
      )}
      <Suspense fallback={<LoadingPage />}>{under}</Suspense>
    </>
  );
}
