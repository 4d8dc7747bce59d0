/*
 * Packs random rows, sends them through a structured clone as storing in IndexedDB would, and
 * expects equal rows back.
 */
import fc from 'fast-check';
import { expect, test } from 'vitest';
import { packRows, unpackRows } from './packedRows';

test('rows come back as they were, whatever they hold and lack', () => {
  // `{"a":1}` is also the JSON of an object below.
  const text = fc.constantFrom('', 'a', '{"a":1}', '__proto__');
  const value = fc.oneof(text, fc.constantFrom(null, 0, 1, true, [], ['a'], { a: 1 }), fc.double());
  const rows = fc.array(fc.dictionary(fc.constantFrom('id', 'name', 'account'), value));
  fc.assert(
    fc.property(rows, (given) => {
      expect(unpackRows(structuredClone(packRows(given)))).toEqual(given);
    }),
  );
});
