/*
 * Lets the user choose receipt files for a transaction and shows them as removable tiles. The
 * parent owns the list: adding and removing both call `onChange` with a new array. A hidden file
 * input does the choosing, opened by code from the visible buttons, and each chosen file gets a
 * local preview.
 */
import { type ChangeEvent, useEffect, useRef, useState } from 'react';
import { useTranslation } from '@/core/texts';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { ReceiptTile } from './ReceiptTile';

interface ReceiptPickerProps {
  files: File[];
  onChange: (files: File[]) => void;
}

export function ReceiptPicker({ files, onChange }: ReceiptPickerProps) {
  const { t } = useTranslation();
  const input = useRef<HTMLInputElement>(null);
  // Both buttons open the same input; scanning differs only in its icon and label.
  const pick = () => input.current?.click();
  const add = ({ target }: ChangeEvent<HTMLInputElement>) => {
    // New files are added to those already chosen. The spread has to copy them before the value is
    // cleared below, as that empties the input's own list. `files` is null for some inputs, hence
    // the fallback.
    onChange([...files, ...(target.files ?? [])]);
    // The same file can then be chosen again.
    target.value = '';
  };

  return (
    <fieldset>
      <legend className="mb-1.5 text-sm font-medium text-on-surface-variant">
        {t('transactionModal.receipt')}
      </legend>
      <div className="grid grid-pairs gap-3">
        <PrimaryButton
          variant="secondary"
          icon="upload_file"
          onClick={pick}
          className="px-2 text-sm"
        >
          {t('transactionModal.uploadReceipt')}
        </PrimaryButton>
        <PrimaryButton
          variant="secondary"
          icon="document_scanner"
          onClick={pick}
          className="px-2 text-sm"
        >
          {t('transactionModal.scanReceipt')}
        </PrimaryButton>
      </div>
      <input
        ref={input}
        type="file"
        accept="image/*,.pdf,application/pdf"
        multiple
        hidden
        onChange={add}
      />
      {files.length > 0 && (
        <ul className="mt-4 flex flex-wrap gap-4">
          {files.map((file, at) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the same file may be there twice
            <li key={at}>
              <ChosenFile
                file={file}
                onRemove={() => onChange(files.filter((other) => other !== file))}
              />
            </li>
          ))}
        </ul>
      )}
    </fieldset>
  );
}

/**
 * Tiles are keyed by position, so removing the first of two files hands the second file to the
 * first tile. The effect depends on `file` for that reason: it releases the old URL and makes one
 * for the new file.
 */
function ChosenFile({ file, onRemove }: { file: File; onRemove: () => void }) {
  const [preview, setPreview] = useState<string>();
  useEffect(() => {
    const address = URL.createObjectURL(file);
    setPreview(address);
    // An object URL keeps its file in memory until it is revoked or the page goes away.
    return () => URL.revokeObjectURL(address);
  }, [file]);
  return <ReceiptTile name={file.name} type={file.type} address={preview} onRemove={onRemove} />;
}
