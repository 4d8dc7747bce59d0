import { useTranslation } from '@/core/texts';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { Sheet, SheetFooter } from '@/ui/Sheet';
import { TextArea } from '@/ui/TextArea';
import { TextInput } from '@/ui/TextInput';
import type { NewConversation } from '../data/conversationList';
import { isComplete, MAX_LENGTH, type NewSheetProps } from './form';

export function NewChatSheet(props: NewSheetProps<NewConversation>) {
  const { draft, set, isSending, onSubmit, onClose } = props;
  const { t } = useTranslation();
  return (
    <Sheet
      title={t('support.chats.newChatTitle')}
      subtitle={t('support.chats.newChatDesc')}
      onClose={onClose}
    >
      <TextInput
        label={t('support.chats.subject')}
        placeholder={t('support.tickets.subjectPlaceholder')}
        value={draft.subject}
        onChange={set('subject')}
        maxLength={MAX_LENGTH.subject}
        required
        autoFocus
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
      <TextArea
        label={t('support.chats.description')}
        placeholder={t('support.chats.descriptionPlaceholder')}
        value={draft.description}
        onChange={set('description')}
        maxLength={MAX_LENGTH.description}
        required
      />
      <SheetFooter>
        <PrimaryButton
          type="submit"
          icon="arrow_forward"
          loading={isSending}
          disabled={!isComplete(draft)}
          onClick={onSubmit}
        >
          {t('support.chats.startBtn')}
        </PrimaryButton>
      </SheetFooter>
    </Sheet>
  );
}
