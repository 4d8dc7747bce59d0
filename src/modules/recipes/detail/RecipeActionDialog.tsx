/*
 * Asks for confirmation before a recipe is deleted, duplicated or published, then runs the
 * matching mutation. `action` picks one dialog, and each hands its work and its failure text to
 * `ActionDialog`. Success is announced by a toast, which for a deletion also offers to undo it.
 */
import { showToast, showUndoToast } from '@/core/notices';
import { showFailure } from '@/core/notices/failure';
import { type TextKey, type Translate, useTranslation } from '@/core/texts';
import { Refusal, usePublishRecipe } from '../data/publications';
import { useDeleteRecipe, useDuplicateRecipe, useRestoreRecipe } from '../data/recipes';
import type { Recipe } from '../rules/recipeMapping';
import { ActionDialog } from '../shared/ActionDialog';
import type { RecipeAction } from './RecipeDetailSheet';

/**
 * Texts for the refusal codes that have one of their own; a new code falls back to the general
 * text until it is added here.
 */
const REFUSALS = new Map<string, Extract<TextKey, `publicRecipes.err${string}`>>([
  ['duplicate', 'publicRecipes.errDuplicate'],
  ['daily_limit', 'publicRecipes.errDailyLimit'],
  ['invalid_content', 'publicRecipes.errInvalidContent'],
  ['not_found', 'publicRecipes.errNotFound'],
]);

/**
 * An error that is no `Refusal`, such as a lost connection, gets the general text too.
 */
const publishErrorText = (t: Translate, error: unknown) =>
  t((error instanceof Refusal && REFUSALS.get(error.code)) || 'publicRecipes.errGeneric');

interface RecipeActionDialogProps {
  action: RecipeAction;
  recipe: Recipe;
  onSettled: () => void;
  onClose: () => void;
}

/**
 * `ends` holds `onSettled` and `onClose`, which go to the dialog unchanged.
 */
export function RecipeActionDialog({ action, recipe, ...ends }: RecipeActionDialogProps) {
  const { t } = useTranslation();
  const remove = useDeleteRecipe();
  const restore = useRestoreRecipe();
  const duplicate = useDuplicateRecipe();
  const publish = usePublishRecipe();
  // Returns a function, so that `then` shows the toast only after the mutation has succeeded.
  const announce = (message: string) => () => showToast({ message, icon: 'restaurant' });

  async function deleteRecipeWithUndo() {
    // The undo restores this returned snapshot and not the `recipe` prop. A failed restore is
    // reported on its own, since it happens outside the dialog's action.
    const deleted = await remove.mutateAsync(recipe);
    showUndoToast({
      message: t('recipes.recipeDeletedToast'),
      onUndo: () =>
        restore.mutateAsync(deleted).catch((error) => showFailure(t('recipes.errorSaving'), error)),
    });
  }

  switch (action) {
    case 'delete':
      return (
        <ActionDialog
          {...ends}
          title={t('recipes.deleteTitle')}
          message={t('recipes.deleteMessage')}
          action={deleteRecipeWithUndo}
          failure={t('recipes.errorDeleting')}
        />
      );
    case 'duplicate':
      return (
        <ActionDialog
          {...ends}
          isDestructive={false}
          icon="content_copy"
          title={t('recipes.duplicateTitle')}
          message={t('recipes.duplicateMessage')}
          confirmText={t('recipes.duplicateConfirm')}
          action={() => duplicate.mutateAsync(recipe).then(announce(t('recipes.duplicatedToast')))}
          failure={t('recipes.errorDuplicating')}
        />
      );
    case 'publish':
      return (
        <ActionDialog
          {...ends}
          isDestructive={false}
          icon="rocket_launch"
          title={t('publicRecipes.publishTitle')}
          message={t('publicRecipes.publishMessage')}
          confirmText={t('publicRecipes.publishConfirm')}
          action={() =>
            publish.mutateAsync(recipe).then(announce(t('publicRecipes.publishedToast')))
          }
          failure={(error) => publishErrorText(t, error)}
        />
      );
  }
}
