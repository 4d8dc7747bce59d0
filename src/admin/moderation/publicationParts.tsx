/*
 * Holds the counts and the decision buttons that the queue rows and the review sheet share, so
 * that both places show the same figures and offer the same actions; neither part keeps state or
 * sends anything.
 */
import { useTranslation } from '@/core/texts';
import type { Moderation, PublicRecipe } from '@/modules/recipes';
import { IconButton } from '@/ui/IconButton';
import { PillButton } from '@/ui/PillButton';
import { Chip } from '../shared/tones';

/**
 * Likes and saves are shown even at zero, reports only above it: with 0 reports there are two
 * chips, with 3 a third one in the error tone. The comparison also matters for React, which would
 * print a bare 0 if the count itself stood before the &&.
 */
export function PublicationCounts({ pub }: { pub: PublicRecipe }) {
  const { t } = useTranslation();
  return (
    <>
      <Chip>♥ {pub.likes_count}</Chip>
      <Chip>
        {t('admin.moderation.saved')} {pub.saved_count}
      </Chip>
      {pub.reports_count > 0 && (
        <Chip tone="error">
          {pub.reports_count} {t('admin.moderation.reports')}
        </Chip>
      )}
    </>
  );
}

/**
 * The label for removal is left to the caller, since the row and the review sheet word it
 * differently.
 */
interface ModerationButtonsProps {
  disabled: boolean;
  removeLabel: string;
  onAction: (action: Moderation['action']) => void;
}

/**
 * Reports 'remove' as directly as the other two actions; asking for confirmation is up to the
 * caller.
 */
export function ModerationButtons({ disabled, removeLabel, onAction }: ModerationButtonsProps) {
  const { t } = useTranslation();
  return (
    <div className="flex grow flex-wrap gap-2">
      <PillButton
        tone="success"
        icon="check"
        className="grow"
        disabled={disabled}
        onClick={() => onAction('approve')}
      >
        {t('admin.moderation.approve')}
      </PillButton>
      <PillButton
        tone="warning"
        icon="close"
        className="grow"
        disabled={disabled}
        onClick={() => onAction('reject')}
      >
        {t('admin.moderation.reject')}
      </PillButton>
      <IconButton
        icon="delete"
        variant="danger"
        label={removeLabel}
        disabled={disabled}
        onPress={() => onAction('remove')}
      />
    </div>
  );
}
