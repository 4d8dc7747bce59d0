/*
 * Shows the form for a support ticket: the shared text fields plus a category and a contact email.
 * Edits go through `set` into the caller's draft, and the caller's `onSubmit` does the sending.
 * The button passes two checks first: the draft has no blank value, then the browser accepts the
 * form.
 */
import { useTranslation } from '@/core/texts';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { Select } from '@/ui/Select';
import { Sheet, SheetFooter } from '@/ui/Sheet';
import { TextInput } from '@/ui/TextInput';
import type { NewTicket } from '../data/conversationList';
import { TICKET_CATEGORIES } from '../rules/conversations';
import { DescriptionField, NameField, SubjectField } from './fields';
import { isComplete, MAX_LENGTH, type NewSheetProps } from './form';

/**
 * The two checks catch different things. With 'abc' as the email, `isComplete` is satisfied and
 * the button is enabled, but `reportValidity` returns false, shows the browser's message and
 * `onSubmit` isn't called.
 */
export function NewTicketSheet(props: NewSheetProps<NewTicket>) {
  // `set` is used in two ways: with an object of changes, or with a field name to get a change
  // handler.
  const { draft, set, isSending, onSubmit, onClose } = props;
  const { t } = useTranslation();
  return (
    <Sheet
      closesUnasked
      title={t('support.tickets.sendTitle')}
      subtitle={t('support.tickets.sendDesc')}
      onClose={onClose}
    >
      <SubjectField texts="tickets" draft={draft} set={set} />
      <DescriptionField texts="tickets" draft={draft} set={set} />
      <NameField draft={draft} set={set} />
      <Select
        label={t('support.tickets.category')}
        options={TICKET_CATEGORIES.map(({ value, label }) => ({ value, label: t(label) }))}
        value={draft.category}
        onChange={(category) => set({ category })}
      />
      <TextInput
        type="email"
        label={t('support.tickets.email')}
        placeholder={t('support.tickets.emailPlaceholder')}
        value={draft.contact_email}
        onChange={set('contact_email')}
        maxLength={MAX_LENGTH.email}
        autoComplete="email"
        required
      />
      <SheetFooter>
        <PrimaryButton
          type="submit"
          icon="arrow_forward"
          loading={isSending}
          disabled={!isComplete(draft)}
          // A sheet's form doesn't validate by itself.
          onClick={(event) => event.currentTarget.form?.reportValidity() && onSubmit()}
        >
          {t('support.tickets.sendBtn')}
        </PrimaryButton>
      </SheetFooter>
    </Sheet>
  );
}
