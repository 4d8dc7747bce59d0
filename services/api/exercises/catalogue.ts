import { arms } from './data/arms.ts';
import { back } from './data/back.ts';
import { calves } from './data/calves.ts';
import { cardio } from './data/cardio.ts';
import { chest } from './data/chest.ts';
import { core } from './data/core.ts';
import { fullBody } from './data/full-body.ts';
import { glutes } from './data/glutes.ts';
import { shoulders } from './data/shoulders.ts';
import { stretching } from './data/stretching.ts';
import { thighs } from './data/thighs.ts';
import type { Exercise } from './exercise.ts';

/** In the order in which it is listed: the app asks for all pages at once and joins them. */
export const catalogue: Exercise[] = [
  chest,
  back,
  shoulders,
  arms,
  thighs,
  glutes,
  calves,
  core,
  fullBody,
  cardio,
  stretching,
].flat();

export const exercisesById = new Map(catalogue.map((exercise) => [exercise.id, exercise]));
