import { fileURLToPath } from 'node:url';
import tailwind from '@tailwindcss/vite';
import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import { dataShape } from './scripts/client/dataShape.ts';
import { fetchedFirst } from './scripts/client/fetchedFirst.ts';
import { icons } from './src/ui/icons/plugin.ts';

const pathTo = (file: string) => fileURLToPath(new URL(file, import.meta.url));

/** Named one by one: chosen by popularity, this file would grow with every module. */
const signInControls = [
  'Checkbox',
  'Field',
  'LanguageSelect',
  'Logo',
  'PasswordInput',
  'PrimaryButton',
  'TextInput',
  'ThemeToggleFloat',
  'Toggle',
  'UserAvatar',
  'ignoreSecondPress',
  'useDraft',
  'useRunOnce',
];

/** What the top and bottom bars of every signed-in page are made of. */
const barFiles = [
  'AccountMenu',
  'BottomNav',
  'BottomNavBar',
  'TopAppBar',
  'TopAppBarView',
  'announcements',
  'greeting',
  'invitations',
  'modules',
  'navItems',
  'profile',
  'streaks',
  'useLogoutGuard',
];

/** Small files that nearly every signed-in page uses: each alone costs more in headers than in code. */
const commonFiles = [
  'core/data/(cachedRows|ownRows)',
  'core/(dates|formats|lists)',
  'core/offline/drainQueue',
  'core/texts/categoryNames',
  'ui/chrome/pageRequests',
  'ui/dates/(marks|stepOfKey)',
  'ui/dialog/(DialogFrame|keyboard|leave|useSwipeDown|useUnsavedInput)',
  'ui/(ConfirmationModal|DeleteDialog|DiscardQuestion|Sheet|SaveButton|lazySheet|useLazyDialog|useSheet)',
  'ui/(EmptyState|IconTile|ListState|QueryError|Skeleton|TextArea)',
  'ui/(HeaderActionButton|IconButton|useClock|useFocusAfterRemoval|useStepFocus)',
];

export default defineConfig({
  plugins: [icons(), react(), tailwind(), fetchedFirst()],
  resolve: { alias: { '@': pathTo('src') } },
  define: { DATA_SHAPE: JSON.stringify(dataShape(pathTo('src'))) },
  build: {
    target: 'es2022',
    modulePreload: { polyfill: false },
    rolldownOptions: {
      // Taking one hook from a module's `index.ts` must not load all the others.
      treeshake: {
        moduleSideEffects: [
          { test: /src\/modules\/\w+\/(index\.ts$|data\/|rules\/)/, sideEffects: false },
        ],
      },
      output: {
        // Few files instead of many small ones. Updates seldom change the libraries.
        codeSplitting: {
          groups: [
            { name: 'libraries', test: /node_modules/, tags: ['$initial'] },
            { name: 'start', tags: ['$initial'] },
            { name: 'controls', test: new RegExp(`src/ui/(${signInControls.join('|')})\\.tsx?$`) },
            // Before `common`, which imports it and would take it in: the dashboard links it by this name.
            { name: 'allStyles', test: /src\/allStyles\.css/ },
            { name: 'common', test: new RegExp(`src/(${commonFiles.join('|')})\\.tsx?$`) },
            {
              name: 'bars',
              test: new RegExp(`src/ui/chrome/(${barFiles.join('|')})\\.tsx?$`),
              includeDependenciesRecursively: false,
            },
          ],
        },
      },
    },
  },
});
