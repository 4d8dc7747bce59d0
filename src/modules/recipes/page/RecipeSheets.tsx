/*
 * Renders the sheet named by one value from the caller, so the editor, the planner and the detail
 * sheet are never open together. The dialog for a recipe action has its own state here, because it
 * opens while the detail sheet is still showing.
 */
import { useState } from 'react';
import { type CloseSheet, useSheet } from '@/ui/useSheet';
import { RecipeActionDialog } from '../detail/RecipeActionDialog';
import type { RecipeTab } from '../detail/RecipeBody';
import { type RecipeAction, RecipeDetailSheet } from '../detail/RecipeDetailSheet';
import { RecipeEditorModal } from '../editors/RecipeEditorModal';
import { MealPlannerModal } from '../planner/MealPlannerModal';
import type { Recipe } from '../rules/recipeMapping';

/**
 * The detail sheet is given an id and not a recipe, so it shows what the book currently holds. An
 * editor without a recipe creates a new one.
 */
export type OpenSheet =
  { name: 'editor'; recipe?: Recipe } | { name: 'detail'; id: string } | { name: 'planner' };

interface RecipeSheetsProps {
  sheet: OpenSheet | undefined;
  open: (sheet: OpenSheet) => void;
  close: CloseSheet;
  book: Recipe[];
}

/** The sheet that is open over the book, and the question that is asked over a recipe. */
export function RecipeSheets({ sheet, open, close, book }: RecipeSheetsProps) {
  // Kept above the detail sheet, so the chosen tab carries over to the next recipe that is opened.
  const [tab, setTab] = useState<RecipeTab>('ingredients');
  // Holds the recipe itself, so the dialog doesn't depend on the book still containing it.
  const [asked, ask, closeDialog] = useSheet<{
    action: RecipeAction;
    recipe: Recipe;
    onSettled: CloseSheet;
  }>();
  // Falsy when another sheet is open or the book has no recipe with this id, and then no detail
  // sheet is rendered.
  const shown = sheet?.name === 'detail' && book.find(({ id }) => id === sheet.id);

  // The `key` gives each recipe a fresh detail sheet, so servings chosen for one don't carry over
  // to another.
  return (
    <>
      {sheet?.name === 'editor' && <RecipeEditorModal recipe={sheet.recipe} onClose={close} />}
      {sheet?.name === 'planner' && <MealPlannerModal book={book} onClose={close} />}
      {shown && (
        <RecipeDetailSheet
          key={shown.id}
          recipe={shown}
          tab={tab}
          onTabChange={setTab}
          onEdit={() => open({ name: 'editor', recipe: shown })}
          onAction={(action) => ask({ action, recipe: shown, onSettled: close })}
          onClose={close}
        />
      )}
      {asked && <RecipeActionDialog {...asked} onClose={closeDialog} />}
    </>
  );
}
