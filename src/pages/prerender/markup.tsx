// First screens as the build writes them into their documents.

import { QueryClientProvider } from '@tanstack/react-query';
import { renderToStaticMarkup } from 'react-dom/server';
import { MemoryRouter } from 'react-router';
import { queryClient } from '@/core/data';
import { type Language, loadTexts, TranslationProvider } from '@/core/texts';
import { TopAppBarView } from '@/ui/chrome/TopAppBarView';
import { Spinner } from '@/ui/Spinner';
import { LoginPage } from '../auth/Login';
import { LandingPage } from '../public/landing/LandingPage';

export const landingMarkup = () => renderToStaticMarkup(<LandingPage />);

/** Only the frame, with a spinner for a slow start: what stands in it is the user's. */
export const dashboardMarkup = () =>
  renderToStaticMarkup(
    <TranslationProvider>
      <MemoryRouter>
        <div className="waiting flex min-h-dvh items-center justify-center">
          <div className="flex animate-fade-in">
            <Spinner size="xl" />
          </div>
        </div>
        <TopAppBarView onCollaborationClick={() => {}} />
      </MemoryRouter>
    </TranslationProvider>,
  );

/** As a device shows it on which nobody has signed in; its own language is the one asked for. */
export async function loginMarkup(language: Language): Promise<string> {
  await Promise.all(['auth', 'landing', 'settings'].map((name) => loadTexts(language, name)));
  return renderToStaticMarkup(
    <QueryClientProvider client={queryClient}>
      <TranslationProvider>
        <MemoryRouter initialEntries={['/login']}>
          <LoginPage saved={[]} />
        </MemoryRouter>
      </TranslationProvider>
    </QueryClientProvider>,
  );
}
