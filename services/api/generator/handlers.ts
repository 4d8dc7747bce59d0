/*
 * Answers requests for generated routines, either whole weeks to choose from or a single day. Both
 * handlers turn the JSON body into a `Trainee`, check the remaining input, take a turn under the
 * caller's limit and only then generate.
 */
import { readJson } from '../../http/messages.ts';
import { Refusal } from '../../http/refusal.ts';
import type { ApiCall, ApiHandler } from '../call.ts';
import { levels } from '../exercises/exercise.ts';
import { badInput, integerIn } from '../input.ts';
import { goals, shouldAvoidImpact, type Trainee } from './trainee.ts';
import { generateDay, generateWeeks } from './weeks.ts';

/**
 * Returns the entry from `choices` rather than `value`, which gives the result its narrow type
 * without a cast.
 */
function oneOf<T extends string>(value: unknown, name: string, choices: readonly T[]): T {
  const choice = choices.find((known) => known === value);
  if (!choice) throw badInput(`${name} must be one of ${choices.join(', ')}`);
  return choice;
}

/**
 * Null counts as not given. A number sent as a string is refused.
 */
function optionalNumber(value: unknown, name: string): number | undefined {
  if (value === undefined || value === null) return undefined;
  if (typeof value !== 'number') throw badInput(`${name} must be a number`);
  return value;
}

const traineeOf = (body: Record<string, unknown>): Trainee => ({
  goal: oneOf(body.goal, 'goal', goals),
  level: oneOf(body.level, 'level', levels),
  days: integerIn(body.availableDays, 'availableDays', 1, 7),
  avoidsImpact: shouldAvoidImpact(
    optionalNumber(body.weightKg, 'weightKg'),
    optionalNumber(body.heightCm, 'heightCm'),
  ),
});

/**
 * The key holds the kind of request as well as the user, so generating weeks doesn't delay
 * generating a day.
 */
function takeTurn({ context: { generations }, caller }: ApiCall, what: 'weeks' | 'day') {
  const key = `${what} ${caller.id}`;
  if (generations.wait(key)) {
    throw new Refusal(429, 'too_soon', 'Wait a couple of seconds before generating again');
  }
  generations.take(key);
}

export const proposeWeeks: ApiHandler = async (call) => {
  const body = await readJson(call.request);
  const trainee = traineeOf(body);
  const count = integerIn(body.count ?? 3, 'count', 1, 5);
  // Taken after all input is checked, so a refused request doesn't cost the caller a turn.
  takeTurn(call, 'weeks');
  return generateWeeks(trainee, count).map((weeklyRoutine) => ({
    id: crypto.randomUUID(),
    weeklyRoutine,
  }));
};

export const proposeDay: ApiHandler = async (call) => {
  const trainee = traineeOf(await readJson(call.request));
  // Days count from Sunday here, as 0, though a generated week begins on Monday.
  const dayOfWeek = integerIn(call.query.get('dayOfWeek'), 'dayOfWeek', 0, 6);
  takeTurn(call, 'day');
  return generateDay(trainee, dayOfWeek);
};
