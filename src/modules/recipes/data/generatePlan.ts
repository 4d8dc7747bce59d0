/*
 * Fills the meal slots of the given weeks with dishes drawn from the user's book and, if wanted,
 * the community. Dishes are drawn and copied one slot after another, and the finished slots are
 * saved together at the end.
 */
import { useUserMutation } from '@/core/data';
import type { DayKey } from '@/core/dates';
import { drainQueue } from '@/core/offline/drainQueue';
import { type DietFilter, drawDish, narrowPool, slotsToGenerate } from '../rules/generator';
import type { PublicRecipe, Recipe } from '../rules/recipeMapping';
import { copyIntoBook, readCommunity } from './community';
import { assignMealSlots, type SlotAssignment } from './mealPlan';

interface PlanRequest {
  weeks: DayKey[];
  book: Recipe[];
  withCommunity: boolean;
  filters: DietFilter[];
  diet: string;
}

/**
 * A slot can only name a recipe of the book, so a community recipe that is drawn is copied into it,
 * unless a copy is there already. Returns false when there is nothing to draw from.
 */
async function generateMealPlan(userId: string, request: PlanRequest) {
  const { weeks, book, withCommunity, filters, diet } = request;
  await drainQueue('recipe');
  const community = withCommunity ? await readCommunity(userId) : [];
  const pool = narrowPool<Recipe | PublicRecipe>([...book, ...community], filters, diet);
  if (pool.length === 0) return false;

  // Leads from a publication's id to its copy in the book. Recipes without a source share the null
  // key, which is no publication's id.
  const copies = new Map<string | null, string | undefined>(
    book.map((recipe) => [recipe.source_public_id, recipe.id]),
  );
  async function idInBook(dish: Recipe | PublicRecipe | undefined) {
    // author_id marks a community dish; a recipe of the book returns its own id.
    if (!dish || !('author_id' in dish)) return dish?.id;
    if (!copies.has(dish.id)) {
      const copy = await copyIntoBook(userId, dish).catch((error) => {
        console.warn('A community recipe could not be copied for the plan:', error);
      });
      // A failed copy is stored as undefined, so the same dish isn't tried again in this run.
      copies.set(dish.id, copy?.id);
    }
    return copies.get(dish.id);
  }

  const slots: SlotAssignment[] = [];
  for (const slot of slotsToGenerate(weeks)) {
    // Without a usable id, the slot gets a dish from the filtered book instead. If that has none
    // either, the error below stops the run before a slot is saved.
    const recipeId =
      (await idInBook(drawDish(pool, slot.mealType))) ??
      drawDish(narrowPool(book, filters, diet), slot.mealType)?.id;
    if (!recipeId) throw new Error('No recipe could be copied into the book');
    slots.push({ ...slot, recipeId });
  }
  await assignMealSlots(userId, slots);
  return true;
}

export const useGenerateMealPlan = () =>
  useUserMutation(generateMealPlan, { refreshes: ['recipe_meal_plans', 'recipes'] });
