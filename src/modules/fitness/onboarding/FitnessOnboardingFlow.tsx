/*
 * The full-screen introduction to the fitness module: three slides, a profile form and the choice
 * of a weekly routine. One step number decides what is shown, and the profile edits and routine
 * choice are held here, above the steps. Nothing is saved on the way. Finishing stores the week
 * first and then the preferences, while skipping only marks the introduction as done.
 */
import { useState } from 'react';
import { showToast } from '@/core/notices';
import { usePreferencesStore } from '@/core/preferences';
import { useTranslation } from '@/core/texts';
import { DialogFrame } from '@/ui/dialog/DialogFrame';
import { IconButton } from '@/ui/IconButton';
import { lazySheet } from '@/ui/lazySheet';
import { PillButton } from '@/ui/PillButton';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { SaveFailed } from '@/ui/SaveButton';
import { Dots, SlideCard } from '@/ui/Slides';
import { useRunOnce } from '@/ui/useRunOnce';
import { useStepFocus } from '@/ui/useStepFocus';
import { DEFAULT_REMINDER_TIME, useFitnessProfile } from '../data/preferences';
import { useSaveWeeklyRoutine } from '../data/routine';
import type { ProfileFormProps } from '../editors/BodyFields';
import { type FitnessProfile, trainingOf } from '../rules/metrics';
import { type Mode, useWeekChoice, type WeekChoice } from './useWeekChoice';

/** A step that can't be fetched gives way to the one before it. */
type Leaving = { onClose: () => void };

const ProfileStep = lazySheet<ProfileFormProps & Leaving>(
  async () => (await import('./ProfileStep')).ProfileStep,
);
const RoutineStep = lazySheet<{ choice: WeekChoice } & Leaving>(
  async () => (await import('./RoutineStep')).RoutineStep,
);

/**
 * `number` picks the texts and is shown as progress; the step index is one less.
 */
const SLIDES = [
  { icon: 'fitness_center', number: 1 },
  { icon: 'monitoring', number: 2 },
  { icon: 'calendar_month', number: 3 },
] as const;
/**
 * The steps run from 0: slides at 0 to 2, the profile at 3 and the routine at 4. Both constants
 * follow the length of `SLIDES`, so a slide can be added without renumbering.
 */
const PROFILE_STEP = SLIDES.length;
const ROUTINE_STEP = PROFILE_STEP + 1;

interface FitnessOnboardingFlowProps {
  /** Starts at the routine step, in this mode. */
  initialMode?: Mode;
  /** Called after finishing and after skipping. */
  onClose: () => void;
}

