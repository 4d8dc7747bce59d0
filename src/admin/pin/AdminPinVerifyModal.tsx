/*
 * Asks for the PIN before a named action and hands it to onVerify once the server has accepted it.
 * A refusal stays in the dialog as an error at the field. Having the PIN recovered by mail is a
 * second path with its own running flag, and the buttons of each path are disabled while the other
 * runs. Closing the dialog during a check cancels the action, though not the request.
 */
import { useEffect, useRef, useState } from 'react';
import { type Translate, useTranslation } from '@/core/texts';
import { CodeInput } from '@/ui/CodeInput';
import { PillButton } from '@/ui/PillButton';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { useRunOnce } from '@/ui/useRunOnce';
import { PIN_LENGTH, verifyPin } from '../data/pin';
import { showSuccess } from '../shared/feedback';
import { Notice } from '../shared/tones';
import { PinDialog } from './PinDialog';
import { usePinRecovery } from './usePinRecovery';

/**
 * Goes from the special statuses to the wrong PIN, so the last two lines see only 401. There, a
 * remaining count of 2 gives the text with that number, while 0 or no count falls back to the
 * server's sentence or the default. An answer that is ok but not valid ends in the generic branch.
 */
function refusalText(t: Translate, { status, data }: Awaited<ReturnType<typeof verifyPin>>) {
  if (status === 404) return t('admin.pin.verifyErrNoPin');
  if (status === 429) return data?.error ?? t('admin.pin.locked');
  if (status !== 401) return data?.error ?? t('admin.pin.verifyErrGeneric');
  if (data?.remaining) return t('admin.pin.wrongPin', { remaining: data.remaining });
  return data?.error ?? t('admin.pin.wrongPinDefault');
}

/**
 * The callback gets the PIN itself rather than a plain yes, so the action can use it.
 */
interface AdminPinVerifyModalProps {
  actionName: string;
  onVerify: (pin: string) => void;
  onClose: () => void;
}

export function AdminPinVerifyModal({ actionName, onVerify, onClose }: AdminPinVerifyModalProps) {
  const { t } = useTranslation();
  const [pin, setPin] = useState('');
  const [error, setError] = useState('');
  const [notice, setNotice] = useState('');
  // A new field after each wrong PIN takes the focus again.
  const [attempt, setAttempt] = useState(0);
  const check = useRunOnce(() => setError(t('admin.pin.verifyErrConnection')));
  // A success is shown both as a toast and as a notice in the dialog; a failure appears at the PIN
  // field, like a failed check.
  const [recover, isRecovering] = usePinRecovery((text) => {
    setNotice(text);
    showSuccess(text, 'mail');
  }, setError);

  // A ref, because verify reads it after an await, when state captured by its closure would be out
  // of date.
  const isOpen = useRef(false);
  useEffect(() => {
    // Set here rather than only as the initial value, because React's strict mode runs the cleanup
    // and the effect once more in development, after which the ref would stay false.
    isOpen.current = true;
    return () => {
      isOpen.current = false;
    };
  }, []);

  async function verify() {
    if (pin.length < PIN_LENGTH) return setError(t('admin.pin.verifyErrIncomplete'));
    const answer = await verifyPin(pin);
    // Closing the dialog means no, even when the PIN was right.
    if (!isOpen.current) return;
    // Needs both a successful response and an explicit true; an unreadable or empty body doesn't
    // count as a yes.
    if (answer.ok && answer.data?.valid === true) {
      onVerify(pin);
      return onClose();
    }
    setError(refusalText(t, answer));
    // Only a wrong PIN or a lock empties the field. After other failures the entry stays, so it
    // can be submitted again without retyping.
    if (answer.status === 401 || answer.status === 429) {
      setPin('');
      setAttempt(attempt + 1);
    }
  }

  // Cuts the sentence at its placeholder so that the action name can be set in bold: 'Confirm
  // {action} now' gives 'Confirm ' and ' now'. In a translation without the placeholder, after is
  // undefined and the name simply follows the text.
  const [before, after] = t('admin.pin.verifyMessage').split('{action}');
  return (
    <PinDialog
      icon="security"
      tone="error"
      title={t('admin.pin.verifyTitle')}
      message={
        <>
          {before}
          <strong className="text-on-surface">{actionName || t('admin.pin.thisAction')}</strong>
          {after}
        </>
      }
      onClose={onClose}
      isBusy={check.isRunning || isRecovering}
      onSubmit={() => void check.run(verify)}
    >
      {notice && (
        <Notice role="status" tone="success" icon="mail">
          {notice}
        </Notice>
      )}
      <CodeInput
        key={attempt}
        secret
        autoFocus
        ariaLabel={t('adminPage.pin.label')}
        value={pin}
        onChange={setPin}
        error={error}
      />
      <PrimaryButton
        type="submit"
        icon="verified"
        loading={check.isRunning}
        disabled={isRecovering}
      >
        {t('admin.pin.confirmAction')}
      </PrimaryButton>
      <PillButton
        icon="mail"
        isBusy={isRecovering}
        disabled={check.isRunning}
        onClick={() => {
          // Clears the results of earlier tries, so the outcome of this recovery doesn't appear
          // next to an outdated message.
          setError('');
          setNotice('');
          recover();
        }}
      >
        {t(isRecovering ? 'adminPage.pin.sending' : 'adminPage.pin.forgot')}
      </PillButton>
      <PillButton tone="neutral" disabled={check.isRunning || isRecovering} onClick={onClose}>
        {t('admin.pin.cancel')}
      </PillButton>
    </PinDialog>
  );
}
