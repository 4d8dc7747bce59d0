import { fileURLToPath } from 'node:url';
import tailwind from '@tailwindcss/vite';
import react from '@vitejs/plugin-react';
import { defineConfig, type Plugin } from 'vite';
import { icons } from './src/ui/icons/plugin.ts';

const pathTo = (file: string) => fileURLToPath(new URL(file, import.meta.url));

/**
 * The database client brings along a live channel, files, a caller of functions and a dozen ways to sign
 * in: 50 kB of the first load for what comes later or never.
 */
const standIns: [importer: RegExp, source: RegExp, file: string][] = [
  [/\/src\//, /^@supabase\/supabase-js$/, 'src/core/slimClient.ts'],
  [/\/GoTrueClient\.js$/, /\/(webauthn|ethereum)$/, 'src/core/unusedSignIns.ts'],
];
const slimClient: Plugin = {
  name: 'slim-client',
  apply: 'build',
  enforce: 'pre',
  resolveId(source, importer = '') {
    const found = standIns.find(([from, what]) => from.test(importer) && what.test(source));
    return found && pathTo(found[2]);
  },
};

export default defineConfig({
  plugins: [slimClient, icons(), react(), tailwind()],
  resolve: { alias: { '@': pathTo('src') } },
  build: { target: 'es2022' },
});
