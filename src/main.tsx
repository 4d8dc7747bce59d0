// Must come first, because it sets the order of the CSS layers for all stylesheets.
import './styles.css';

import { PersistQueryClientProvider } from '@tanstack/react-query-persist-client';
import { startTransition } from 'react';
import { createRoot } from 'react-dom/client';
import { getCurrentUserId, NOBODY } from '@/core/auth/session';
import { CACHE_AGE_MS, queryClient } from '@/core/data';
import { cacheStore, restoreFormer } from '@/core/data/cacheStore';
import { connectTabs } from '@/core/data/otherTabs';
import { removeLocal } from '@/core/device/localValues';
import { configureOfflineSync, useOfflineStore } from '@/core/offline';
import { modulesQuery } from '@/core/system/settings';
import { TranslationProvider } from '@/core/texts';
import { askAhead } from '@/core/totp/secondFactor';
import { ErrorBoundary } from '@/shell/ErrorBoundary';
import { mailedPath } from '@/shell/incomingLinks';
import { showFocused } from '@/ui/showFocused';
import { App } from './App';
import { preloadPage } from './routes';

removeLocal('calendar_preferred_view_applied');
configureOfflineSync({ queryClient });
connectTabs();
showFocused();
// Must run before the sign-in client has loaded: that removes the fragment by which a mail's link is recognised.
const mailed = mailedPath(location);
if (mailed) history.replaceState(null, '', mailed);
preloadPage(location.pathname);
askAhead();

function onRestored() {
  // The server may have failed to answer before the device's lists were there.
  if (!useOfflineStore.getState().online) void restoreFormer(queryClient);
  // Every page for signed-in users needs the list of modules.
  if (getCurrentUserId() !== NOBODY) void queryClient.prefetchQuery(modulesQuery);
}

const root = document.getElementById('root');
if (!root) throw new Error('The page has no element to render into');
const place = createRoot(root);
// React renders a transition in small steps, so that a slow phone can answer touches in between.
startTransition(() =>
  place.render(
    <ErrorBoundary>
      <PersistQueryClientProvider
        client={queryClient}
        persistOptions={{ persister: cacheStore, maxAge: CACHE_AGE_MS }}
        onSuccess={onRestored}
      >
        <TranslationProvider>
          <App />
        </TranslationProvider>
      </PersistQueryClientProvider>
    </ErrorBoundary>,
  ),
);
