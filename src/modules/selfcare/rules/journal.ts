const GOOD = { id: 'good', emoji: '😊', tone: 'green' } as const;

export const journalMoods = [
  { id: 'great', emoji: '🤩', tone: 'emerald' },
  GOOD,
  { id: 'neutral', emoji: '😐', tone: 'blue' },
  { id: 'sad', emoji: '😔', tone: 'indigo' },
  { id: 'stressed', emoji: '😫', tone: 'amber' },
  { id: 'exhausted', emoji: '😴', tone: 'purple' },
] as const;

export type SelfCareMood = (typeof journalMoods)[number]['id'];

export const DEFAULT_MOOD: SelfCareMood = GOOD.id;
export const DEFAULT_ENERGY = 3;

/** Older entries may hold a mood that is no longer offered. */
export const shownMood = (id: string) => journalMoods.find((mood) => mood.id === id) ?? GOOD;

/** Stored as they are written here, in every language. */
export const dayFactors = [
  'Trabajo',
  'Familia',
  'Amigos',
  'Pareja',
  'Salud',
  'Ejercicio',
  'Descanso',
  'Metas',
  'Clima',
] as const;
