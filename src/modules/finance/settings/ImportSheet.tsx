/*
 * Takes a backup as a file or as pasted text and hands it to onChoose if it parses as JSON, or
 * else shows an error. Nothing is restored here. The pasted text belongs to the parent, which gets
 * each edit through onPaste and returns it as pasted.
 */
import { showError } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { FileChooser } from '@/ui/FileChooser';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { Sheet, SheetFooter } from '@/ui/Sheet';
import { TextArea } from '@/ui/TextArea';

interface ImportSheetProps {
  pasted: string;
  onPaste: (text: string) => void;
  /** Takes the text of a backup, which still has to be confirmed. */
  onChoose: (backup: string) => void;
  onClose: () => void;
}

export function ImportSheet({ pasted, onPaste, onChoose, onClose }: ImportSheetProps) {
  const { t } = useTranslation();

  const readFile = async (file: File) => {
    // A read that fails doesn't reject here; its replacement text goes through the same isJson
    // check.
    const text = await file.text().catch(() => '');
    if (isJson(text)) onChoose(text);
    else showError(t('financeSettings.invalidJson'));
  };
  const takePasted = () => {
    // A failed check leaves the sheet open with the text in it, ready to be corrected.
    if (isJson(pasted)) {
      onChoose(pasted);
      onClose();
    } else showError(t('financeForms.import.invalid'));
  };

  return (
    <Sheet title={t('financeForms.import.title')} onClose={onClose}>
      <p className="text-on-surface-variant">{t('financeForms.import.hint')}</p>
      <FileChooser accept=".json" onChoose={readFile}>
        {(choose) => (
          <PrimaryButton variant="secondary" icon="upload_file" onClick={choose}>
            {t('financeForms.import.choose')}
          </PrimaryButton>
        )}
      </FileChooser>
      <TextArea
        aria-label={t('financeForms.import.placeholder')}
        placeholder={t('financeForms.import.placeholder')}
        rows={6}
        spellCheck={false}
        value={pasted}
        onChange={(event) => onPaste(event.target.value)}
        className="font-mono text-sm"
      />
      <SheetFooter>
        <PrimaryButton variant="secondary" onClick={onClose}>
          {t('common.cancel')}
        </PrimaryButton>
        <PrimaryButton disabled={!pasted.trim()} onClick={takePasted}>
          {t('common.restore')}
        </PrimaryButton>
      </SheetFooter>
    </Sheet>
  );
}

/**
 * Checks the syntax alone: {"version": 1} passes, though it is no usable backup, and fails later
 * in the restore.
 */
function isJson(text: string): boolean {
  try {
    JSON.parse(text);
    return true;
  } catch {
    return false;
  }
}
