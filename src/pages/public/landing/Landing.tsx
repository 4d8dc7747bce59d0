/*
 * Wraps the static start page in a React component and connects it to the router and the stored
 * preferences. A chosen theme goes from the click listener to the store, comes back through the
 * selector and is then marked on the buttons.
 */
import { useEffect, useLayoutEffect, useRef } from 'react';
import { useNavigate } from 'react-router';
import { usePreferencesStore } from '@/core/preferences';
import { removePrerenderedPage } from '../../prerender/prerenderedPage';
import { LandingPage } from './LandingPage';
import { bringToLife, showTheme } from './life';

/** The start page inside the application; the built one is written as HTML beforehand and needs none of it. */
export default function Landing() {
  const page = useRef<HTMLDivElement>(null);
  const navigate = useNavigate();
  const theme = usePreferencesStore((store) => store.preferences.theme);
  const updatePreferences = usePreferencesStore((store) => store.updatePreferences);

  // A layout effect runs before the browser paints, so the prerendered copy and this one aren't
  // seen together.
  useLayoutEffect(removePrerenderedPage, []);

  // Returning the clean-up matters: with two listeners at once, one press on a question would open
  // its answer and close it again.
  useEffect(() => {
    if (!page.current) return;
    return bringToLife(page.current, {
      changeTheme: (theme) => void updatePreferences({ theme }),
      navigate,
    });
  }, [navigate, updatePreferences]);

  // Kept apart from the effect above so that a change of theme only updates the buttons, without
  // reading the download links again.
  useEffect(() => {
    if (page.current) showTheme(page.current, theme);
  }, [theme]);

  return (
    <div ref={page}>
      <LandingPage />
    </div>
  );
}
