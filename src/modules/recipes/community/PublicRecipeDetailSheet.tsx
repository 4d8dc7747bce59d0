/*
 * Shows one community recipe in a sheet, with buttons to like it, to copy it into the user's own
 * book and to report it. Two queries, the user's likes and the publications already copied, decide
 * how the first two buttons look and whether they can be used; if either can't be read, a retry
 * appears. A finished copy or report is confirmed by a toast, while errors go to the failure
 * notices. Reporting opens a further sheet, whose chosen reason is held by the detail sheet.
 */
import { useState } from 'react';
import { isDuplicateRow } from '@/core/data';
import { showToast } from '@/core/notices';
import { showFailure } from '@/core/notices/failure';
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { OptionPicker } from '@/ui/OptionPicker';
import { PillButton } from '@/ui/PillButton';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { paused } from '@/ui/paused';
import { QueryError } from '@/ui/QueryError';
import { Sheet, SheetFooter } from '@/ui/Sheet';
import { useRunOnce } from '@/ui/useRunOnce';
import { useSheet } from '@/ui/useSheet';
import {
  type ReportReason,
  useAddPublicRecipeToBook,
  useMyPublicLikes,
  useReportPublicRecipe,
  useSavedPublicIds,
  useTogglePublicLike,
} from '../data/community';
import { PhotoSheet } from '../detail/PhotoSheet';
import { RecipeBody, type RecipeTab } from '../detail/RecipeBody';
import { type PublicRecipe, translateDifficulty } from '../rules/recipeMapping';
import { showChangeFailed } from '../shared/failures';
import { bulleted } from '../shared/RecipeCard';

/**
 * The labels are text keys, translated when the sheet is drawn. The const assertion keeps the
 * values literal, so that they fit ReportReason.
 */
const REPORT_REASONS = [
  { value: 'spam', label: 'publicRecipes.reasonSpam', icon: 'campaign' },
  { value: 'inappropriate', label: 'publicRecipes.reasonInappropriate', icon: 'block' },
  { value: 'copyright', label: 'publicRecipes.reasonCopyright', icon: 'copyright' },
  { value: 'other', label: 'publicRecipes.reasonOther', icon: 'more_horiz' },
] as const;

interface PublicRecipeDetailSheetProps {
  recipe: PublicRecipe;
  onClose: () => void;
}

