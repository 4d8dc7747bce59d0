/*
 * Lets a staff member choose a PIN by entering it twice, and stores it when both entries agree.
 * There is no separate step counter: whether a second entry exists decides the texts, the field's
 * target and the buttons. The form's submit button serves both steps, so submit works out which
 * step it is in, and goTo moves between them.
 */
import { useState } from 'react';
import { useTranslation } from '@/core/texts';
import { CodeInput } from '@/ui/CodeInput';
import { PillButton } from '@/ui/PillButton';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { useRunOnce } from '@/ui/useRunOnce';
import { PIN_LENGTH, setUpPin } from '../data/pin';
import { showWarning } from '../shared/feedback';
import { PinDialog } from './PinDialog';

/** It can't be dismissed: the console removes it once a PIN is stored. */
export function AdminPinSetupModal() {
  const { t } = useTranslation();
  const [first, setFirst] = useState('');
  // Undefined during the first step.
  const [second, setSecond] = useState<string>();
  const [error, setError] = useState('');
  const { run, isRunning } = useRunOnce(() => setError(t('admin.pin.errSave')));
  // Compares with undefined because an empty second entry is still the second step; a truthiness
  // test would jump back whenever the field is cleared. The flag is also the key of the field, so
  // each step mounts a new one that takes the focus.
  const isConfirming = second !== undefined;

  // An empty string opens the second step and undefined returns to the first. Any old error is
  // cleared unless a new message comes along.
  function goTo(entry: string | undefined, message = '') {
    setSecond(entry);
    setError(message);
  }

  async function submit() {
    if (first.length < PIN_LENGTH) return setError(t('admin.pin.errIncomplete'));
    if (!isConfirming) return goTo('');
    if (second.length < PIN_LENGTH) return setError(t('admin.pin.errConfirmIncomplete'));
    // Drops both entries, since there is no telling which one was mistyped. The back button, by
    // contrast, keeps the first.
    if (second !== first) {
      setFirst('');
      return goTo(undefined, t('admin.pin.errMismatch'));
    }
    const { ok, status, data } = await setUpPin(first);
    const refusal = data?.error ?? t('admin.pin.errSave');
    // A conflict is shown as a warning, while other refusals appear at the field. Success needs no
    // branch, as the modal is removed from outside.
    if (status === 409) showWarning(refusal);
    else if (!ok) setError(refusal);
  }

  return (
    <PinDialog
      icon="lock_person"
      title={t('admin.pin.setupTitle')}
      message={t(isConfirming ? 'admin.pin.setupDesc2' : 'admin.pin.setupDesc1')}
      onSubmit={() => void run(submit)}
    >
      <CodeInput
        key={String(isConfirming)}
        secret
        autoFocus
        ariaLabel={t('adminPage.pin.label')}
        value={second ?? first}
        onChange={isConfirming ? setSecond : setFirst}
        error={error}
      />
      <PrimaryButton
        type="submit"
        icon={isConfirming ? 'check' : 'arrow_forward'}
        loading={isRunning}
      >
        {t(isConfirming ? 'admin.pin.savePin' : 'admin.pin.continue')}
      </PrimaryButton>
      {isConfirming && (
        <PillButton tone="neutral" disabled={isRunning} onClick={() => goTo(undefined)}>
          {t('admin.pin.back')}
        </PillButton>
      )}
    </PinDialog>
  );
}
