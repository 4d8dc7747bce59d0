/*
 * Shows one recipe in a photo sheet: a summary line, tags, notes, the body with its tabs, and
 * buttons for cooking and for the video. The chosen servings are kept here and reach the body only
 * as a factor of the recipe's own servings, so the recipe itself is never changed. The open tab
 * belongs to the caller, and editing, publishing, duplicating and deleting are only reported
 * through callbacks.
 */
import { useState } from 'react';
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { Menu } from '@/ui/Menu';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { useSheet } from '@/ui/useSheet';
import { type Recipe, translateDifficulty, translateRecipeTag } from '../rules/recipeMapping';
import { bulleted } from '../shared/RecipeCard';
import { ServingsStepper } from '../shared/ServingsStepper';
import { CookingMode } from './CookingMode';
import { FavoriteButton } from './FavoriteButton';
import { PhotoSheet } from './PhotoSheet';
import { RecipeBody, type RecipeTab } from './RecipeBody';

/**
 * The menu entries that go to the caller through `onAction`; editing has a callback of its own.
 */
export type RecipeAction = 'publish' | 'duplicate' | 'delete';

interface RecipeDetailSheetProps {
  recipe: Recipe;
  tab: RecipeTab;
  onTabChange: (tab: RecipeTab) => void;
  onEdit: () => void;
  /**
   * Reports the choice only: the sheet neither carries out the action nor closes itself.
   */
  onAction: (action: RecipeAction) => void;
  onClose: () => void;
}

/** Links come from files and from other users: only a web address is opened, also one typed without `https://`. */
function webAddressOf(link: string) {
  // A full http or https address passes unchanged, provided that it holds no white space.
  if (/^https?:\/\/\S+$/i.test(link)) return link;
  return /^([\w-]+\.)+[a-z]{2,}\/\S*$/i.test(link) ? `https://${link}` : undefined;
}

/**
 * `tabs` gathers the props not named here, `tab` and `onTabChange`, and hands them on to
 * RecipeBody as they are.
 */
export function RecipeDetailSheet({
  recipe,
  onEdit,
  onAction,
  onClose,
  ...tabs
}: RecipeDetailSheetProps) {
  const { t } = useTranslation();
  // A recipe with 0 servings counts as one serving, because this number is the divisor of the
  // factor below.
  const ownServings = recipe.servings || 1;
  // Undefined means that no other number is chosen; the default then follows the recipe, also when
  // it changes while the sheet is open. With 6 chosen for a recipe of 4, the body gets the factor
  // 6 / 4 = 1.5.
  const [servings = ownServings, setServings] = useState<number>();
  const [isCooking, setCooking, stopCooking] = useSheet();
  // Trimmed first, because both patterns cover the whole text and a space at either end would make
  // them fail.
  const video = webAddressOf(recipe.video_url?.trim() ?? '');

  const actions = (
    <>
      <FavoriteButton
        recipe={recipe}
        label={t('recipesPage.favorite')}
        onToggle={() => setServings(undefined)}
      />
      <Menu
        label={t('recipesPage.detail.options')}
        items={[
          { label: t('recipes.editRecipeTitle'), icon: 'edit', onPress: onEdit },
          {
            label: t('recipesPage.detail.publish'),
            icon: 'public',
            onPress: () => onAction('publish'),
          },
          {
            label: t('recipesPage.detail.duplicate'),
            icon: 'content_copy',
            onPress: () => onAction('duplicate'),
          },
          {
            label: t('recipes.deleteTitle'),
            icon: 'delete',
            danger: true,
            onPress: () => onAction('delete'),
          },
        ]}
      />
    </>
  );

  // The tags go through a Set because each tag is also the React key, and a tag stored twice would
  // give two children the same key. The stepper is left out when there are no ingredients to
  // scale.
  return (
    <PhotoSheet recipe={recipe} actions={actions} onClose={onClose}>
      <p className="text-sm text-on-surface-variant">
        {bulleted(
          recipe.description,
          recipe.prep_time,
          translateDifficulty(t, recipe.difficulty),
          recipe.servings > 0 && `${recipe.servings} ${t('recipes.servingsLabel')}`,
        )}
      </p>
      {recipe.tags.length > 0 && (
        <ul className="flex flex-wrap gap-1.5">
          {[...new Set(recipe.tags)].map((tag) => (
            <li
              key={tag}
              className="rounded-full bg-primary/10 px-3 py-1 text-xs font-semibold text-primary"
            >
              {translateRecipeTag(t, tag)}
            </li>
          ))}
        </ul>
      )}
      {recipe.notes && (
        <section className="rounded-2xl bg-surface-container p-4 text-sm">
          <h3 className="font-semibold">{t('recipes.notes')}</h3>
          <p className="whitespace-pre-line text-on-surface-variant">{recipe.notes}</p>
        </section>
      )}
      <RecipeBody {...tabs} showFat recipe={recipe} factor={servings / ownServings}>
        {recipe.ingredients.length > 0 && (
          <ServingsStepper value={servings} onChange={setServings} />
        )}
        <PrimaryButton icon="cooking" className="md:text-sm" onClick={() => setCooking(true)}>
          {t('recipesPage.detail.cook')}
        </PrimaryButton>
        {video && (
          <a
            href={video}
            target="_blank"
            rel="noopener noreferrer"
            className="control-button control-button-secondary gap-2"
          >
            {t('recipes.watchVideo')}
            <Icon name="play_circle" size={20} />
          </a>
        )}
      </RecipeBody>
      {isCooking && <CookingMode recipe={recipe} onClose={stopCooking} />}
    </PhotoSheet>
  );
}
