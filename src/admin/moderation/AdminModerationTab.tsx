/*
 * Shows staff the pending and the reported publications, both loaded by one query, and sends their
 * decisions. A decision can come from a row or from the review sheet; both enter through
 * moderatePublication, which passes approve and reject on to moderate and holds a removal back
 * until the confirmation dialog is accepted. Two sheet states remember which publication is under
 * review and which one is waiting for that confirmation. Successful writes end with a toast and
 * close the review, and one shared busy flag disables the decision buttons across the page while a
 * write runs.
 */
import { useTranslation } from '@/core/texts';
import {
  type Moderation,
  type PublicRecipe,
  useModeratePublicRecipe,
  useModerationQueue,
} from '@/modules/recipes';
import { ConfirmationModal } from '@/ui/ConfirmationModal';
import { IconTile } from '@/ui/IconTile';
import { PillButton } from '@/ui/PillButton';
import { QueryError } from '@/ui/QueryError';
import { useSheet } from '@/ui/useSheet';
import { showSuccess, useWrite } from '../shared/feedback';
import { Card, Loading, RefreshButton, TabPage } from '../shared/layout';
import { Chip, TONES } from '../shared/tones';
import { PublicationReviewModal } from './PublicationReviewModal';
import { ModerationButtons, PublicationCounts } from './publicationParts';

/**
 * The keys are the action names, since moderate looks its toast up with TOASTS[action]; a new
 * action needs an entry here too. The const assertion keeps the values as literal text keys
 * instead of plain strings.
 */
const TOASTS = {
  approve: 'admin.moderation.approvedToast',
  reject: 'admin.moderation.rejectedToast',
  remove: 'admin.moderation.removedToast',
} as const;

export default function AdminModerationTab() {
  const { t } = useTranslation();
  const queue = useModerationQueue();
  const moderation = useModeratePublicRecipe();
  // This state and the next are independent, so asking about a removal from the review sheet
  // leaves that sheet mounted, and declining the question returns to it with the typed feedback
  // intact.
  const [reviewed, review, closeReview] = useSheet<PublicRecipe>();
  // The feedback is kept beside the publication because the removal is sent later, from the
  // confirmation dialog, which has no access to the text field in the review sheet. A removal
  // started from a row carries undefined.
  const [doomed, askToRemove, stopAsking] = useSheet<{ pub: PublicRecipe; feedback?: string }>();
  // A single writer serves rows, review sheet and confirmation, so isBusy says that some decision
  // is under way, not which one.
  const [write, isBusy] = useWrite('Error moderating recipe:', t('admin.moderation.errorToast'));

  // Sorts decisions by whether they need a second question: 'approve' and 'reject' are sent at
  // once, while 'remove' only fills the doomed state and sends nothing yet. It may refer to
  // moderate, declared further down, because it runs on a click, after the render has set both
  // constants.
  const moderatePublication = (
    pub: PublicRecipe,
    action: Moderation['action'],
    feedback?: string,
  ) => (action === 'remove' ? askToRemove({ pub, feedback }) : moderate(pub, action, feedback));

  // Sends one decision. The confirmation dialog calls this directly, because going through
  // moderatePublication with 'remove' would only ask the question again.
  const moderate = (pub: PublicRecipe, action: Moderation['action'], feedback?: string) =>
    write(async () => {
      // Awaited so that the toast and the closing follow a successful request only. If it rejects,
      // both are skipped and an open review sheet stays, still holding the feedback for another
      // try.
      await moderation.mutateAsync({ publicRecipeId: pub.id, action, feedback });
      showSuccess(t(TOASTS[action]), 'check');
      closeReview();
    });

  // Draws one card's rows, or the given sentence when there are none. The status argument is the
  // one a publication must have to get decision buttons in its row: in the reported card that is
  // 'approved', so a reported publication whose status is 'rejected' is still listed but can only
  // be viewed from there.
  const list = (pubs: PublicRecipe[], status: string, empty: string) =>
    pubs.length === 0 ? (
      <p className="py-4 text-center text-sm text-on-surface-variant">{empty}</p>
    ) : (
      <ul>
        {pubs.map((pub) => (
          <PublicationRow
            key={pub.id}
            pub={pub}
            isBusy={isBusy}
            onReview={() => review(pub)}
            onAction={
              pub.status === status ? (action) => moderatePublication(pub, action) : undefined
            }
          />
        ))}
      </ul>
    );

  // The data is undefined until the first load succeeds; the empty defaults only keep this line
  // from failing then, as the cards below are not drawn without data.
  const { pending = [], reported = [] } = queue.data ?? {};
  // A query paused for lack of a connection is neither in error nor loading, so without isPaused a
  // first visit offline would show a page with nothing under its title. The flag also hides lists
  // loaded earlier, so that the error and a possibly outdated queue don't appear together.
  const hasFailed = queue.isError || queue.isPaused;
  return (
    <TabPage
      title={t('admin.moderation.title')}
      subtitle={t('admin.moderation.subtitle')}
      action={<RefreshButton label={t('admin.status.refresh')} query={queue} />}
    >
      {hasFailed && (
        <QueryError
          message={t('admin.moderation.loadError')}
          onRetry={() => void queue.refetch()}
        />
      )}
      {queue.isLoading && <Loading />}
      {queue.data && !hasFailed && (
        <>
          <Card
            icon="hourglass_top"
            title={t('admin.moderation.pendingTitle')}
            action={<Chip tone="primary">{pending.length}</Chip>}
          >
            {list(pending, 'pending', t('admin.moderation.noPending'))}
          </Card>
          <Card
            icon="report"
            tone="error"
            title={t('admin.moderation.reportedTitle')}
            action={<Chip tone={reported.length > 0 ? 'error' : 'neutral'}>{reported.length}</Chip>}
          >
            {list(reported, 'approved', t('admin.moderation.noReported'))}
          </Card>
        </>
      )}
      {reviewed && (
        <PublicationReviewModal
          pub={reviewed}
          isSubmitting={isBusy}
          onAction={moderatePublication}
          onClose={closeReview}
        />
      )}
      {doomed && (
        <ConfirmationModal
          isOpen
          title={t('adminPage.moderation.askRemove', { title: doomed.pub.title })}
          message={t('adminPage.moderation.removedForGood')}
          onConfirm={() => {
            // The question closes before the request starts. Clearing the state doesn't disturb
            // the next line, because this handler still holds the doomed value of the render that
            // created it.
            stopAsking();
            moderate(doomed.pub, 'remove', doomed.feedback);
          }}
          onClose={stopAsking}
        />
      )}
    </TabPage>
  );
}

