/*
 * Lists the receipts of one transaction as tiles that open the file and can delete it. The
 * receipts arrive from a query; `useLinks` then asks for a signed URL for each, and the tiles are
 * drawn without an address until those are in. Deleting goes through a mutation, with a toast if
 * it fails.
 */
import { useEffect, useState } from 'react';
import { showError } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import {
  type FinanceReceipt,
  getReceiptSignedUrl,
  useDeleteReceipt,
  useTransactionReceipts,
} from '../data/receipts';
import { ReceiptTile } from './ReceiptTile';

/** A saved transaction's receipts; renders nothing without any. */
export function ReceiptList({ transactionId }: { transactionId: string }) {
  const { t } = useTranslation();
  const { data: receipts } = useTransactionReceipts(transactionId);
  // Called before the early return below, as hooks must run in the same order in every render; it
  // therefore accepts receipts that are still undefined.
  const links = useLinks(receipts);
  const remove = useDeleteReceipt();
  if (!receipts?.length) return null;

  const tellFailure = () => showError(t('common.controls.deleteFailed'));
  return (
    <section>
      <h3 className="mb-3 text-sm font-medium text-on-surface-variant">
        {t('transactionDetails.receipts')}
      </h3>
      <ul className="flex flex-wrap gap-4">
        {receipts.map((receipt) => (
          <li key={receipt.id}>
            <ReceiptTile
              name={receipt.file_name}
              type={receipt.mime_type}
              address={links[receipt.id]}
              opens
              onRemove={() => remove.mutate(receipt, { onError: tellFailure })}
            />
          </li>
        ))}
      </ul>
    </section>
  );
}

type Links = Partial<Record<string, string>>;

/** Signed URLs by receipt id, all set at once. */
function useLinks(receipts: FinanceReceipt[] | undefined): Links {
  const [links, setLinks] = useState<Links>({});
  useEffect(() => {
    // Guards against a late answer: when the receipts change or the list unmounts, the URLs still
    // on their way belong to an old list and are dropped.
    let isCurrent = true;
    const ask = async ({ id, storage_path }: FinanceReceipt) => {
      // A failure is caught for each receipt, since a single rejection would make `Promise.all`
      // reject and leave the others without their URLs too. The tile concerned just gets no
      // address.
      const address = await getReceiptSignedUrl(storage_path).catch(() => null);
      return [id, address ?? undefined] as const;
    };
    void Promise.all((receipts ?? []).map(ask)).then((found) => {
      if (isCurrent) setLinks(Object.fromEntries(found));
    });
    return () => {
      isCurrent = false;
    };
  }, [receipts]);
  return links;
}
