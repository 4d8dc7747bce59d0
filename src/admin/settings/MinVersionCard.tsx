/*
 * Edits the minimum app version and saves it after the PIN. The field shows what was typed or,
 * until then, the stored value; one trimmed version of that is both checked and saved. A value
 * that fails the check shows an error and disables the button.
 */
import { useState } from 'react';
import { useTranslation } from '@/core/texts';
import { PillButton } from '@/ui/PillButton';
import { TextInput } from '@/ui/TextInput';
import { saveMinVersion } from '../data/settings';
import { useRequestPin } from '../pin/PinGate';
import { isMinVersion } from '../rules/settings';
import { showSuccess, useWrite } from '../shared/feedback';
import { Card } from '../shared/layout';

export function MinVersionCard({ stored }: { stored: string }) {
  const { t } = useTranslation();
  const requestPin = useRequestPin();
  // Undefined means untouched. An emptied field is '' instead, so it stays empty and doesn't jump
  // back to the stored version.
  const [typed, setTyped] = useState<string>();
  // ' 1.2.0 ' is checked and saved as '1.2.0', while the field keeps the spaces as typed.
  const version = (typed ?? stored).trim();
  // Applies to the stored value too, so a bad one shows its error before anyone types.
  const isRefused = !isMinVersion(version);
  const [write, isSaving] = useWrite(
    'Error saving min version:',
    t('admin.settings.errUpdateVersion'),
  );

  // Going back to undefined lets the field follow `stored` again. If the save throws, the typed
  // text stays.
  async function save() {
    await saveMinVersion(version, stored);
    setTyped(undefined);
    showSuccess(t('admin.settings.minVersionUpdated'));
  }

  return (
    <Card
      icon="system_update"
      title={t('admin.settings.versionControlTitle')}
      subtitle={t('admin.settings.versionControlDesc')}
    >
      <div className="flex flex-col gap-3 sm:max-w-md sm:flex-row sm:items-end">
        <TextInput
          label={t('admin.settings.minVersionLabel')}
          placeholder={t('adminPage.settings.minVersionExample')}
          className="font-mono"
          error={isRefused && t('adminPage.settings.noVersion')}
          value={typed ?? stored}
          onChange={(event) => setTyped(event.target.value)}
        />
        <PillButton
          tone="filled"
          icon="save"
          className="min-h-12 shrink-0"
          isBusy={isSaving}
          disabled={isRefused}
          onClick={() => requestPin(t('admin.settings.actionMinVersion'), () => write(save))}
        >
          {t('adminPage.settings.update')}
        </PillButton>
      </div>
    </Card>
  );
}
