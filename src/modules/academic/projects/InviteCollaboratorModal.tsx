/*
 * Invites another user to a project by username. The typed text belongs to the parent and comes in
 * through `typed` and `onType`, while the open state of the suggestions and the last failure are
 * local. Typing and picking a suggestion both pass through `change`, which keeps these three in
 * step. Sending goes through `run`, which reports a failure to the callback given to `useRunOnce`;
 * after a success the text is cleared and the sheet closed.
 */
import { useState } from 'react';
import { sanitizeUsername, useUserSearch, validateUsername } from '@/core/auth/usernames';
import { RequestError } from '@/core/data';
import { isNetworkError } from '@/core/offline';
import { useTranslation } from '@/core/texts';
import { useSendCollaborationInvite } from '@/ui/chrome/invitations';
import { IconTile } from '@/ui/IconTile';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { Sheet, SheetFooter, type SheetProps } from '@/ui/Sheet';
import { TextInput } from '@/ui/TextInput';
import { useRunOnce } from '@/ui/useRunOnce';
import type { Project } from '../data/projects';
import { Suggestions, UserSuggestion } from './Suggestions';

interface InviteProps extends SheetProps {
  project: Project;
  /** Kept by the project's sheet, so that it outlasts this one. */
  typed: string;
  /**
   * Receives the raw text, or an empty string once the invitation has been sent.
   */
  onType: (handle: string) => void;
}

export function InviteCollaboratorModal({ project, typed, onType, onClose }: InviteProps) {
  const { t } = useTranslation();
  const invite = useSendCollaborationInvite();
  const [isSuggesting, setSuggesting] = useState(true);
  const [failure, setFailure] = useState('');
  // An invitation is addressed by username, so users without one are left out of the suggestions.
  const users = (useUserSearch(typed).data ?? []).filter((user) => user.username);
  const handle = sanitizeUsername(typed);
  // Checked on the cleaned handle, not on the raw text. The field shows the fault just when the
  // handle is not empty, so an untouched field carries no error, while the send button stays
  // disabled for any fault other than null.
  const fault = validateUsername(handle).error;

  // Picks the text for a failed invitation: a network error adds the hint about the connection, a
  // `RequestError` gets the general text alone, and any other `Error` shows its own message. A
  // thrown value that is no `Error` also falls back to the general text.
  const { run, isRunning } = useRunOnce((error) => {
    const failed = t('academicPage.invite.failed');
    if (isNetworkError(error)) setFailure(`${failed} ${t('common.controls.needsConnection')}`);
    else
      setFailure(
        error instanceof Error && !(error instanceof RequestError) ? error.message : failed,
      );
  });
  // An old failure no longer fits a changed name, so it is cleared here. `suggests` is true while
  // typing and false after a pick, which would otherwise leave the list open under the finished
  // name.
  const change = (text: string, suggests: boolean) => {
    onType(text);
    setSuggesting(suggests);
    setFailure('');
  };
  // The order matters: suggestions and the former failure go first, then the request is awaited.
  // If it rejects, the two last calls are skipped, so the sheet stays open and the name can be
  // corrected or sent again.
  const send = async () => {
    change(typed, false);
    await invite.mutateAsync({
      targetUsername: handle,
      type: 'academic_project',
      targetId: project.id,
      title: project.title,
    });
    onType('');
    onClose();
  };

  return (
    <Sheet
      closesUnasked
      title={t('collaboration.inviteTitle')}
      subtitle={t('collaboration.academicSubtitle')}
      onClose={onClose}
    >
      <TextInput
        autoFocus
        autoCapitalize="none"
        autoComplete="off"
        spellCheck={false}
        label={t('collaboration.usernameLabel')}
        placeholder={`@${t('academicPage.invite.placeholder')}`}
        error={failure || (handle && fault && t(fault))}
        value={typed}
        onChange={(event) => change(event.target.value, true)}
      />
      {isSuggesting && users.length > 0 && (
        <Suggestions>
          {users.map((user) => (
            <UserSuggestion
              key={user.id}
              user={user}
              onPress={() => change(user.username ?? '', false)}
            />
          ))}
        </Suggestions>
      )}
      <div className="flex items-center gap-3 rounded-2xl bg-surface-container p-3">
        <IconTile icon="folder_open" />
        <div className="min-w-0">
          <p className="text-xs text-on-surface-variant">{t('academicPage.invite.target')}</p>
          <p className="truncate font-medium">{project.title}</p>
        </div>
      </div>
      <SheetFooter>
        <PrimaryButton variant="secondary" onClick={onClose}>
          {t('common.cancel')}
        </PrimaryButton>
        <PrimaryButton
          type="submit"
          icon="send"
          className="min-w-fit"
          disabled={fault !== null}
          loading={isRunning}
          onClick={() => void run(send)}
        >
          {t('collaboration.sendInvite')}
        </PrimaryButton>
      </SheetFooter>
    </Sheet>
  );
}
