// The first screens as HTML, which the build writes into their documents.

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

/** Only the top bar, with a spinner for a slow start: the content depends on the user. */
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

/** The sign-in page as it looks on a device on which nobody has signed in. */
export async function loginMarkup(language: Language): Promise<string> {
  await Promise.all(['auth', 'landing'].map((name) => loadTexts(language, name)));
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
