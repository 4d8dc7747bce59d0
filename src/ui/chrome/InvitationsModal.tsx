/*
 * Shows the pending invitations to collaborate in a sheet and sends the answer to each. The list
 * comes from a query, and one mutation serves all the cards, so an answer under way blocks every
 * button. A card knows nothing of the request: it moves the focus to a lasting place and reports
 * the choice upwards. Failures end in a toast, with the detail in the console.
 */
import type { MouseEvent } from 'react';
import { showError } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { Icon } from '../Icon';
import { Sheet } from '../Sheet';
import { Spinner } from '../Spinner';
import { UserAvatar } from '../UserAvatar';
import {
  type CollaborationInvite,
  Refused,
  usePendingInvites,
  useRespondToInvite,
} from './invitations';

interface InvitationsModalProps {
  isOpen: boolean;
  onClose: () => void;
}

/**
 * The inner component is mounted only while open, so its hooks don't run for a closed sheet and
 * the state of an earlier answer is gone at the next opening.
 */
export function InvitationsModal({ isOpen, onClose }: InvitationsModalProps) {
  return isOpen ? <Invitations onClose={onClose} /> : null;
}

function Invitations({ onClose }: { onClose: () => void }) {
  const { t } = useTranslation();
  // Until there is data the list is an empty array, so its length can be read at once. An empty
  // list alone doesn't mean that nothing is pending, which is why the empty state below also waits
  // for isLoading.
  const { data: invites = [], isLoading } = usePendingInvites();
  // Shared by the whole list: its isPending goes to each card, so a second answer can't be pressed
  // while the first is on its way.
  const respond = useRespondToInvite();

  // Removes no card itself. A card leaves when the query's data no longer holds its invitation.
  const answer = (inviteId: string, action: 'accept' | 'reject') =>
    respond.mutate(
      { inviteId, action },
      {
        onError: (error) => {
          console.error('Error responding to invite:', error);
          // The message of a Refused error is shown to the user as it is; any other error gets a
          // general text, and its own wording goes only to the console.
          showError(
            error instanceof Refused ? error.message : t('collaboration.errors.answerFailed'),
          );
        },
      },
    );
  // One invitation takes the singular text, three take the other with n as 3. With none this is
  // worked out but not used, as the subtitle then has its own text.
  const pending = t(
    invites.length === 1 ? 'collaboration.pendingOne' : 'collaboration.pendingCount',
    { n: invites.length },
  );

  return (
    <Sheet
      title={
        <span className="flex items-center gap-3">
          <Icon name="group_add" className="text-primary" />
          {t('collaboration.pendingTitle')}
        </span>
      }
      subtitle={invites.length > 0 ? pending : t('collaboration.noPending')}
      onClose={onClose}
    >
      {isLoading && <Spinner size="lg" className="mx-auto my-12" />}
      {!isLoading && invites.length === 0 && (
        <div className="flex flex-col items-center gap-4 px-4 py-8 text-center text-on-surface-variant">
          <span className="flex size-16 items-center justify-center rounded-2xl bg-primary/10 text-primary">
            <Icon name="mark_email_read" size={32} />
          </span>
          {t('collaboration.emptyState')}
        </div>
      )}
      {invites.length > 0 && (
        <ul className="flex flex-col gap-3">
          {invites.map((invite) => (
            <InvitationCard
              key={invite.id}
              invite={invite}
              isBusy={respond.isPending}
              onAnswer={(action) => answer(invite.id, action)}
            />
          ))}
        </ul>
      )}
    </Sheet>
  );
}

interface InvitationCardProps {
  invite: CollaborationInvite;
  /**
   * True while any invitation is being answered, not just this one.
   */
  isBusy: boolean;
  onAnswer: (action: 'accept' | 'reject') => void;
}

/**
 * The sender may be missing: the name then falls back to a general text, as it does for an empty
 * one, and the username is left out. Any type other than 'academic_project' is described as a
 * routine.
 */
function InvitationCard({ invite, isBusy, onAnswer }: InvitationCardProps) {
  const { t } = useTranslation();
  const { sender, title, type } = invite;
  // Takes the action first and returns the click handler, so press('reject') in the markup only
  // builds a function. The focus goes to the surrounding element with the dialog role; if there is
  // none, that step is skipped and the answer still goes out.
  const press = (action: 'accept' | 'reject') => (event: MouseEvent) => {
    // The button is disabled now and gone with its card in a moment: either would drop the focus.
    event.currentTarget.closest<HTMLElement>('[role=dialog]')?.focus();
    // Comes after the focus has moved, since the answer is what leads to the disabled button.
    onAnswer(action);
  };
  // Common to both answers. The press effect hangs on enabled, so a blocked button fades but
  // doesn't react.
  const button =
    'flex min-h-11 flex-1 items-center justify-center gap-2 rounded-full px-4 font-semibold transition enabled:active:scale-[0.98] disabled:opacity-50';
  return (
    <li className="rounded-2xl border border-outline-variant/60 bg-surface-container-low p-4">
      <div className="flex gap-3">
        <UserAvatar user={sender} size={44} />
        <div className="min-w-0 flex-1 wrap-anywhere">
          <p className="font-semibold">
            {sender?.full_name || t('collaboration.someone')}
            {sender?.username && (
              <span className="ml-2 text-sm font-normal text-on-surface-variant">
                @{sender.username}
              </span>
            )}
          </p>
          <p className="text-sm">
            {t('collaboration.invitedYouTo')}: <strong>{title}</strong>
          </p>
          <p className="mt-1 text-sm text-on-surface-variant">
            {t(
              type === 'academic_project'
                ? 'collaboration.academicProject'
                : 'collaboration.routine',
            )}
          </p>
        </div>
      </div>
      <div className="mt-4 flex flex-wrap gap-3">
        <button
          type="button"
          disabled={isBusy}
          onClick={press('reject')}
          className={`${button} border border-outline-variant enabled:hover:bg-surface-container-high`}
        >
          {t('collaboration.reject')}
        </button>
        <button
          type="button"
          disabled={isBusy}
          onClick={press('accept')}
          className={`${button} bg-primary text-on-primary enabled:hover:brightness-110`}
        >
          <Icon name="check" size={20} />
          {t('collaboration.accept')}
        </button>
      </div>
    </li>
  );
}
