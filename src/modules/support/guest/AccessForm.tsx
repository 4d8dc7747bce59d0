/*
 * Checks a ticket id and PIN with the server and opens the guest chat when they are accepted. The
 * typed values live in the parent, which hears of each edit through `onChange`; the form itself
 * holds only its error. A refusal and a failed call take different paths: the first is an answer
 * and names its reason, the second lands in the handler given to `useRunOnce`.
 */
import { type FormEvent, useState } from 'react';
import { useNavigate } from 'react-router';
import { useTranslation } from '@/core/texts';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { TextInput } from '@/ui/TextInput';
import { useRunOnce } from '@/ui/useRunOnce';
import { type GuestKey, keepGuestKey, readGuestTicket } from '../data/guestTickets';
import { PIN_LENGTH } from '../rules/guestPin';
import { ErrorBox } from './ErrorBox';

interface AccessFormProps {
  /**
   * The raw text of the fields: it is trimmed only on submit.
   */
  typed: GuestKey;
  onChange: (changes: Partial<GuestKey>) => void;
  onOpenRecovery: () => void;
}

export function AccessForm({ typed, onChange, onOpenRecovery }: AccessFormProps) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const [errorMsg, setErrorMsg] = useState<string>();
  // A failed call says nothing about the PIN, and a recovery would replace a good one.
  const { run, isRunning } = useRunOnce(() => setErrorMsg(t('common.connectionErrorDesc')));

  function onAccessSubmit(event: FormEvent) {
    event.preventDefault();
    // The PIN field merely looks upper case through its styling, so the value is converted here:
    // "ab " becomes "AB". The id keeps its case.
    const key = { id: typed.id.trim(), pin: typed.pin.trim().toUpperCase() };
    // Spaces alone pass both `required` and the button's check, but trim to nothing.
    if (!key.id || !key.pin) return;
    void run(async () => {
      setErrorMsg(undefined);
      const answer = await readGuestTicket(key);
      if (answer.ok) {
        // The path carries only the id, so the PIN must be stored before the page changes.
        keepGuestKey(key);
        void navigate(`/support/guest-chat/${key.id}`);
      } else {
        // `locked` is optional, so a refusal without it reads as a wrong id or PIN.
        setErrorMsg(t(`support.guestAccess.${answer.locked ? 'locked' : 'errorInvalid'}`));
      }
    });
  }

  return (
    <form onSubmit={onAccessSubmit} className="flex flex-col gap-4">
      <ErrorBox message={errorMsg} />
      <TextInput
        name="ticketId"
        label={t('support.guestAccess.ticketIdLabel')}
        placeholder={t('support.guestAccess.idPlaceholder')}
        value={typed.id}
        onChange={(event) => onChange({ id: event.target.value })}
        autoCapitalize="none"
        spellCheck={false}
        required
      />
      <TextInput
        name="pin"
        label={t('support.guestAccess.pinLabel')}
        placeholder={t('support.guestAccess.pinPlaceholder')}
        value={typed.pin}
        onChange={(event) => onChange({ pin: event.target.value })}
        maxLength={PIN_LENGTH}
        autoComplete="off"
        autoCapitalize="characters"
        spellCheck={false}
        required
        className="text-center font-mono tracking-[0.25em] uppercase placeholder:normal-case"
      />
      <button
        type="button"
        onClick={onOpenRecovery}
        className="-my-3 min-h-11 self-end rounded-lg text-sm font-semibold text-primary hover:underline"
      >
        {t('support.guestAccess.forgotPin')}
      </button>
      <PrimaryButton
        type="submit"
        icon="login"
        disabled={!typed.id || !typed.pin}
        loading={isRunning}
        loadingText={t('support.guestAccess.verifying')}
      >
        {t('support.guestAccess.accessBtn')}
      </PrimaryButton>
    </form>
  );
}
