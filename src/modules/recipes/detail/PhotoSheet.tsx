/*
 * Frames a recipe's content in a wide sheet: the photo with floating buttons on top, the title and
 * the caller's children below. It holds no state; the back and close buttons both call `onClose`.
 */
import { type ReactNode, useId } from 'react';
import { useTranslation } from '@/core/texts';
import { DialogFrame } from '@/ui/dialog/DialogFrame';
import { IconButton } from '@/ui/IconButton';
import type { Recipe } from '../rules/recipeMapping';
import { RecipePhoto } from '../shared/RecipePhoto';

interface PhotoSheetProps {
  recipe: Pick<Recipe, 'title' | 'imageUrl'>;
  /** Buttons before the close button. */
  actions?: ReactNode;
  onClose: () => void;
  children: ReactNode;
}

/** A sheet whose body scrolls under a recipe's photo. */
export function PhotoSheet({ recipe, actions, onClose, children }: PhotoSheetProps) {
  const { t } = useTranslation();
  // Ties the dialog's label to the heading with the title, and stays unique if two sheets are open
  // together.
  const id = useId();
  // Without a photo the top area is lower. In a window 800 pixels high, with 16 pixels to the rem,
  // it takes 208 pixels with a photo and 160 without.
  return (
    <DialogFrame wide placement="sheet" labelledBy={id} onClose={onClose}>
      <div className="relative shrink-0">
        <RecipePhoto
          url={recipe.imageUrl}
          iconSize={56}
          className={recipe.imageUrl ? 'h-[min(14rem,26dvh)]' : 'h-[min(10rem,22dvh)]'}
        />
        <div className="absolute inset-x-[min(0.75rem,3vw)] top-3 flex gap-[min(0.5rem,1.25vw)] *:bg-surface/90 *:shadow-sm">
          <IconButton
            icon="arrow_back"
            label={t('common.back')}
            onPress={onClose}
            className="mr-auto"
          />
          {actions}
          <IconButton icon="close" label={t('common.close')} onPress={onClose} />
        </div>
      </div>
      <div data-scrolls className="sheet-body">
        <h2 id={id} className="-mb-3 pt-3 text-2xl font-bold">
          {recipe.title}
        </h2>
        {children}
      </div>
    </DialogFrame>
  );
}
