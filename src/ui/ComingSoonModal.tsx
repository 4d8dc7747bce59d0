/*
 * Shows a short notice that something isn't available yet, with two buttons that both do nothing
 * but close it. The caller holds the open state: `onClose` has to set `isOpen` to false, or the
 * notice stays.
 */
import { useId } from 'react';
import { useTranslation } from '@/core/texts';
import { DialogFrame } from './dialog/DialogFrame';
import { Icon } from './Icon';
import { PrimaryButton } from './PrimaryButton';

interface ComingSoonModalProps {
  isOpen: boolean;
  onClose: () => void;
}

export function ComingSoonModal({ isOpen, onClose }: ComingSoonModalProps) {
  const { t } = useTranslation();
  // The frame refers to the heading and the message by ids built from this one, so the suffixes
  // must be the same in both places.
  const id = useId();
  // Stands after the hooks, since React needs the same hooks in the same order on every render,
  // open or closed.
  if (!isOpen) return null;
  return (
    <DialogFrame onClose={onClose} labelledBy={`${id}-title`} describedBy={`${id}-message`}>
      <button
        type="button"
        onClick={onClose}
        aria-label={t('common.close')}
        className="absolute top-3 right-3 flex size-11 items-center justify-center rounded-full text-on-surface-variant transition-colors hover:bg-surface-container-high"
      >
        <Icon name="close" />
      </button>
      <div className="flex flex-col items-center px-6 pt-8 pb-6 text-center">
        <span className="mb-4 flex size-16 items-center justify-center rounded-2xl bg-primary/15 text-primary">
          <Icon name="construction" size={32} />
        </span>
        <h2 id={`${id}-title`} className="text-xl font-bold">
          {t('comingSoon.title')}
        </h2>
        <p id={`${id}-message`} className="mt-2 mb-6 text-on-surface-variant">
          {t('comingSoon.message')}
        </p>
        <PrimaryButton onClick={onClose}>Ok</PrimaryButton>
      </div>
    </DialogFrame>
  );
}
