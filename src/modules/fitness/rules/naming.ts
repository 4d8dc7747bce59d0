/*
 * Puts exercise names, terms and instructions into the wanted language, Spanish by default. A
 * field first takes the catalogue's own text, then goes through the term tables, and a name with
 * no entry of its own goes through the replacement rules. What no table knows comes back as it
 * was, so a missing term shows in English instead of vanishing. Muscles and steps may arrive as
 * encoded JSON, so they are unwrapped before they are translated or split.
 */
import type { Language } from '@/core/texts';
import type { Exercise } from './exercise';
import { nameRulesEs } from './nameRules';
import {
  bodyPartTermsEs,
  categoryTermsEs,
  equipmentTermsEs,
  exerciseNamesEs,
  muscleTermsEs,
  type Terms,
  targetTermsEs,
} from './terms';

function lookUp(terms: Terms, term: string) {
  const key = term.trim().toLowerCase();
  // Looks at own keys only: a plain index with "constructor" would find the member inherited from
  // `Object.prototype`.
  return Object.hasOwn(terms, key) ? terms[key] : undefined;
}

const translatorOf =
  (terms: Terms) =>
  (term: string | undefined, language: Language = 'es') =>
    (term && language === 'es' ? lookUp(terms, term) : undefined) ?? term ?? '';

export const translateEquipment = translatorOf(equipmentTermsEs);
export const translateBodyPart = translatorOf(bodyPartTermsEs);
export const translateCategory = translatorOf(categoryTermsEs);
export const translateTarget = translatorOf(targetTermsEs);
const translateMuscle = translatorOf(muscleTermsEs);

function decode(value: unknown): unknown {
  try {
    return typeof value === 'string' ? JSON.parse(value) : value;
  } catch {
    return value;
  }
}

/** Takes a list of texts or objects, also as JSON text that was encoded once or twice. */
export function translateMuscles(value: unknown, language: Language = 'es'): string[] {
  // A text encoded twice needs both calls. Text that isn't JSON passes through unchanged and ends
  // as an empty list below.
  const list = decode(decode(value));
  if (!Array.isArray(list)) return [];
  return list
    .map((muscle) =>
      translateMuscle(String(muscle?.name || muscle?.muscle || (muscle ?? '')), language),
    )
    .filter(Boolean);
}

export function translateExerciseName(name: string | undefined, language: Language = 'es') {
  if (!name || language !== 'es') return name ?? '';
  // The marker has to go first, or "Push-up (male)" would miss the table's entry for the bare
  // name. Without an entry, each rule works on the result of the one before, so their order
  // matters.
  const bare = name.replace(/\s*\((?:male|female|masculino|femenino)\)/gi, '').trim();
  return (
    lookUp(exerciseNamesEs, bare) ??
    nameRulesEs.reduce((text, [words, spanish]) => text.replace(words, spanish), bare)
  );
}

const TRANSLATORS = {
  name: translateExerciseName,
  body_part: translateBodyPart,
  target: translateTarget,
  equipment: translateEquipment,
  category: translateCategory,
};

/** The catalogue's own text in this language, else the English one through the tables. */
export function localizedExerciseField(
  exercise: Partial<Exercise> | undefined,
  field: keyof typeof TRANSLATORS,
  language: Language = 'es',
): string {
  if (!exercise) return '';
  // `||` lets an empty text count as missing, so that the tables get their turn.
  const own =
    exercise.translations?.[language]?.[field] || (language === 'es' && exercise[`${field}_es`]);
  const english = (field === 'body_part' && exercise.bodyPart) || exercise[field];
  return own || TRANSLATORS[field](english, language);
}

export const exerciseName = (exercise: Partial<Exercise>, language: Language) =>
  localizedExerciseField(exercise, 'name', language);

export const secondaryMusclesOf = (exercise: Exercise, language: Language) =>
  translateMuscles(
    (language === 'es' && exercise.secondary_muscles_es) ||
      exercise.secondary_muscles ||
      exercise.secondaryMuscles,
    language,
  );

/** Catalogues hold JSON inside JSON, some of it written with single quotes. */
function unwrapEncodedValue(value: unknown): unknown {
  let current = value;
  // Each round takes off one layer of encoding; the limit bounds the work on deeply nested text.
  for (let depth = 0; depth < 10 && typeof current === 'string'; depth++) {
    const text: string = current.trim();
    const requoted = text.replaceAll("'", '"');
    current = decode(text);
    if (current === text) current = decode(requoted);
    // Neither reading was JSON, so this is plain text. It returns with its own quotes, which keeps
    // the apostrophe in "Don't lock your knees".
    if (current === text || current === requoted) return text;
  }
  return current;
}

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

function expand(encoded: unknown, language: Language): string[] {
  const value = unwrapEncodedValue(encoded);
  if (value === undefined || value === null) return [];
  // Without the wanted language, Spanish comes before English, then whatever value is first.
  if (isRecord(value))
    return expand(value[language] || value.es || value.en || Object.values(value)[0], language);
  if (Array.isArray(value)) return value.flatMap((step) => expand(step, language));
  const text = String(value);
  // Line breaks win over sentences: "Up. Hold.\nDown" gives two steps, not three.
  return text
    .split(text.includes('\n') ? '\n' : /(?<=\.)\s+/)
    .map((step) => step.trim())
    .filter(Boolean);
}

/** The steps of an exercise, or of a list or text. */
export const parseInstructionSteps = (value: unknown, language: Language = 'es') =>
  expand(
    isRecord(value)
      ? value.instructionSteps || value.instruction_steps || value.instructions
      : value,
    language,
  );