export function FitnessOnboardingFlow({ initialMode, onClose }: FitnessOnboardingFlowProps) {
  const { t } = useTranslation();
  const { preferences, updatePreferences } = usePreferencesStore();
  const stored = useFitnessProfile();
  const saveWeek = useSaveWeeklyRoutine();
  // Wraps `finish`: while it runs, skipping is disabled and the button shows that it is saving;
  // after a failure the message appears above the button.
  const { run, isRunning, hasFailed } = useRunOnce();
  const [step, setStep] = useState(initialMode ? ROUTINE_STEP : 0);
  // Only the fields changed in this flow. Untouched ones keep following the stored profile, even
  // if it changes while the flow is open.
  const [edits, setEdits] = useState<FitnessProfile>({});

  // Later spreads win: empty texts, then the stored profile, its training values, the reminder
  // time and last the edits. A stored weight of 80 edited to 82 gives 82. `||` makes an empty
  // reminder time fall through to the next source.
  const profile = {
    age: '',
    weight: '',
    height: '',
    ...stored,
    ...trainingOf(stored),
    // The settings change only the preference, so it is the newer of the two.
    reminderTime: preferences.fitness_reminder_time || stored.reminderTime || DEFAULT_REMINDER_TIME,
    ...edits,
  };
  // Called here and not in `RoutineStep`, so the mode and the week outlive that step when the user
  // goes back to the profile.
  const choice = useWeekChoice(profile, initialMode);
  // Undefined from the profile step on, which is how the code below tells slides from forms.
  const slide = SLIDES[step];
  // Changes with the step and also with the mode inside the routine step. As the `key` of the
  // content it remounts it, which restarts the animation and the scroll position but also drops
  // any state held inside a step.
  const place = `${step} ${choice.mode}`;
  const content = useStepFocus<HTMLDivElement>(place, !slide);

  // With a mode chosen, the first press only returns to the choice of modes and the next one
  // leaves the routine step. The button is shown from step 1 on, so the step can't fall below 0.
  const back = () =>
    step === ROUTINE_STEP && choice.mode ? choice.setMode(undefined) : setStep(step - 1);
  // Saves neither the edits nor the week. The update isn't awaited, so the flow closes at once.
  const skip = () => {
    void updatePreferences({ fitness_onboarding: true });
    onClose();
  };
  const finish = async () => {
    // The button is disabled without a week; the check also narrows the type for the call below.
    if (!choice.week) return;
    // First the week: when it fails, the flow is still there to send it again.
    await saveWeek.mutateAsync(choice.week);
    // Reached only once the week is saved. The reminder time is written in both places because the
    // preference is read before the profile, and an old one left there would win next time.
    void updatePreferences({
      fitness_profile: profile,
      fitness_reminder_time: profile.reminderTime,
      fitness_onboarding: true,
    });
    showToast({ message: t('fitnessPage.weekSaved'), icon: 'check_circle' });
    onClose();
  };

  // Slides show their progress, such as "2 / 3"; the two forms have a label of their own.
  const label = slide
    ? `${slide.number} / ${SLIDES.length}`
    : t(step === PROFILE_STEP ? 'fitnessOnboarding.profileLabel' : 'fitnessOnboarding.setupLabel');

  // The lower button moves on through steps 0 to 3, with its own icon and text on the last slide,
  // step 2. At the routine step it becomes the finish button, which is absent until a mode is
  // chosen and disabled until there is a week.
  return (
    <DialogFrame placement="full" label={t('dashboard.moduleFitness')}>
      <div className="mx-auto flex h-full w-full max-w-lg flex-col">
        <div className="grid grid-cols-[1fr_auto_1fr] items-center px-3 py-2">
          {step > 0 ? (
            <IconButton icon="arrow_back" label={t('common.back')} onPress={back} />
          ) : (
            <span />
          )}
          <span
            aria-live="polite"
            className="text-center text-[min(0.875rem,6vw)] font-medium text-on-surface-variant tabular-nums"
          >
            {label}
          </span>
          <PillButton tone="plain" disabled={isRunning} onClick={skip} className="justify-self-end">
            {t('common.skip')}
          </PillButton>
        </div>
        <div
          key={place}
          ref={content}
          className="flex min-h-0 flex-1 animate-step-in flex-col gap-5 overflow-y-auto px-5 py-4 outline-none *:shrink-0"
        >
          {slide && (
            <div className="my-auto">
              <SlideCard
                slide={{
                  icon: slide.icon,
                  title: t(`fitnessOnboarding.slide${slide.number}Title`),
                  description: t(`fitnessOnboarding.slide${slide.number}Desc`),
                }}
              />
            </div>
          )}

          {step === PROFILE_STEP && (
            <ProfileStep
              profile={profile}
              onChange={(changes) => setEdits({ ...edits, ...changes })}
              onClose={() => setStep(step - 1)}
            />
          )}
          {step === ROUTINE_STEP && (
            <RoutineStep choice={choice} onClose={() => setStep(step - 1)} />
          )}
        </div>
        <div className="px-5 pt-2 pb-4">
          {slide && <Dots count={SLIDES.length} current={step} onSelect={setStep} />}
          {hasFailed && <SaveFailed />}
          {step < ROUTINE_STEP ? (
            <PrimaryButton
              icon={step === PROFILE_STEP - 1 ? 'rocket_launch' : 'arrow_forward'}
              onClick={() => setStep(step + 1)}
            >
              {slide
                ? t(step === PROFILE_STEP - 1 ? 'common.continue' : 'common.next')
                : t('fitnessOnboarding.saveContinue')}
            </PrimaryButton>
          ) : (
            choice.mode && (
              <PrimaryButton
                icon="check_circle"
                disabled={!choice.week}
                loading={isRunning}
                loadingText={t('common.saving')}
                onClick={() => void run(finish)}
              >
                {t('fitnessOnboarding.finishBtn')}
              </PrimaryButton>
            )
          )}
        </div>
      </div>
    </DialogFrame>
  );
}
