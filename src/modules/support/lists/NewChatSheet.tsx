/*
 * Shows the form for starting a live chat. The fields write into a draft that the caller owns, and
 * the footer button hands over to the caller's `onSubmit`, so nothing is sent from here.
 */
import { useTranslation } from '@/core/texts';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { Sheet, SheetFooter } from '@/ui/Sheet';
import type { NewConversation } from '../data/conversationList';
import { DescriptionField, NameField, SubjectField } from './fields';
import { isComplete, type NewSheetProps } from './form';

/**
 * `isComplete` trims each value, so a subject of three spaces keeps the button disabled. That
 * covers the required fields without asking the browser to validate.
 */
export function NewChatSheet(props: NewSheetProps<NewConversation>) {
  const { draft, set, isSending, onSubmit, onClose } = props;
  const { t } = useTranslation();
  return (
    <Sheet
      closesUnasked
      title={t('support.chats.newChatTitle')}
      subtitle={t('support.chats.newChatDesc')}
      onClose={onClose}
    >
      <SubjectField texts="chats" draft={draft} set={set} />
      <NameField draft={draft} set={set} />
      <DescriptionField texts="chats" draft={draft} set={set} />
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
