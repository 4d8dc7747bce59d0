/*
 * Draws a recipe as one large button with photo, title, caption and the badges a caller passes.
 * The bulleted helper drops null, false and empty parts: 'Cena', null and '20 mins' give 'Cena •
 * 20 mins'.
 */
import type { ReactNode } from 'react';
import type { Recipe } from '../rules/recipeMapping';
import { RecipePhoto } from './RecipePhoto';

/** The parts that are present, with bullets between them. */
export const bulleted = (...parts: (string | null | false)[]) => parts.filter(Boolean).join(' • ');

interface RecipeCardProps {
  recipe: Pick<Recipe, 'title' | 'imageUrl'>;
  caption: string;
  onSelect: () => void;
  /** Badges over the photo. */
  children?: ReactNode;
}

/**
 * Everything is inside a button, so children must not hold buttons or links. The relative class
 * makes the card the anchor for absolutely placed badges.
 */
export function RecipeCard({ recipe, caption, onSelect, children }: RecipeCardProps) {
  return (
    <button
      type="button"
      onClick={onSelect}
      className="control-card relative flex size-full flex-col overflow-hidden text-left transition hover:border-primary/50 active:scale-[0.99]"
    >
      <RecipePhoto url={recipe.imageUrl} className="aspect-square w-full sm:aspect-auto sm:h-52" />
      <span className="w-full p-3">
        <span className="line-clamp-4 min-h-6 font-semibold break-words">{recipe.title}</span>
        <span className="block truncate text-sm text-on-surface-variant">{caption}</span>
      </span>
      {children}
    </button>
  );
}
