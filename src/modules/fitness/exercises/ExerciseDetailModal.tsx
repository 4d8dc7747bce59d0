/*
 * A sheet with all that is known of one exercise: picture, tags, secondary muscles, strength chart
 * and execution steps. It starts from the exercise it is given and asks the catalogue for details
 * only when that one has no steps. The answer is laid over the given exercise, and the texts below
 * are read from the merged result, so they fill in when it arrives.
 */
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { Sheet } from '@/ui/Sheet';
import { useExerciseDetails } from '../data/catalog';
import { Loading } from '../page/parts';
import { OneRmProgressChart } from '../progress/OneRmProgressChart';
import { difficultyOf, type Exercise } from '../rules/exercise';
import {
  exerciseName,
  localizedExerciseField,
  parseInstructionSteps,
  secondaryMusclesOf,
} from '../rules/naming';
import { Tags } from './ExerciseListItem';
import { ExercisePicture } from './ExercisePicture';

interface ExerciseDetailModalProps {
  exercise: Exercise;
  onClose: () => void;
}

export function ExerciseDetailModal({ exercise: given, onClose }: ExerciseDetailModalProps) {
  const { t, language } = useTranslation();
  // `exerciseId` comes first. `??` passes over only null and undefined, so an empty `exerciseId`
  // stays empty and the lookup is then left out.
  const id = given.exerciseId ?? given.id;
  // Tested on `given`, not on the merged exercise, so the result doesn't flip once the fetched
  // steps arrive. An id such as `manual_12` is never looked up.
  const isWorthAsking =
    id !== '' && !id.startsWith('manual_') && parseInstructionSteps(given).length === 0;
  const details = useExerciseDetails(id, isWorthAsking);
  // Fetched fields win over given ones. Until there is an answer `details.data` is undefined,
  // which spreads to nothing.
  const exercise = { ...given, ...details.data };

  const title = exerciseName(exercise, language);
  const steps = parseInstructionSteps(exercise, language);
  const secondary = secondaryMusclesOf(exercise, language);
  // An empty `historyLogs` still counts as present and hides `logs`; the chart is left out only
  // when the chosen value is missing.
  const logs = exercise.historyLogs ?? exercise.logs;
  // Gives a translated phrase around the value, or the empty value itself, which `Tags` then
  // drops. Only `bodyPart` needs mapping, as its text key and its field name `body_part` differ.
  const fact = (label: 'bodyPart' | 'target' | 'equipment') => {
    const value = localizedExerciseField(
      exercise,
      label === 'bodyPart' ? 'body_part' : label,
      language,
    );
    return value && t(`fitnessPage.exercise.${label}`, { value });
  };

  return (
    <Sheet
      title={title}
      subtitle={
        <>
          {title !== exercise.name && <span className="block">({exercise.name})</span>}
          <span className="block first-letter:uppercase">
            {localizedExerciseField(exercise, 'category', language) ||
              t('fitnessPage.exercise.generic')}
          </span>
        </>
      }
      onClose={onClose}
    >
      <ExercisePicture exercise={exercise} className="h-52" />
      <Tags
        texts={[
          `${t('fitnessPage.exercise.difficulty')} ${t(`fitnessPage.exercise.${difficultyOf(exercise)}`)}`,
          fact('bodyPart'),
          fact('target'),
          fact('equipment'),
        ]}
      />
      {secondary.length > 0 && (
        <section>
          <h3 className="mb-2 text-sm font-semibold">{t('fitnessPage.exercise.secondary')}</h3>
          <Tags texts={secondary} />
        </section>
      )}
      {logs && <OneRmProgressChart logs={logs} exerciseName={title} />}
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard must be able to scroll the sheet */}
      <section tabIndex={0} aria-label={t('fitness.executionSteps')} className="rounded-xl">
        <h3 className="mb-3 flex items-center gap-2 font-semibold">
          <Icon name="format_list_numbered" size={20} className="text-primary" />
          {t('fitness.executionSteps')}
        </h3>
        {details.isLoading ? (
          <Loading>{t('fitnessPage.exercise.loadingSteps')}</Loading>
        ) : steps.length === 0 ? (
          <p className="text-sm text-on-surface-variant">{t('fitness.noExecutionSteps')}</p>
        ) : (
          <ol className="space-y-3">
            {steps.map((step, index) => (
              <li key={step} className="flex gap-3">
                <span className="flex size-6 shrink-0 items-center justify-center rounded-full bg-primary/10 text-xs font-bold text-primary">
                  {index + 1}
                </span>
                {step}
              </li>
            ))}
          </ol>
        )}
      </section>
    </Sheet>
  );
}
