import ts from 'typescript';
import { isTest, type Sources } from './parse.ts';

/** A page at a plain http address, such as a phone's in the local network, has no `crypto.randomUUID`. */
export function secureContextFaults(sources: Sources): string[] {
  return [...sources]
    .filter(
      ([file, nodes]) =>
        !isTest(file) && nodes.some((node) => ts.isIdentifier(node) && node.text === 'randomUUID'),
    )
    .map(([file]) => `${file}: randomUUID is missing at http addresses; use core's randomUuid()`);
}
