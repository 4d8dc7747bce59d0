/*
 * Offers the user's finances in three ways: as JSON on the clipboard, as a JSON file and as a CSV
 * file. Four queries feed it, and the choices appear once all four have data; until then the first
 * one without data goes to QueryFallback. The JSON is built from accounts and transactions, while
 * the CSV also takes the categories and translated texts. A choice builds its text when it is run,
 * from the lists of the latest render.
 */
import { useMemo } from 'react';
import { showToast } from '@/core/notices';
import { showError } from '@/core/notices/toast';
import { copyText } from '@/core/platform/clipboard';
import { downloadFile } from '@/core/platform/files';
import { type Translate, useTranslation } from '@/core/texts';
import { ExportChoices } from '@/ui/ExportChoices';
import { QueryFallback } from '@/ui/ListState';
import { Sheet, SheetFooter } from '@/ui/Sheet';
import { useFinanceAccounts } from '../data/accounts';
import { buildFinanceBackupJson, isTooLargeToRestore, useExportSource } from '../data/backup';
import { useFinanceCategories } from '../data/categories';
import { useFinanceTransactions } from '../data/transactions';
import { buildTransactionsCsv } from '../rules/csv';

export function ExportSheet({ onClose }: { onClose: () => void }) {
  const { t, language } = useTranslation();
  const accounts = useFinanceAccounts();
  const transactions = useFinanceTransactions();
  const categories = useFinanceCategories();
  const source = useExportSource();
  // A file made of lists that are still loading would look like a backup and hold nothing.
  const missing = [source, accounts, transactions, categories].find(({ data }) => !data);

  // The check takes the same two lists as the backup, and the memo spares repeating it while they
  // are unchanged. A true result just adds a warning; the choices stay available.
  const isTooLarge = useMemo(
    () => !missing && isTooLargeToRestore(accounts.data ?? [], transactions.data ?? []),
    [missing, accounts.data, transactions.data],
  );

  const backup = () => buildFinanceBackupJson(accounts.data ?? [], transactions.data ?? []);
  // Both outcomes are handled in one then, so a refused copy ends in an error message and a
  // resolved promise.
  const copy = () =>
    copyText(backup()).then(
      () => showToast({ message: t('financeSettings.jsonCopied') }),
      (error) => {
        console.error('Copying the backup failed:', error);
        showError(t('financeForms.export.copyFailed'));
      },
    );
  const saveJson = () =>
    downloadFile(`finanzas_backup_${utcDay()}.json`, backup(), 'application/json');
  const saveCsv = () => {
    // Any language other than 'es' gets en-US, which shapes dates and amounts: the English test
    // reads 3/5/2026 and 1,500.50.
    const texts = csvTexts(t, language === 'es' ? 'es-ES' : 'en-US');
    const csv = buildTransactionsCsv(
      transactions.data ?? [],
      accounts.data ?? [],
      categories.data ?? [],
      texts,
    );
    downloadFile(`finanzas_export_${utcDay()}.csv`, csv, 'text/csv;charset=utf-8;');
  };

  return (
    <Sheet title={t('financeForms.export.title')} onClose={onClose}>
      {!missing && source.data === 'device' && (
        <Warning>{t('financeForms.export.deviceCopy')}</Warning>
      )}
      {isTooLarge && <Warning>{t('financeForms.export.tooLarge')}</Warning>}
      {missing ? (
        <QueryFallback query={missing} />
      ) : (
        <ExportChoices
          choices={[
            {
              icon: 'content_copy',
              title: t('financeForms.export.copy'),
              description: t('financeForms.export.copyDesc'),
              run: copy,
            },
            {
              icon: 'data_object',
              title: t('financeForms.export.json'),
              description: t('financeForms.export.jsonDesc'),
              run: saveJson,
            },
            {
              icon: 'table_view',
              title: t('financeForms.export.csv'),
              description: t('financeForms.export.csvDesc'),
              run: saveCsv,
            },
          ]}
          onChosen={onClose}
        />
      )}
      <SheetFooter>
        <button type="button" onClick={onClose} className="control-button control-button-secondary">
          {t('common.cancel')}
        </button>
      </SheetFooter>
    </Sheet>
  );
}

const Warning = ({ children }: { children: string }) => (
  <p role="status" className="rounded-2xl bg-warning/15 p-4 text-sm">
    {children}
  </p>
);

/**
 * The day is cut from the ISO text, which is in UTC, so it can differ from the user's calendar: at
 * 20:00 on 4 March 2026 in a zone five hours behind, the name already says 2026-03-05.
 */
const utcDay = () => new Date().toISOString().slice(0, 10);

/**
 * Locale and labels travel together, so buildTransactionsCsv needs no translation function. The ID
 * header is the same in both languages.
 */
const csvTexts = (t: Translate, locale: string) => ({
  locale,
  headers: {
    date: t('financeSettings.csvDate'),
    type: t('financeSettings.csvType'),
    amount: t('financeSettings.csvAmount'),
    account: t('financeSettings.csvAccount'),
    category: t('financeSettings.csvCategory'),
    concept: t('financeSettings.csvConcept'),
    note: t('financeSettings.csvNote'),
    id: 'ID',
  },
  typeLabels: {
    income: t('financeSettings.csvIncome'),
    expense: t('financeSettings.csvExpense'),
  },
});
