/*
 * Guides the user through four steps to create a recipe, or to edit the one that is passed in. The
 * draft and the chosen photo are kept here and not in the steps, so moving back and forth loses
 * nothing. Only the last step saves: the title is checked, the photo is uploaded, the recipe is
 * written, and then the modal closes. When any of these fails, the modal stays open with the
 * draft, and the save can be repeated.
 */
import { useEffect, useRef, useState } from 'react';
import { randomUuid } from '@/core/ids';
import { showToast } from '@/core/notices';
import { showFailure } from '@/core/notices/failure';
import { showError } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { ProgressBar } from '@/ui/Progress';
import { Sheet, SheetFooter, type SheetProps } from '@/ui/Sheet';
import { useDraft } from '@/ui/useDraft';
import { useRunOnce } from '@/ui/useRunOnce';
import { useCreateRecipe, useUpdateRecipe, useUploadRecipePhoto } from '../data/recipes';
import { draftOf, valuesOf } from '../rules/draft';
import type { Recipe } from '../rules/recipeMapping';
import { isConnectionFailure } from '../shared/failures';
import { BasicFields, FinalFields } from './DetailFields';
import { IngredientLines, StepLines } from './Lines';
import { PhotoField } from './PhotoField';

/**
 * The order must match the `step === 0`, `1` and `2` checks below; the last entry belongs to the
 * final fields. A step inserted here also needs its own branch there.
 */
const STEPS = [
  { title: 'recipes.basicInfo', description: 'recipes.basicInfoDesc' },
  { title: 'recipes.ingredientsTitle', description: 'recipes.ingredientsDesc' },
  { title: 'recipes.prepStepsTitle', description: 'recipes.prepStepsDesc' },
  { title: 'recipes.finalDetailsTitle', description: 'recipes.finalDetailsDesc' },
] as const;

export function RecipeEditorModal({ recipe, onClose }: SheetProps<Recipe, 'recipe'>) {
  const { t } = useTranslation();
  const create = useCreateRecipe();
  const update = useUpdateRecipe();
  const upload = useUploadRecipePhoto();
  // Made once when the modal opens, so a save repeated after a failure sends the same id again
  // instead of a new one.
  const [newId] = useState(randomUuid);
  // `set` takes a partial change or, given the name of a field, returns the setter for that field
  // alone.
  const [draft, set, changes] = useDraft(() => draftOf(recipe));
  const [photo, setPhoto] = useState<File>();
  // The image paths of finished uploads, by File object. It is a ref because nothing on screen
  // depends on it and `storePhoto` reads it back at once.
  const uploaded = useRef(new Map<File, string>());
  const [step, setStep] = useState(0);
  // Catches what `save` throws, such as a rejected create or update. A failed upload doesn't get
  // here, since `storePhoto` reports it with a message of its own.
  const { run, isRunning } = useRunOnce((error) => showFailure(t('recipes.errorSaving'), error));
  // The fallback only satisfies the type: the buttons keep `step` between 0 and 3.
  const { title, description } = STEPS[step] ?? STEPS[0];
  const heading = useRef<HTMLDivElement>(null);
  const isLast = step === STEPS.length - 1;

  // Enter in a field leads on and takes the field with its focus away.
  useEffect(() => {
    // The body is the active element once the focused one has been removed. If a button or a new
    // field holds the focus, it stays there, and the first step is left out so that opening the
    // modal moves nothing.
    if (step > 0 && document.activeElement === document.body) heading.current?.focus();
  }, [step]);

  function goTo(next: number) {
    setStep(next);
    // Looks for the scrolling ancestor by its attribute and does nothing if there is none. Without
    // this a new step would keep the scroll position of the last one.
    heading.current?.closest('[data-scrolls]')?.scrollTo(0, 0);
  }

  /** Once for each file, however often the save is repeated. */
  async function storePhoto(file: File) {
    try {
      // The path is stored only after the upload succeeds, so a failed file has no entry and the
      // next save tries it again.
      if (!uploaded.current.has(file)) uploaded.current.set(file, await upload.mutateAsync(file));
    } catch (error) {
      console.error('Error uploading recipe image:', error);
      const isOffline = isConnectionFailure(error);
      showError(t(isOffline ? 'recipesPage.editor.photoNeedsConnection' : 'recipes.uploadError'));
    }
    // Undefined after a failed upload, which `save` takes as its sign to stop.
    return uploaded.current.get(file);
  }

  async function save() {
    // The next button doesn't check the title, so it can still be missing on the last step. A
    // title of nothing but spaces counts as missing.
    if (!draft.title.trim()) return showError(t('recipes.titleRequired'));
    const image_path = photo && (await storePhoto(photo));
    // Stops before anything is written if the chosen photo couldn't be uploaded. With no photo
    // chosen, `image_path` is undefined and the save goes on.
    if (photo && !image_path) return;
    const values = valuesOf(draft);
    if (recipe) {
      // The form shows a stored "30" as minutes, so it is saved as "30 mins".
      const time = /^\d+$/.test(recipe.prep_time ?? '') && { prep_time: values.prep_time };
      // `time` comes after the changes, so the prep time is sent even if nobody touched it. A
      // stored "30 mins" fails the digit test, `time` is then false, and spreading false adds
      // nothing.
      await update.mutateAsync({ recipe, changes: { ...changes(valuesOf), ...time, image_path } });
    } else await create.mutateAsync({ ...values, id: newId, image_path });
    // Reached only once the write has succeeded.
    const message = t(recipe ? 'recipes.recipeUpdatedToast' : 'recipes.recipeCreatedToast');
    showToast({ message, icon: 'restaurant' });
    onClose();
  }

  // `key={step}` mounts the fields anew for each step, which replays the fade and drops any state
  // they hold themselves. The left button closes the modal on the first step and goes back on the
  // others.
  return (
    <Sheet
      tall
      title={t(recipe ? 'recipes.editRecipeTitle' : 'recipes.addRecipeTitle')}
      onClose={onClose}
    >
      <ProgressBar
        height={6}
        value={step + 1}
        max={STEPS.length}
        label={t('recipesPage.editor.step', { n: step + 1, total: STEPS.length })}
      />
      <div ref={heading} tabIndex={-1} aria-live="polite" className="outline-none">
        <h3 className="text-lg font-semibold">{t(title)}</h3>
        <p className="text-sm text-on-surface-variant">{t(description)}</p>
      </div>
      <div key={step} className="flex animate-fade-in flex-col gap-4">
        {step === 0 && <BasicFields draft={draft} onChange={set} />}
        {step === 1 && <IngredientLines lines={draft.ingredients} onChange={set('ingredients')} />}
        {step === 2 && <StepLines lines={draft.steps} onChange={set('steps')} />}
        {isLast && (
          <FinalFields draft={draft} onChange={set}>
            <PhotoField stored={recipe?.imageUrl} chosen={photo} onChoose={setPhoto} />
          </FinalFields>
        )}
      </div>
      <SheetFooter>
        <PrimaryButton
          variant="secondary"
          className="px-3"
          onClick={() => (step ? goTo(step - 1) : onClose())}
        >
          {t(step ? 'common.back' : 'common.cancel')}
        </PrimaryButton>
        <PrimaryButton
          type="submit"
          className="px-3"
          icon={isLast ? undefined : 'arrow_forward'}
          loading={isRunning}
          onClick={() => (isLast ? void run(save) : goTo(step + 1))}
        >
          {t(isLast ? 'common.save' : 'common.next')}
        </PrimaryButton>
      </SheetFooter>
    </Sheet>
  );
}
