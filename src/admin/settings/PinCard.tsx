/*
 * Changes the PIN of the signed-in member of staff, or has a new one mailed when it is lost. The
 * new PIN is typed here first; the PIN dialog then asks for the current one and hands it to the
 * change. Refusals come back as an answer and show their own text, while thrown errors go through
 * `useWrite`.
 */
import { useState } from 'react';
import { useTranslation } from '@/core/texts';
import { PillButton } from '@/ui/PillButton';
import { TextInput } from '@/ui/TextInput';
import { changeAdminPin, PIN_LENGTH } from '../data/pin';
import { useRequestPin } from '../pin/PinGate';
import { usePinRecovery } from '../pin/usePinRecovery';
import { showStaffError, showSuccess, useWrite } from '../shared/feedback';
import { Card } from '../shared/layout';

export function PinCard() {
  const { t } = useTranslation();
  const requestPin = useRequestPin();
  const [newPin, setNewPin] = useState('');
  const [write, isSaving] = useWrite('Error saving pin:', t('admin.pin.errPinUpdate'));
  // Recovery reports through these two callbacks, and has its own busy flag apart from that of the
  // change.
  const [recover, isRecovering] = usePinRecovery(
    (text) => showSuccess(text, 'mark_email_read'),
    showStaffError,
  );
  // Checking the length is enough, because the field below lets only digits into `newPin`.
  const isWhole = newPin.length === PIN_LENGTH;

  // `currentPin` is what was just entered in the PIN dialog. A refusal returns early and keeps the
  // new PIN in the field, so only the current one has to be entered again.
  async function change(currentPin: string) {
    const { ok, data } = await changeAdminPin(currentPin, newPin);
    if (!ok) return showStaffError(data?.error ?? t('admin.pin.errPinUpdate'));
    showSuccess(t('admin.pin.pinUpdated'));
    setNewPin('');
  }

  // The PIN is kept as text, so leading zeros count: '00a7007' becomes '007007'. The field is cut
  // to `PIN_LENGTH` after the other characters are dropped, so a pasted separator costs no digit.
  // An empty field shows no length error.
  return (
    <Card
      icon="lock"
      title={t('admin.settings.securityTitle')}
      subtitle={t('admin.settings.securityDesc')}
    >
      <div className="flex flex-col gap-3 sm:max-w-md sm:flex-row sm:items-start">
        <TextInput
          type="password"
          inputMode="numeric"
          autoComplete="new-password"
          label={t('admin.settings.securityPinLabel')}
          placeholder={t('admin.settings.pinPlaceholder')}
          error={newPin && !isWhole && t('admin.settings.pinLengthError')}
          value={newPin}
          onChange={(event) =>
            setNewPin(event.target.value.replace(/\D/g, '').slice(0, PIN_LENGTH))
          }
        />
        <PillButton
          tone="filled"
          icon="lock"
          className="min-h-12 shrink-0 sm:mt-6.5"
          isBusy={isSaving}
          disabled={!isWhole}
          onClick={() =>
            requestPin(t('admin.settings.changePinTitle'), (pin) => write(() => change(pin)))
          }
        >
          {t('admin.settings.updatePin')}
        </PillButton>
      </div>
      <div className="flex flex-wrap items-center justify-between gap-2 border-t border-outline-variant/60 pt-4">
        <p className="text-sm text-on-surface-variant">{t('adminPage.pin.lost')}</p>
        <PillButton icon="mail" isBusy={isRecovering} onClick={recover}>
          {t(isRecovering ? 'adminPage.pin.sending' : 'adminPage.pin.sendNew')}
        </PillButton>
      </div>
    </Card>
  );
}
