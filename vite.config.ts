import { fileURLToPath } from 'node:url';
import tailwind from '@tailwindcss/vite';
import react from '@vitejs/plugin-react';
import { defineConfig, type Plugin } from 'vite';
import { icons } from './src/ui/icons/plugin.ts';

const pathTo = (file: string) => fileURLToPath(new URL(file, import.meta.url));

/** The database client brings a live channel and a caller of functions along: 14 kB of the first load. */
const lateParts: Plugin = {
  name: 'late-parts',
  apply: 'build',
  enforce: 'pre',
  resolveId: (source, importer) =>
    importer?.includes('/supabase-js/') && /^@supabase\/(realtime|functions)-js$/.test(source)
      ? pathTo('src/core/lateParts.ts')
      : undefined,
};

export default defineConfig({
  plugins: [lateParts, icons(), react(), tailwind()],
  resolve: { alias: { '@': pathTo('src') } },
  build: { target: 'es2022' },
});
