import type { Catalogues } from './catalogues';

export type Language = 'es' | 'en';
export type Namespace = keyof Catalogues;

type BuiltIn = 'common' | 'errors';

/** Every path into a document, groups and lists included. */
type Paths<T> = T extends readonly unknown[]
  ? `${number}`
  : T extends object
    ? { [K in keyof T & string]: K | `${K}.${Paths<T[K]>}` }[keyof T & string]
    : never;

type At<T, Path extends string> = Path extends keyof T
  ? T[Path]
  : Path extends `${infer Head}.${infer Rest}`
    ? Head extends keyof T
      ? At<T[Head], Rest>
      : never
    : T extends readonly (infer Item)[]
      ? Item
      : never;

/** `namespace.path`, as the Spanish catalogue spells it. */
export type TextKey = { [N in Namespace]: `${N}.${Paths<Catalogues[N]>}` }[Namespace];

type Found<Key extends string> = Key extends `${infer N extends Namespace}.${infer Path}`
  ? At<Catalogues[N], Path>
  : never;

/**
 * The type of what `t(key)` returns: a text, or the list or group of texts that the key names. Instead of a
 * list or group it may be '' while the catalogue is loading. A computed key that may name a text gives a text.
 */
export type Text<Key extends TextKey, Fallback extends string | undefined> =
  string extends Found<Key>
    ? string
    : Found<Key> extends readonly unknown[]
      ? Key extends `${BuiltIn}.${string}`
        ? Found<Key>
        : Found<Key> | ''
      : Fallback extends string
        ? string
        : Key extends `${BuiltIn}.${string}`
          ? Found<Key>
          : Found<Key> | '';

/** What goes into the placeholders of a text: `{ n: 3 }` for `{n}`. */
export type TextValues = Record<string, string | number>;

export type Translate = <Key extends TextKey, Fallback extends string | undefined = undefined>(
  key: Key,
  valuesOrFallback?: Fallback | TextValues,
) => Text<Key, Fallback>;
