/*
 * Builds one source file in memory with Vite and returns its code. The project's own Vite
 * configuration is not read, so the alias `@` has to be set here again.
 */
import { fileURLToPath } from 'node:url';
import { build, type Rolldown } from 'vite';

const pathTo = (file: string) => fileURLToPath(new URL(`../../${file}`, import.meta.url));

/** One script without imports, as text. */
export async function bundle(source: string, define: Record<string, string> = {}): Promise<string> {
  const result = (await build({
    configFile: false,
    logLevel: 'warn',
    resolve: { alias: { '@': pathTo('src') } },
    define,
    build: {
      write: false,
      target: 'es2022',
      rolldownOptions: { input: pathTo(source), output: { format: 'iife' } },
    },
  })) as Rolldown.RolldownOutput;
  return result.output[0].code.trim();
}
