/*
 * Offers to edit or delete one account, in a sheet titled with its name. It changes nothing
 * itself: the rows call back, and `FinanceSheets` answers by opening the account editor or the
 * dialog that confirms the deletion.
 */
import { useTranslation } from '@/core/texts';
import { SettingsCard, SettingsRow } from '@/ui/SettingsCard';
import { Sheet } from '@/ui/Sheet';
import type { FinanceAccount } from '../data/accounts';

interface AccountOptionsProps {
  account: FinanceAccount;
  onEdit: () => void;
  onDelete: () => void;
  onClose: () => void;
}

export function AccountOptions({ account, onEdit, onDelete, onClose }: AccountOptionsProps) {
  const { t } = useTranslation();
  return (
    <Sheet title={account.name} onClose={onClose}>
      <SettingsCard>
        <SettingsRow icon="edit" title={t('accountOptions.editAccount')} onPress={onEdit} />
        <SettingsRow
          icon="delete"
          title={t('accountOptions.deleteAccount')}
          onPress={onDelete}
          danger
        />
      </SettingsCard>
    </Sheet>
  );
}
