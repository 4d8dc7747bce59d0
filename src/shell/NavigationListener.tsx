/*
 * Brings navigation requests from outside the router into it. Window events are followed
 * everywhere, app links only in the Android app and deep links only in the desktop shell. Each
 * source gets the same `go` function and gives back a function that stops it, and unmounting calls
 * them all.
 */
import { useEffect, useRef } from 'react';
import { useNavigate } from 'react-router';
import { config } from '@/core/config';
import { isAndroidApp, isDesktopShell } from '@/core/platform';
import { desktopShell, phoneShell } from '@/core/platform/shells';
import { openTarget } from '@/core/security';
import { followNotification } from './followNotification';
import { appLinkPath, deepLinkPath } from './incomingLinks';

type Navigate = (path: string, options?: { replace: boolean }) => void;

/**
 * Catches what `toPath` or `openTarget` throws, so that one unreadable address doesn't keep the
 * loop in `followDeepLinks` from the addresses after it.
 */
function openLink(address: string, toPath: (address: string) => string | undefined, go: Navigate) {
  try {
    openTarget(toPath(address), go);
  } catch (error) {
    console.warn('A link that nobody can read:', error);
  }
}

/**
 * Both handlers are kept in constants because `removeEventListener` needs the very same function
 * that was added. Opening a notification is asynchronous, so its failure is caught here, where no
 * caller could await it.
 */
function followEvents(go: Navigate) {
  const toPath = (event: Event) => openTarget((event as CustomEvent).detail, go);
  const toNotification = (event: Event) => {
    followNotification((event as CustomEvent).detail, go).catch((error) =>
      console.error('The notification could not be opened:', error),
    );
  };
  window.addEventListener('navigate', toPath);
  window.addEventListener('push-action', toNotification);
  return () => {
    window.removeEventListener('navigate', toPath);
    window.removeEventListener('push-action', toNotification);
  };
}

const followAppLinks = (go: Navigate) =>
  phoneShell().onAppLink((address) =>
    openLink(address, (link) => appLinkPath(link, config.appLinkHosts), go),
  );

function followDeepLinks(go: Navigate) {
  // The unsubscribe function arrives by promise, perhaps after the component has gone. `stop` does
  // nothing until then, so the flag makes the late arrival unsubscribe at once.
  let isOver = false;
  let stop = () => {};
  desktopShell()
    .onDeepLinks((addresses) => {
      for (const address of addresses) openLink(address, deepLinkPath, go);
    })
    .then((unsubscribe) => {
      if (isOver) unsubscribe();
      else stop = unsubscribe;
    })
    .catch((error) => console.warn('Links will not open this window:', error));
  return () => {
    isOver = true;
    stop();
  };
}

/** Opens links and notifications from outside the page in the router. Renders nothing. */
export function NavigationListener() {
  const navigate = useNavigate();
  // Holds the newest `navigate`, which may change from one render to the next. The listeners read
  // it through the ref and so need to be registered only once.
  const latest = useRef(navigate);
  useEffect(() => {
    latest.current = navigate;
  });

  useEffect(() => {
    const go: Navigate = (path, options) => void latest.current(path, options);
    const stops = [followEvents(go)];
    if (isAndroidApp()) stops.push(followAppLinks(go));
    if (isDesktopShell()) stops.push(followDeepLinks(go));
    return () => {
      for (const stop of stops) stop();
    };
  }, []);

  return null;
}
