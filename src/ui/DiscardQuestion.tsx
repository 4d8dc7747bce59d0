/*
 * Fills the confirmation dialog with the texts for discarding; it is open as long as it is
 * mounted, and the cancel button, which keeps the entries, leads to `onClose` just as closing
 * does.
 */
import { useTranslation } from '@/core/texts';
import { ConfirmationModal } from './ConfirmationModal';

interface DiscardQuestionProps {
  onDiscard: () => void;
  onClose: () => void;
}

/** Asks before a sheet closes over what was entered in it. */
export function DiscardQuestion({ onDiscard, onClose }: DiscardQuestionProps) {
  const { t } = useTranslation();
  return (
    <ConfirmationModal
      isOpen
      icon="edit_off"
      title={t('common.discard.title')}
      message={t('common.discard.message')}
      confirmText={t('common.discard.confirm')}
      cancelText={t('common.discard.keep')}
      onConfirm={onDiscard}
      onClose={onClose}
    />
  );
}
