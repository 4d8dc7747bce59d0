/*
 * Offers two settings rows, one to export the academic data and one to restore it from a backup,
 * each opening its own sheet. Export starts a refresh first, and FreshExports holds the choices
 * back until it is over; Exports then builds the text for the clipboard or a file. Restore takes
 * its text from a chosen file or from the text area, which share one state, and hands it to the
 * restore mutation.
 */
import { useState } from 'react';
import { showFailure } from '@/core/notices/failure';
import { showToast } from '@/core/notices/toast';
import { copyText } from '@/core/platform/clipboard';
import { downloadFile } from '@/core/platform/files';
import { useTranslation } from '@/core/texts';
import { ExportChoices } from '@/ui/ExportChoices';
import { FileChooser } from '@/ui/FileChooser';
import { QueryFallback } from '@/ui/ListState';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { SettingsCard, SettingsRow } from '@/ui/SettingsCard';
import { Sheet, SheetFooter } from '@/ui/Sheet';
import { Spinner } from '@/ui/Spinner';
import { TextArea } from '@/ui/TextArea';
import { useRunOnce } from '@/ui/useRunOnce';
import { useSheet } from '@/ui/useSheet';
import { useRestoreBackup } from '../data/backup';
import { refreshStudies, type Studies, useStudies } from '../data/studies';
import { buildAcademicCsv, buildAcademicJson } from '../rules/exports';
import { Note } from '../shared/Section';

export function BackupSection() {
  const { t } = useTranslation();
  // One state for both sheets, so they can't be open together.
  const [sheet, open, close] = useSheet<'export' | 'import'>();
  // Kept here and not inside the sheet, so text that was pasted or read from a file is still there
  // when the sheet is closed and opened again.
  const [backup, setBackup] = useState('');
  const restore = useRestoreBackup();
  // Serves two failures: a chosen file that can't be read and a restore that is rejected.
  const fail = (error: unknown) => showFailure(t('academicPage.settings.restoreFailed'), error);
  const { run, isRunning } = useRunOnce(fail);

  const startExport = () => {
    // A backup must hold what other devices have added, too.
    refreshStudies();
    // Opened without waiting for the refresh; the sheet shows a spinner for as long as the queries
    // are fetching.
    open('export');
  };
  const restoreBackup = async () => {
    // A rejection leaves the function here, so the sheet stays open with its text and the user can
    // correct it or try again. The steps below belong to success alone.
    await restore.mutateAsync(backup);
    showToast({ message: t('academicSettings.restoredSuccess') });
    // Emptied before closing, or the next visit to the sheet would offer the backup that has just
    // been restored.
    setBackup('');
    close();
  };
  // One element used by both sheets. It only closes, and leaves the backup text as it is.
  const cancel = (
    <PrimaryButton variant="secondary" onClick={close}>
      {t('common.cancel')}
    </PrimaryButton>
  );

  return (
    <SettingsCard>
      <SettingsRow icon="download" title={t('academicSettings.exportBtn')} onPress={startExport} />
      <SettingsRow
        icon="upload"
        title={t('academicSettings.importBtn')}
        onPress={() => open('import')}
      />
      {sheet === 'export' && (
        <Sheet title={t('academic.exportOptionsTitle')} onClose={close}>
          <FreshExports onChosen={close} />
          <SheetFooter>{cancel}</SheetFooter>
        </Sheet>
      )}
      {sheet === 'import' && (
        <Sheet title={t('academic.restoreBackupTitle')} onClose={close}>
          <p className="text-on-surface-variant">{t('academic.restoreBackupDesc')}</p>
          <Note>{t('academicPage.settings.restoreScope')}</Note>
          <FileChooser accept=".json" onChoose={(file) => file.text().then(setBackup, fail)}>
            {(choose) => (
              <PrimaryButton variant="secondary" icon="upload_file" onClick={choose}>
                {t('academicPage.settings.chooseBackup')}
              </PrimaryButton>
            )}
          </FileChooser>
          <TextArea
            aria-label={t('academicPage.settings.pasteBackup')}
            placeholder={t('academicPage.settings.pasteBackup')}
            rows={6}
            spellCheck={false}
            value={backup}
            onChange={(event) => setBackup(event.target.value)}
            className="font-mono text-sm"
          />
          <SheetFooter>
            {cancel}
            <PrimaryButton
              disabled={!backup.trim()}
              loading={isRunning}
              loadingText={t('academicPage.settings.restoring')}
              onClick={() => void run(restoreBackup)}
            >
              {t('common.restore')}
            </PrimaryButton>
          </SheetFooter>
        </Sheet>
      )}
    </SettingsCard>
  );
}

/**
 * Stands between the sheet and the choices, so that nothing can be exported while older, cached
 * data is being replaced.
 */
function FreshExports({ onChosen }: { onChosen: () => void }) {
  const { studies, queries } = useStudies();
  // Looks at isFetching, which is also true during a refetch in the background. Checking for data
  // alone would let the cached studies through at once.
  if (queries.some((query) => query.isFetching)) {
    return <Spinner size="lg" className="mx-auto my-20" />;
  }
  if (studies) return <Exports studies={studies} onChosen={onChosen} />;
  // Prefers a query without data, since that is the one that keeps the studies from being
  // complete. The first query stands in if they all have some.
  return <QueryFallback query={queries.find((query) => !query.data) ?? queries[0]} />;
}

function Exports({ studies, onChosen }: { studies: Studies; onChosen: () => void }) {
  const { t } = useTranslation();
  // Handles its own failure, because the browser may refuse access to the clipboard. Building the
  // text is inside the try as well, so an error there gets the same notice, and the success
  // message appears only once the copy is done.
  const copy = async () => {
    try {
      await copyText(buildAcademicJson(studies));
      showToast({ message: t('academicSettings.jsonCopied') });
    } catch (error) {
      showFailure(t('academicPage.settings.copyFailed'), error);
    }
  };
  const saveJson = () => {
    // The same builder as for the clipboard, so both ways give a backup of the same form.
    downloadFile('respaldo_academico.json', buildAcademicJson(studies), 'application/json');
    showToast({ message: t('academicPage.settings.jsonDownloaded') });
  };
  // Goes through a builder of its own. The import sheet's file chooser asks for .json, so this
  // file is a report and not a backup to restore from.
  const saveCsv = () => {
    downloadFile('reporte_academico.csv', buildAcademicCsv(studies), 'text/csv');
    showToast({ message: t('academicPage.settings.csvDownloaded') });
  };

  return (
    <ExportChoices
      choices={[
        {
          icon: 'content_copy',
          title: t('academic.copyJsonClipboard'),
          description: t('academic.copyJsonDesc'),
          run: copy,
        },
        {
          icon: 'description',
          title: t('academic.downloadJsonFile'),
          description: t('academic.downloadJsonDesc'),
          run: saveJson,
        },
        {
          icon: 'table_chart',
          title: t('academic.downloadCsvFile'),
          description: t('academic.downloadCsvDesc'),
          run: saveCsv,
        },
      ]}
      onChosen={onChosen}
    />
  );
}