/**
 * Takes the busy flag and the callbacks from the tab, so a row holds no state about decisions.
 */
interface PublicationRowProps {
  pub: PublicRecipe;
  isBusy: boolean;
  onReview: () => void;
  /** Without it the row has no action buttons. */
  onAction?: (action: Moderation['action']) => void;
}

/**
 * Draws one publication, with an icon tile in place of a missing image. While a write runs only
 * the decision buttons are disabled; the view button keeps working, so staff can go on reading.
 */
function PublicationRow({ pub, isBusy, onReview, onAction }: PublicationRowProps) {
  const { t } = useTranslation();
  return (
    <li className="flex flex-wrap items-center gap-3 border-t border-outline-variant/60 py-3 last:pb-0">
      {pub.imageUrl ? (
        <img src={pub.imageUrl} alt="" loading="lazy" className="size-14 rounded-xl object-cover" />
      ) : (
        <IconTile icon="restaurant_menu" color={TONES.neutral} />
      )}
      <div className="min-w-0 flex-1 basis-44 space-y-1">
        <h4 className="truncate font-medium">{pub.title}</h4>
        <p className="truncate text-sm text-on-surface-variant">
          {pub.author_name} · {new Date(pub.created_at).toLocaleDateString()}
        </p>
        <div className="flex flex-wrap gap-1">
          <PublicationCounts pub={pub} />
        </div>
      </div>
      <div className="flex flex-wrap gap-2">
        <PillButton
          tone="neutral"
          icon="visibility"
          title={t('admin.moderation.reviewBtn')}
          onClick={onReview}
        >
          {t('adminPage.moderation.view')}
        </PillButton>
        {onAction && (
          <ModerationButtons
            disabled={isBusy}
            removeLabel={t('admin.moderation.remove')}
            onAction={onAction}
          />
        )}
      </div>
    </li>
  );
}
