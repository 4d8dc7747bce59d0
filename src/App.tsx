/*
 * Puts the application together: the router, the maintenance gate, the gated pages and three
 * groups of overlays. The session from useSession goes unfiltered to GatedPages, which asks for
 * the second factor itself, while overlays get it only once verified. The first group lies outside
 * MaintenanceGate and so doesn't depend on it.
 */
import type { Session } from '@supabase/supabase-js';
import { Suspense } from 'react';
import { BrowserRouter } from 'react-router';
import { useIsVerified } from '@/core/totp/verifiedSession';
import { MaintenanceGate } from '@/shell/MaintenanceGate';
import { usePreferenceSync } from '@/shell/usePreferenceSync';
import { useSession } from '@/shell/useSession';
import { useSessionRefusals } from '@/shell/useSessionRefusals';
import { GatedPages } from './GatedPages';
import { abovePages, alwaysThere, besidePages, type Overlay } from './overlays';

/**
 * Each overlay has a Suspense boundary of its own, so one that is still loading hides neither its
 * neighbours nor the pages.
 */
function Overlays({ all, session }: { all: Overlay[]; session: Session | null }) {
  return all.map((Overlay, place) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: the lists never change
    <Suspense key={place}>
      <Overlay session={session} />
    </Suspense>
  ));
}

export function App() {
  const { session, checked } = useSession();
  const userId = session?.user.id;
  // Until the second factor has passed, the overlays beside the pages get no session.
  const verified = useIsVerified() ? session : null;
  usePreferenceSync();
  useSessionRefusals();

  return (
    <BrowserRouter>
      <Overlays all={alwaysThere} session={verified} />
      <MaintenanceGate userId={userId}>
        <Overlays all={abovePages} session={verified} />
        <GatedPages session={session} sessionChecked={checked} />
        <Overlays all={besidePages} session={verified} />
      </MaintenanceGate>
    </BrowserRouter>
  );
}
