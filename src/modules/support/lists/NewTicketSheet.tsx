import { useTranslation } from '@/core/texts';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { Select } from '@/ui/Select';
import { Sheet, SheetFooter } from '@/ui/Sheet';
import { TextArea } from '@/ui/TextArea';
import { TextInput } from '@/ui/TextInput';
import type { NewTicket } from '../data/conversationList';
import { TICKET_CATEGORIES } from '../rules/conversations';
import { isComplete, MAX_LENGTH, type NewSheetProps } from './form';

export function NewTicketSheet(props: NewSheetProps<NewTicket>) {
  const { draft, set, isSending, onSubmit, onClose } = props;
  const { t } = useTranslation();
  return (
    <Sheet
      title={t('support.tickets.sendTitle')}
      subtitle={t('support.tickets.sendDesc')}
      onClose={onClose}
    >
      <TextInput
        label={t('support.tickets.subject')}
        placeholder={t('support.tickets.subjectPlaceholder')}
        value={draft.subject}
        onChange={set('subject')}
        maxLength={MAX_LENGTH.subject}
        required
        autoFocus
      />
      <TextArea
        label={t('support.tickets.description')}
        placeholder={t('support.tickets.descriptionPlaceholder')}
        value={draft.description}
        onChange={set('description')}
        maxLength={MAX_LENGTH.description}
        required
      />
      <TextInput
        label={t('support.tickets.fullName')}
        placeholder={t('support.tickets.namePlaceholder')}
        value={draft.contact_name}
        onChange={set('contact_name')}
        maxLength={MAX_LENGTH.name}
        autoComplete="name"
        required
      />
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
