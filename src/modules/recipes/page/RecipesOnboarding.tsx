/*
 * Leads a user through three intro slides and a setup form for diet, restrictions, servings and
 * meal reminders. The fields edit a local draft, so nothing reaches the preferences until
 * finishing saves them all in a single call. Skipping saves just the flag that marks the
 * onboarding as done and discards the draft.
 */
import { savePreferences } from '@/core/preferences';
import { useTranslation } from '@/core/texts';
import { FirstRun } from '@/ui/FirstRun';
import { Icon } from '@/ui/Icon';
import { OptionPicker } from '@/ui/OptionPicker';
import { useDraft } from '@/ui/useDraft';
import { DEFAULT_REMINDERS, DEFAULT_SERVINGS } from '../data/preferences';
import { ChipGroup } from '../shared/ChipGroup';
import { MealReminderFields } from '../shared/MealReminderFields';
import { dietOptions } from '../shared/options';

/**
 * The number builds the text keys: 2 reads recipes.onboardingTitle2 and recipes.onboardingDesc2,
 * so a new slide needs both texts.
 */
const SLIDES = [
  { n: 1, icon: 'restaurant_menu' },
  { n: 2, icon: 'calendar_month' },
  { n: 3, icon: 'shopping_cart' },
] as const;

/**
 * Each value is the chip's value, the end of its text key and the key saved under recipes_dietary,
 * so renaming one changes all three.
 */
const RESTRICTIONS = [
  { value: 'glutenFree', icon: 'grain' },
  { value: 'dairyFree', icon: 'no_drinks' },
  { value: 'nutFree', icon: 'nature' },
] as const;

export default function RecipesOnboarding() {
  const { t } = useTranslation();
  // Calling set with a field name gives the change handler for that field. The cast gives the
  // empty restrictions list its element type.
  const [draft, set] = useDraft({
    diet: 'omnivore',
    servings: DEFAULT_SERVINGS,
    restrictions: [] as string[],
    reminders: DEFAULT_REMINDERS,
  });

  // The list of chosen chips becomes one flag per restriction, with false written out too. With
  // only nutFree chosen, glutenFree and dairyFree are saved as false and nutFree as true. No chip
  // stands for vegetarian, so it is a fixed false.
  const finish = () =>
    savePreferences({
      recipes_onboarding: true,
      recipes_diet: draft.diet,
      recipes_servings: draft.servings,
      recipes_meal_reminders: draft.reminders,
      recipes_dietary: {
        vegetarian: false,
        ...Object.fromEntries(
          RESTRICTIONS.map(({ value }) => [value, draft.restrictions.includes(value)]),
        ),
      },
    });

  return (
    <FirstRun
      slides={SLIDES.map(({ n, icon }) => ({
        icon,
        title: t(`recipes.onboardingTitle${n}`),
        description: t(`recipes.onboardingDesc${n}`),
      }))}
      setupLabel={t('recipesPreferences.setup')}
      finishLabel={t('recipes.onboardingFinish')}
      finishIcon="done_all"
      onSkip={() => savePreferences({ recipes_onboarding: true })}
      onFinish={finish}
    >
      <div>
        <h2 className="flex items-center gap-2 text-2xl font-bold">
          <Icon name="eco" size={28} className="text-primary" />
          {t('recipes.onboardingDietTitle')}
        </h2>
        <p className="mt-2 text-on-surface-variant">{t('recipes.onboardingDietDesc')}</p>
      </div>
      <OptionPicker
        variant="cards"
        label={t('recipesPreferences.diet')}
        options={dietOptions(t)}
        value={draft.diet}
        onChange={set('diet')}
      />
      <ChipGroup
        label={t('recipesPreferences.restrictions')}
        options={RESTRICTIONS.map((one) => ({
          ...one,
          label: t(`recipesPreferences.${one.value}`),
        }))}
        chosen={draft.restrictions}
        onChange={set('restrictions')}
      />
      <OptionPicker
        label={t('recipesPreferences.servings')}
        options={[1, 2, 4, 6].map((n) => ({
          value: n,
          label: t(n === 1 ? 'recipesPreferences.onePerson' : 'recipesPreferences.people', { n }),
        }))}
        value={draft.servings}
        onChange={set('servings')}
      />
      <div>
        <h3 className="font-semibold">{t('recipesPreferences.reminder')}</h3>
        <p className="text-sm text-on-surface-variant">{t('recipesPreferences.reminderHint')}</p>
      </div>
      <MealReminderFields value={draft.reminders} onChange={set('reminders')} />
    </FirstRun>
  );
}
