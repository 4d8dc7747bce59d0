/*
 * Collects the fitness profile: body data, goal, level, training days per week and a reminder
 * time. It keeps no state. The controls built here send onChange an object with just the field
 * they changed, and the new value comes back through profile.
 */
import { useTranslation } from '@/core/texts';
import { OptionPicker } from '@/ui/OptionPicker';
import { StoredOnly } from '@/ui/StoredOnly';
import { TimeInput } from '@/ui/TimeInput';
import { BodyFields, type ProfileFormProps } from '../editors/BodyFields';
import { trainingOf } from '../rules/metrics';

/**
 * The value goes into the profile, while text is the stem of two text keys: goalMuscle leads to
 * fitnessOnboarding.goalMuscle and fitnessOnboarding.goalMuscleDesc. A new choice needs both
 * texts.
 */
const GOALS = [
  { value: 'muscle_gain', text: 'goalMuscle', icon: 'fitness_center' },
  { value: 'weight_loss', text: 'goalLose', icon: 'monitor_weight' },
  { value: 'maintenance', text: 'goalHealth', icon: 'favorite' },
] as const;

/**
 * Works like GOALS but without icons; described spreads each choice, so an icon is passed on where
 * there is one.
 */
const LEVELS = [
  { value: 'beginner', text: 'levelBeginner' },
  { value: 'intermediate', text: 'levelIntermediate' },
  { value: 'advanced', text: 'levelAdvanced' },
] as const;

export function ProfileStep({ profile, onChange }: ProfileFormProps) {
  const { t } = useTranslation();
  // The slider and the badge above it both show availableDays. The range runs from 1 to 7, and the
  // input reports a string, so it is converted to a number before it reaches onChange.
  const { goal, level, availableDays } = trainingOf(profile);
  // Generic, so that the options keep the literal values of their own list and each picker's
  // onChange receives a goal or a level, not a mix of both.
  const described = <Choice extends (typeof GOALS | typeof LEVELS)[number]>(choice: Choice) => {
    // The annotation widens the generic type to the plain union of the six stems, from which the
    // text keys below are formed.
    const text: (typeof GOALS | typeof LEVELS)[number]['text'] = choice.text;
    return {
      ...choice,
      label: t(`fitnessOnboarding.${text}`),
      description: t(`fitnessOnboarding.${text}Desc`),
    };
  };

  return (
    <>
      <div>
        <h2 className="text-2xl font-bold">{t('fitnessOnboarding.profileTitle')}</h2>
        <p className="mt-2 text-[min(1rem,8.5vw)] text-on-surface-variant">
          {t('fitnessOnboarding.profileDesc')}
        </p>
      </div>
      <BodyFields profile={profile} onChange={onChange} />
      <OptionPicker
        variant="cards"
        label={t('fitnessOnboarding.goalTitle')}
        value={goal}
        onChange={(value) => onChange({ goal: value })}
        options={GOALS.map(described)}
      />
      <OptionPicker
        variant="cards"
        label={t('fitnessOnboarding.levelTitle')}
        value={level}
        onChange={(value) => onChange({ level: value })}
        options={LEVELS.map(described)}
      />
      <label className="block">
        <span className="flex flex-wrap items-center justify-between gap-2 text-sm font-medium text-on-surface-variant">
          {t('fitnessOnboarding.availableDaysTitle')}
          <span className="rounded-full bg-primary/10 px-3 py-1 font-semibold text-primary">
            {t('fitnessOnboarding.perWeek', { count: availableDays })}
          </span>
        </span>
        <input
          type="range"
          min={1}
          max={7}
          value={availableDays}
          onChange={({ target }) => onChange({ availableDays: Number(target.value) })}
          className="h-11 w-full accent-primary"
        />
      </label>
      <div>
        <h3 className="font-medium">{t('fitnessOnboarding.reminderTitle')}</h3>
        <StoredOnly />
        <TimeInput
          allowNone
          label={t('fitnessOnboarding.reminderDesc')}
          value={profile.reminderTime}
          onChange={(reminderTime) => onChange({ reminderTime })}
        />
      </div>
    </>
  );
}