export function PublicRecipeDetailSheet({ recipe, onClose }: PublicRecipeDetailSheetProps) {
  const { t } = useTranslation();
  const likes = useMyPublicLikes();
  const copies = useSavedPublicIds();
  // Undefined until it is known; the button waits for that.
  const isLiked = likes.data?.has(recipe.id);
  // Has three states. False leaves the add button usable, true pauses it with the check icon, and
  // undefined, while the copies are unknown, pauses it with the add icon. Comparing with false
  // instead of negating is what keeps the unknown state from offering a second copy.
  const isSaved = copies.data?.has(recipe.id);
  // Picks the queries that have no data and aren't loading, such as after a failed first read. One
  // that still has earlier data doesn't count, even if its latest refetch failed. The retry below
  // refetches just the queries picked here.
  const unread = [likes, copies].filter((query) => !query.data && !query.isLoading);
  const like = useTogglePublicLike();
  const add = useAddPublicRecipeToBook();
  const adding = useRunOnce((error) => showFailure(t('publicRecipes.addError'), error));
  const [tab, setTab] = useState<RecipeTab>('ingredients');
  // Kept here and not in ReportSheet, which is unmounted on closing: a reason chosen before a
  // cancel is still selected when the sheet opens again. Starting with a valid reason means there
  // is no empty choice to handle on sending.
  const [reason, setReason] = useState<ReportReason>('spam');
  const [isReporting, setReporting, closeReport] = useSheet();

  // A rejected mutation leaves before the toast and reaches the handler given to useRunOnce above.
  async function addToBook() {
    await add.mutateAsync(recipe);
    showToast({ message: t('publicRecipes.addedToast'), icon: 'check' });
  }

  // The heart follows the likes query, but the number beside it comes from the recipe prop, so it
  // changes only when the parent passes an updated recipe.
  return (
    <PhotoSheet recipe={recipe} onClose={onClose}>
      <div className="text-sm">
        <p className="font-semibold text-primary">
          {t('publicRecipes.byAuthor')} {recipe.author_name}
        </p>
        <p className="text-on-surface-variant">
          {bulleted(
            recipe.description,
            recipe.prep_time,
            translateDifficulty(t, recipe.difficulty),
          )}
        </p>
      </div>
      <div className="flex flex-wrap items-center justify-end gap-x-2 gap-y-1">
        <PrimaryButton
          variant="secondary"
          aria-pressed={isLiked}
          disabled={isLiked === undefined}
          onClick={() => like.mutateAsync(recipe.id).catch(showChangeFailed)}
          className="w-auto px-4 tabular-nums"
        >
          <Icon
            name="favorite"
            size={20}
            filled={isLiked}
            label={t('myPublications.metrics.likes')}
            className={isLiked ? 'text-rose-500' : ''}
          />
          {recipe.likes_count}
        </PrimaryButton>
        <PrimaryButton
          icon={isSaved ? 'check' : 'bookmark_add'}
          loading={adding.isRunning}
          onClick={() => void adding.run(addToBook)}
          {...paused(isSaved !== false)}
          className="flex-[1_1_11rem] px-4"
        >
          {t(isSaved ? 'publicRecipes.saved' : 'publicRecipes.addToBook')}
        </PrimaryButton>
        <PillButton tone="danger" icon="flag" onClick={() => setReporting(true)}>
          {t('publicRecipes.report')}
        </PillButton>
      </div>
      {unread.length > 0 && (
        <QueryError
          compact
          message={t('publicRecipes.buttonsUnread')}
          onRetry={() => unread.forEach((query) => void query.refetch())}
        />
      )}
      <RecipeBody recipe={recipe} tab={tab} onTabChange={setTab} />
      {isReporting && (
        <ReportSheet
          publicRecipeId={recipe.id}
          reason={reason}
          onReasonChange={setReason}
          onClose={closeReport}
        />
      )}
    </PhotoSheet>
  );
}

interface ReportSheetProps {
  publicRecipeId: string;
  reason: ReportReason;
  onReasonChange: (reason: ReportReason) => void;
  onClose: () => void;
}

function ReportSheet({ publicRecipeId, reason, onReasonChange, onClose }: ReportSheetProps) {
  const { t } = useTranslation();
  const report = useReportPublicRecipe();
  // A duplicate row means that this user has reported the recipe before, so it gets its own
  // message instead of the general error.
  const { run, isRunning } = useRunOnce((error) =>
    showFailure(
      t(`publicRecipes.${isDuplicateRow(error) ? 'alreadyReported' : 'reportError'}`),
      error,
    ),
  );

  // The sheet closes whether the report succeeds or fails, since finally runs in both cases and
  // then passes the outcome on. After a rejection the toast is skipped and the handler above shows
  // the message, with the sheet already told to close.
  async function send() {
    await report.mutateAsync({ publicRecipeId, reason }).finally(onClose);
    showToast({ message: t('publicRecipes.reportSent'), icon: 'check' });
  }

  // Spreading the option first and setting label after it replaces the text key with its
  // translation, while value and icon stay as they are.
  return (
    <Sheet title={t('publicRecipes.reportTitle')} onClose={onClose}>
      <OptionPicker
        variant="cards"
        label={t('publicRecipes.reportDesc')}
        options={REPORT_REASONS.map((option) => ({ ...option, label: t(option.label) }))}
        value={reason}
        onChange={onReasonChange}
      />
      <SheetFooter>
        <PrimaryButton variant="secondary" onClick={onClose}>
          {t('common.cancel')}
        </PrimaryButton>
        <PrimaryButton
          type="submit"
          icon="flag"
          loading={isRunning}
          onClick={() => void run(send)}
          className="bg-error text-on-error shadow-error/25"
        >
          {t('publicRecipes.report')}
        </PrimaryButton>
      </SheetFooter>
    </Sheet>
  );
}
