/*
 * Provides the text fields that the chat and ticket sheets share. Each field shows a value from
 * the draft and reports an edit as a change to that one property, leaving the merge to the
 * caller's `set`. Length limits come from `MAX_LENGTH`.
 */
import { useTranslation } from '@/core/texts';
import { TextArea } from '@/ui/TextArea';
import { TextInput } from '@/ui/TextInput';
import type { NewConversation } from '../data/conversationList';
import { MAX_LENGTH } from './form';

interface FieldProps {
  /**
   * Picks the branch of the catalogue: 'chats' makes the label key `support.chats.subject`.
   */
  texts: 'chats' | 'tickets';
  draft: NewConversation;
  /**
   * Takes a partial change, so a ticket's larger draft can use these fields too.
   */
  set: (changes: Partial<NewConversation>) => void;
}

/**
 * Takes the focus when it appears, so a sheet should hold just one.
 */
export function SubjectField({ texts, draft, set }: FieldProps) {
  const { t } = useTranslation();
  return (
    <TextInput
      label={t(`support.${texts}.subject`)}
      placeholder={t('support.tickets.subjectPlaceholder')}
      value={draft.subject}
      onChange={({ target }) => set({ subject: target.value })}
      maxLength={MAX_LENGTH.subject}
      required
      autoFocus
    />
  );
}

export function NameField({ draft, set }: Omit<FieldProps, 'texts'>) {
  const { t } = useTranslation();
  return (
    <TextInput
      label={t('support.tickets.fullName')}
      placeholder={t('support.tickets.namePlaceholder')}
      value={draft.contact_name}
      onChange={({ target }) => set({ contact_name: target.value })}
      maxLength={MAX_LENGTH.name}
      autoComplete="name"
      required
    />
  );
}

export function DescriptionField({ texts, draft, set }: FieldProps) {
  const { t } = useTranslation();
  return (
    <TextArea
      label={t(`support.${texts}.description`)}
      placeholder={t(`support.${texts}.descriptionPlaceholder`)}
      value={draft.description}
      onChange={({ target }) => set({ description: target.value })}
      maxLength={MAX_LENGTH.description}
      required
    />
  );
}
