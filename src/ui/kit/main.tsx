/*
 * Mounts the kit page by itself in `#root`, under a router that keeps its location in memory, not
 * in the address bar.
 */
import { createRoot } from 'react-dom/client';
import { MemoryRouter } from 'react-router';
import { TranslationProvider } from '@/core/texts';
import '@/allStyles.css';
import { KitPage } from './KitPage';

const root = document.getElementById('root');
if (root) {
  createRoot(root).render(
    <TranslationProvider>
      <MemoryRouter>
        <KitPage />
      </MemoryRouter>
    </TranslationProvider>,
  );
}
