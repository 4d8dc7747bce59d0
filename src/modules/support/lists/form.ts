import { showError } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import type { useDraft } from '@/ui/useDraft';
import { useRunOnce } from '@/ui/useRunOnce';
import { isOpenLimit } from '../rules/conversations';

/** What the database takes. */
export const MAX_LENGTH = { subject: 100, name: 200, email: 254, description: 10_000 };

/** The page keeps the draft and the running request, so that both outlast a closed sheet. */
export interface NewSheetProps<Draft extends object> {
  draft: Draft;
  set: ReturnType<typeof useDraft<Draft>>[1];
  isSending: boolean;
  onSubmit: () => void;
  onClose: () => void;
}

export const trimmed = <Draft extends object>(draft: Draft) =>
  Object.fromEntries(Object.entries(draft).map(([field, text]) => [field, text.trim()])) as Draft;

export const isComplete = (draft: object) => Object.values(draft).every((text) => text.trim());

/** Runs one creation at a time and says why it failed. */
export function useCreation(texts: 'chats' | 'tickets') {
  const { t } = useTranslation();
  return useRunOnce((error) => {
    if (isOpenLimit(error)) showError(t(`support.${texts}.limitError`), { icon: 'warning' });
    else showError(t(`support.${texts}.createError`));
  });
}
