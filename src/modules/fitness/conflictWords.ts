/*
 * Names the text keys for `fitness_targets`, checked against `ConflictWords`.
 */
import type { ConflictWords } from '@/core/offline/names';

export default {
  fitness_targets: {
    title: 'fitness.targetName',
    subtitle: 'fitness.targetDetails',
    completed: 'fitness.completed',
  },
} satisfies ConflictWords;
