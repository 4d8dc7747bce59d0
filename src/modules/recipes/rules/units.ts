import type { Translate } from '@/core/texts';

/** The units that the editor offers: what an amount is stored with in either language, and its text key. */
export const UNITS = [
  ['g', 'g'],
  ['kg', 'kg'],
  ['ml', 'ml'],
  ['l', 'l'],
  ['taza(s)', 'cup'],
  ['cda(s)', 'tablespoon'],
  ['cdta(s)', 'teaspoon'],
  ['unidad(es)', 'piece'],
  ['pizca', 'pinch'],
  ['al gusto', 'toTaste'],
] as const;

/** An amount, or several joined by plus signs, with the editor's units in the reader's language. */
export const translateUnits = (t: Translate, amounts: string) =>
  amounts.replace(
    /(^|\d |\+ )([a-z][a-z() ]*?)(?=$| \+)/g,
    (whole, before: string, unit: string) => {
      const name = UNITS.find(([stored]) => stored === unit)?.[1];
      return name ? before + t(`recipesPage.units.${name}`) : whole;
    },
  );
