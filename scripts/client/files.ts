/*
 * Finds the built files that a module needs by following the manifest, and writes text files for
 * the build.
 */
import { mkdir, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import type { Manifest } from 'vite';

/** A module's own files and those it can't run without. */
export function filesOf(manifest: Manifest, module: string, found = new Set<string>()) {
  const part = manifest[module];
  // The check on `found` also ends the recursion where modules import each other in a circle.
  if (!part || found.has(part.file)) return found;
  found.add(part.file);
  for (const style of part.css ?? []) found.add(style);
  for (const needed of part.imports ?? []) filesOf(manifest, needed, found);
  return found;
}

/**
 * Creates missing folders first, so `file` may contain a path.
 */
export async function write(folder: string, file: string, text: string) {
  await mkdir(dirname(join(folder, file)), { recursive: true });
  await writeFile(join(folder, file), text);
}
