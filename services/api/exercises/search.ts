import { catalogue } from './catalogue.ts';
import type { Exercise } from './exercise.ts';

const wordsOf = (text: string): string[] =>
  text
    .normalize('NFD')
    .replace(/[\p{M}'’]/gu, '')
    .toLowerCase()
    .match(/[\p{L}\p{N}]+/gu) ?? [];

/** Crude, but enough for a prefix: "sentadillas" finds "Sentadilla", "lunges" finds "Lunge". */
const singular = (word: string) => (word.length > 3 ? word.replace(/e?s$/, '') : word);

const index = catalogue.map((exercise) => {
  const names = Object.values(exercise.name).map(wordsOf);
  // Joined, "pushup" and "dead lift" are found however they are spaced.
  return { exercise, words: names.flat(), joined: names.map((words) => words.join('')) };
});

/** By the name in either language, whatever the case, accents or order of words. Best first. */
export function searchCatalogue(text: string): Exercise[] {
  const typed = wordsOf(text);
  if (!typed.length) return [];
  const stems = typed.map(singular);
  const whole = typed.join('');
  const stem = singular(whole);

  const matches = [
    index.filter(({ joined }) => joined.includes(whole) || joined.includes(stem)),
    index.filter(({ words }) => stems.every((part) => words.some((word) => word.startsWith(part)))),
    index.filter(({ joined }) => joined.some((name) => name.includes(stem))),
  ];
  return [...new Set(matches.flat())].map(({ exercise }) => exercise);
}
