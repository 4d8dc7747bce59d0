/*
 * Shows the user's own published recipes, filtered by status, with a sheet for the details of one.
 * `PublicationsSection` holds the chosen filter and the opened publication; a press on a row
 * passes that publication to `PublicationSheet`. The sheet can retract it, and reports back only
 * by calling `onClose`. Filtering happens on the loaded list, so changing the filter sends no
 * request from here.
 */
import { useState } from 'react';
import { showToast } from '@/core/notices';
import { showFailure } from '@/core/notices/failure';
import { useTranslation } from '@/core/texts';
import { FilterChip } from '@/ui/FilterChip';
import { Icon } from '@/ui/Icon';
import { QueryFallback } from '@/ui/ListState';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { SettingsCard } from '@/ui/SettingsCard';
import { Sheet } from '@/ui/Sheet';
import { useRunOnce } from '@/ui/useRunOnce';
import { useSheet } from '@/ui/useSheet';
import { useMyPublications, useRetractPublication } from '../data/publications';
import { IngredientList } from '../detail/RecipeBody';
import { isActive } from '../rules/publications';
import type { PublicRecipe } from '../rules/recipeMapping';
import { PublicationStatusChip } from '../shared/PublicationStatusChip';
import { RecipePhoto } from '../shared/RecipePhoto';

/**
 * Apart from "all", these ids must be keys of `STATUS_LABELS`, because the message for an empty
 * result looks its label up there.
 */
const FILTERS = ['all', 'approved', 'pending', 'rejected', 'removed'] as const;

const STATUS_LABELS = {
  pending: 'publicRecipes.statusPending',
  approved: 'publicRecipes.statusApproved',
  rejected: 'publicRecipes.statusRejected',
  removed: 'publicRecipes.statusRemoved',
} as const;

/**
 * Hands the chip a lookup instead of a finished text, so the chip decides which status is known
 * and asks for that label only.
 */
function Status({ status }: { status: string }) {
  const { t } = useTranslation();
  return <PublicationStatusChip status={status} labelOf={(known) => t(STATUS_LABELS[known])} />;
}

export function PublicationsSection() {
  const { t } = useTranslation();
  const publications = useMyPublications();
  const [filter, setFilter] = useState<(typeof FILTERS)[number]>('all');
  // Holds the whole publication and not just its id, so the sheet needs no lookup in the list, and
  // stays open if the filter changes.
  const [opened, open, close] = useSheet<PublicRecipe>();
  // Stays undefined until there is data, which brings up `QueryFallback`; an empty array means
  // loaded without a match and brings up the message instead. With two approved and one pending,
  // "rejected" gives an empty array. A status outside the filters appears under "all" only.
  const shown = publications.data?.filter(({ status }) => filter === 'all' || status === filter);

  return (
    <SettingsCard title={t('recipesSettings.myPublications')}>
      <div className="flex flex-wrap gap-2 p-4">
        {FILTERS.map((id) => (
          <FilterChip
            key={id}
            variant="primary"
            label={t(`myPublications.filters.${id}`)}
            active={id === filter}
            onPress={() => setFilter(id)}
          />
        ))}
      </div>
      {!shown && <QueryFallback query={publications} />}
      {shown?.length === 0 && (
        <p className="p-6 text-center text-sm text-on-surface-variant">
          {filter === 'all'
            ? t('publicRecipes.noPublications')
            : t('myPublications.noneWithStatus', { status: t(STATUS_LABELS[filter]) })}
        </p>
      )}
      {shown?.map((publication) => (
        <button
          key={publication.id}
          type="button"
          onClick={() => open(publication)}
          className="flex w-full items-center gap-3 px-4 py-3 text-left -outline-offset-2 transition-colors hover:bg-surface-container"
        >
          <RecipePhoto url={publication.imageUrl} iconSize={24} className="size-12 rounded-xl" />
          <span className="min-w-0 flex-1">
            <span className="line-clamp-2 font-medium break-words">{publication.title}</span>
            <span className="flex flex-wrap items-center gap-x-2 text-sm text-on-surface-variant">
              <Status status={publication.status} />♥ {publication.likes_count} ·{' '}
              {t('publicRecipes.savedCount')} {publication.saved_count}
            </span>
          </span>
          <Icon name="chevron_right" size={22} className="text-on-surface-variant" />
        </button>
      ))}
      {opened && <PublicationSheet publication={opened} onClose={close} />}
    </SettingsCard>
  );
}

/**
 * `onClose` is called by the sheet itself, by the close button and after a retraction has ended.
 */
interface PublicationSheetProps {
  publication: PublicRecipe;
  onClose: () => void;
}

function PublicationSheet({ publication, onClose }: PublicationSheetProps) {
  const { t } = useTranslation();
  const retract = useRetractPublication();
  // Receives the error that `retractPublication` lets through; `isRunning` keeps the retract
  // button in its loading state meanwhile.
  const { run, isRunning } = useRunOnce((error) =>
    showFailure(t('publicRecipes.retractError'), error),
  );
  const { title, status, imageUrl, ingredients, rejection_reason } = publication;

  // `finally` closes the sheet on success and failure alike, but passes a rejection on. A failed
  // retraction therefore skips the toast below and reaches the handler of `useRunOnce`.
  async function retractPublication() {
    await retract.mutateAsync(publication).finally(onClose);
    showToast({ message: t('publicRecipes.retractedToast'), icon: 'check' });
  }

  // The reason block depends on the status and not on the text, so a rejection with a missing or
  // empty reason still gets the block, with a substitute sentence. The retract button appears only
  // while `isActive` accepts the publication; closing is possible in either case.
  return (
    <Sheet title={title} subtitle={<Status status={status} />} onClose={onClose}>
      {imageUrl && <RecipePhoto url={imageUrl} className="h-44 rounded-2xl" />}
      {status === 'rejected' && (
        <div className="rounded-2xl bg-error/10 p-4 text-sm">
          <p className="flex items-center gap-1.5 font-semibold text-error">
            <Icon name="info" size={18} />
            {t('myPublications.sheet.reason')}
          </p>
          <p className="mt-1">{rejection_reason || t('myPublications.sheet.noReason')}</p>
        </div>
      )}
      <dl className="grid grid-cols-[1fr_auto] gap-2 rounded-2xl bg-surface-container p-4 text-sm">
        <dt>{t('myPublications.sheet.likes')}</dt>
        <dd className="text-right font-semibold">♥ {publication.likes_count}</dd>
        <dt>{t('myPublications.sheet.saved')}</dt>
        <dd className="text-right font-semibold">
          {t('myPublications.sheet.times', { n: publication.saved_count })}
        </dd>
      </dl>
      {ingredients.length > 0 && (
        <section>
          <h3 className="mb-3 font-semibold">{t('myPublications.sheet.ingredients')}</h3>
          <IngredientList ingredients={ingredients} />
        </section>
      )}
      <div data-footer className="flex flex-col gap-2">
        {isActive(publication) && (
          <PrimaryButton
            variant="secondary"
            icon="link_off"
            loading={isRunning}
            onClick={() => void run(retractPublication)}
            className="px-3 text-error"
          >
            {t('myPublications.sheet.retract')}
          </PrimaryButton>
        )}
        <PrimaryButton variant="secondary" onClick={onClose}>
          {t('common.close')}
        </PrimaryButton>
      </div>
    </Sheet>
  );
}
