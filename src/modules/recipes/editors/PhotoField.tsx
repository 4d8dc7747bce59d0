/*
 * Lets the user pick a photo for a recipe and previews it inside the button that opens the file
 * chooser. A newly chosen file takes precedence over the stored photo, and discarding it brings
 * the stored one back. Nothing is uploaded here: the file goes to the owner through `onChoose` and
 * comes back as `chosen`.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from '@/core/texts';
import { Field } from '@/ui/Field';
import { FileChooser } from '@/ui/FileChooser';
import { Icon } from '@/ui/Icon';
import { PillButton } from '@/ui/PillButton';
import { RecipePhoto } from '../shared/RecipePhoto';

interface PhotoFieldProps {
  /** The link of the photo that the recipe has. */
  stored: string | null | undefined;
  /**
   * Picked but not necessarily uploaded; undefined leaves the stored photo in view.
   */
  chosen: File | undefined;
  onChoose: (photo: File | undefined) => void;
}

/**
 * Gives a local file an address that an image can show. An object URL keeps its file in memory
 * until it is revoked, so the cleanup releases it when another file is chosen or the field
 * unmounts.
 */
function useObjectUrl(file: File | undefined) {
  const [url, setUrl] = useState<string>();
  useEffect(() => {
    if (!file) return undefined;
    const address = URL.createObjectURL(file);
    setUrl(address);
    return () => URL.revokeObjectURL(address);
  }, [file]);
  // The state still holds the last address after the file is discarded, and that address is
  // revoked by then, so it counts only while there is a file.
  return file && url;
}

export function PhotoField({ stored, chosen, onChoose }: PhotoFieldProps) {
  const { t } = useTranslation();
  // Falls back to the stored photo when no file is chosen, and also for the first render with a
  // file, before the effect has made its address.
  const preview = useObjectUrl(chosen) ?? stored;
  // `control` is spread first, so the button's own `type` and `onClick` win. `type="button"` keeps
  // a press from submitting a form around it.
  return (
    <Field label={t('recipes.recipePhoto')}>
      {(control) => (
        <>
          <FileChooser accept="image/jpeg,image/png,image/webp,image/heic" onChoose={onChoose}>
            {(choose) => (
              <button
                {...control}
                type="button"
                onClick={choose}
                className="relative flex h-40 w-full flex-col items-center justify-center gap-2 overflow-hidden rounded-2xl border border-dashed border-outline text-sm text-on-surface-variant hover:bg-surface-container"
              >
                {preview ? (
                  <>
                    <RecipePhoto
                      url={preview}
                      alt={t('recipesPage.editor.preview')}
                      className="size-full"
                    />
                    <span className="absolute right-2 bottom-2 flex size-10 items-center justify-center rounded-full bg-black/60 text-white">
                      <Icon name="photo_camera" size={20} />
                    </span>
                  </>
                ) : (
                  <>
                    <Icon name="add_a_photo" size={32} className="text-primary" />
                    {t('recipes.recipePhotoUpload')}
                  </>
                )}
              </button>
            )}
          </FileChooser>
          {/* A photo that can't be uploaded must not keep the recipe from being saved. */}
          {chosen && (
            <PillButton tone="plain" icon="close" onClick={() => onChoose(undefined)}>
              {t('recipesPage.editor.discardPhoto')}
            </PillButton>
          )}
        </>
      )}
    </Field>
  );
}
