/*
 * Shows a heart button that flips a recipe's favorite mark and reports a failed write.
 */
import { IconButton } from '@/ui/IconButton';
import { useToggleRecipeFavorite } from '../data/recipes';
import type { Recipe } from '../rules/recipeMapping';
import { showChangeFailed } from '../shared/failures';

interface FavoriteButtonProps {
  recipe: Recipe;
  label: string;
  onToggle?: () => void;
  className?: string;
}

export function FavoriteButton({ recipe, label, onToggle, className = '' }: FavoriteButtonProps) {
  const { mutateAsync: setFavorite } = useToggleRecipeFavorite();
  const { id, is_favorite } = recipe;
  return (
    <IconButton
      icon="favorite"
      label={label}
      pressed={is_favorite}
      onPress={() => {
        // Sends the opposite of the value last rendered. The write is not awaited, so `onToggle`
        // runs at once, even if the write fails later.
        setFavorite({ id, is_favorite: !is_favorite }).catch(showChangeFailed);
        onToggle?.();
      }}
      className={`aria-pressed:text-red-500 ${className}`}
    />
  );
}
