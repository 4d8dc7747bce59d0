/*
 * Lets the user save the whole recipe book as a JSON file, load one back, or delete everything.
 * Export and import each run through their own `useRunOnce`, which supplies the busy state for
 * their row and turns a thrown error into a message. Deletion goes through `ActionDialog` instead,
 * which asks for a typed word and handles its own failure. The success toast comes last in each
 * path, so a step that fails skips it.
 */
import { showToast } from '@/core/notices';
import { showFailure } from '@/core/notices/failure';
import { showError } from '@/core/notices/toast';
import { downloadJson, readJsonFile } from '@/core/platform/files';
import { useTranslation } from '@/core/texts';
import { FileChooser } from '@/ui/FileChooser';
import { QueryError } from '@/ui/QueryError';
import { SettingsCard, SettingsRow } from '@/ui/SettingsCard';
import { useRunOnce } from '@/ui/useRunOnce';
import { useSheet } from '@/ui/useSheet';
import { useRecipes } from '../data/book';
import { useDeleteAllRecipes, useImportRecipes, useReadLatestBook } from '../data/recipes';
import { bookFileName, buildRecipeBookFile, readRecipeBookFile } from '../rules/bookFile';
import { ActionDialog } from '../shared/ActionDialog';
import { isConnectionFailure } from '../shared/failures';

/** The whole book at once: export, import and deletion. */
export function BookSection() {
  const { t } = useTranslation();
  const book = useRecipes();
  const readLatest = useReadLatestBook();
  const importRecipes = useImportRecipes();
  const deleteAll = useDeleteAllRecipes();
  const exporting = useRunOnce((error) => showFailure(t('recipes.loadError'), error));
  const importing = useRunOnce(() => showError(t('recipesSettings.importError')));
  const [isDeleting, setDeleting, close] = useSheet();
  // Shared by the three success paths.
  const announce = (message: string) => showToast({ message, icon: 'check' });

  // Asks for the latest book instead of using `book.data`, which may be behind what is stored.
  async function exportBook() {
    const recipes = await readLatest.mutateAsync().catch((error) => {
      // Without a connection, the book is what this device has.
      if (book.data && isConnectionFailure(error)) return book.data;
      // Other failures, or a lost connection with no book loaded, go on to the handler of
      // `exporting`, and no file is written.
      throw error;
    });
    // An empty book ends here, before the download and the success toast.
    if (recipes.length === 0) return showError(t('recipesSettings.exportEmpty'));
    downloadJson(bookFileName(new Date()), buildRecipeBookFile(recipes));
    announce(t('recipesSettings.exportedToast'));
  }

  async function importBook(file: File) {
    // The file is read and checked as a recipe book before the mutation starts, so a file that
    // throws in either step imports nothing. The resulting count goes into the toast.
    const count = await importRecipes.mutateAsync(readRecipeBookFile(await readJsonFile(file)));
    announce(`${count} ${t('recipesSettings.importedToast')}`);
  }

  // Export waits for the first load because the offline fallback needs `book.data`. The dialog is
  // mounted only while `isDeleting` is set, and `ActionDialog` calls `close` after success and
  // failure alike.
  return (
    <>
      <SettingsCard title={t('recipesSettings.backupTitle')}>
        {book.isLoadingError && <QueryError compact onRetry={() => void book.refetch()} />}
        <SettingsRow
          icon="download"
          title={t('recipesSettings.exportRecipes')}
          disabled={book.isLoading || exporting.isRunning}
          onPress={() => void exporting.run(exportBook)}
        />
        <FileChooser
          accept="application/json,.json"
          onChoose={(file) => importing.run(() => importBook(file))}
        >
          {(choose) => (
            <SettingsRow
              icon="upload"
              title={t(`recipesSettings.${importing.isRunning ? 'importing' : 'importRecipes'}`)}
              disabled={importing.isRunning}
              onPress={choose}
            />
          )}
        </FileChooser>
      </SettingsCard>
      <SettingsCard danger title={t('common.dangerZone')}>
        <SettingsRow
          danger
          icon="delete"
          title={t('recipesSettings.deleteAllRecipes')}
          onPress={() => setDeleting(true)}
        />
      </SettingsCard>
      {isDeleting && (
        <ActionDialog
          title={t('recipesSettings.deleteTitle')}
          message={t('recipesSettings.deleteMessage')}
          confirmText={t('recipesSettings.deleteBtn')}
          requireTypedWord={t('common.confirmWord')}
          action={() =>
            deleteAll.mutateAsync().then(() => announce(t('recipesSettings.deletedAllToast')))
          }
          failure={t('recipesSettings.deleteAllError')}
          onClose={close}
        />
      )}
    </>
  );
}
