/*
 * Shows one user's name, address and roles in a sheet for editing, and offers a password reset and
 * a suspension. The list's row is overlaid with a fresh read of the same account, and edits are
 * kept apart from both. Saving, resetting and suspending take the same path: the PIN gate, then a
 * `useWrite` wrapper with its own busy flag, then the call into the data layer and a message.
 * `mayManage` decides whether the fields, the saving and the suspension are open at all.
 */
import { useState } from 'react';
import { isDuplicateRow, RequestError } from '@/core/data';
import { useTranslation } from '@/core/texts';
import { ConfirmationModal } from '@/ui/ConfirmationModal';
import { Icon } from '@/ui/Icon';
import { PillButton } from '@/ui/PillButton';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { QueryError } from '@/ui/QueryError';
import { Sheet, SheetFooter, type SheetProps } from '@/ui/Sheet';
import { TextInput } from '@/ui/TextInput';
import { useFocusAfterRemoval } from '@/ui/useFocusAfterRemoval';
import { saveUser, sendPasswordReset, setSuspended, useAccount } from '../data/users';
import { useRequestPin } from '../pin/PinGate';
import { toViewer, type Viewer } from '../rules/tabs';
import { type ConsoleUser, mayManage, type Role } from '../rules/users';
import { showSuccess, showWarning, useWrite } from '../shared/feedback';
import { Chip, Notice } from '../shared/tones';
import { RoleList } from './RoleList';

interface ManageUserModalProps extends SheetProps {
  user: ConsoleUser;
  allRoles: Role[];
  viewer: Viewer;
}

export function ManageUserModal({ user, allRoles, viewer, onClose }: ManageUserModalProps) {
  const { t } = useTranslation();
  const requestPin = useRequestPin();
  const current = useAccount(user.id);
  // While there is no answer `current.data` is undefined and spreads to nothing, so the row's
  // values stand; afterwards the fresh ones win field by field.
  const account = { ...user, ...current.data };
  // The count falls from 1 to 0 when the error and its retry button leave the sheet. The heading's
  // tabIndex of -1 lets it take the focus by script without becoming a tab stop.
  const heading = useFocusAfterRemoval<HTMLHeadingElement>(current.isError ? 1 : 0);
  // Undefined until typed in, so that the fresh read fills the fields and never replaces typing.
  const [typedName, setName] = useState<string>();
  const [typedEmail, setEmail] = useState<string>();
  // Only the boxes that were touched, by role id. A missing id falls back to the account's own
  // roles: ticking one more role gives {id: true}, and unticking it again leaves {id: false}, not
  // an empty record.
  const [roles, setRoles] = useState<Record<string, boolean>>({});
  const [isAsking, setAsking] = useState(false);

  // An error that isn't a `RequestError` makes `code` false, and so ends in the general text like
  // any code other than 22023.
  const [save, isSaving] = useWrite('Error updating user:', (error) => {
    if (isDuplicateRow(error)) return t('adminPage.users.emailTaken');
    const code = error instanceof RequestError && error.code;
    return t(code === '22023' ? 'adminPage.users.emailInvalid' : 'admin.dashboard.updateError');
  });
  const [suspend, isSuspending] = useWrite(
    'Error updating suspension',
    t('admin.dashboard.statusErrorToast'),
  );
  const [reset, isResetting] = useWrite(
    'Error sending reset email',
    t('admin.dashboard.resetError'),
  );
  // One write at a time: while any of the three runs, the buttons for all of them and Cancel are
  // disabled.
  const isBusy = isSaving || isSuspending || isResetting;
  const isSelf = user.id === viewer.id;
  const isInReach = mayManage(viewer, account);
  const roleNames = account.roles.map(({ name }) => name);
  // An account whose roles `toViewer` accepts counts as staff: its address stays locked, even for
  // a viewer who may manage it.
  const isStaff = toViewer(user.id, roleNames) !== undefined;
  // Hands the write to the PIN gate instead of starting it, so nothing is marked busy before the
  // gate calls the action.
  const guarded = (action: () => void) => requestPin(t('admin.manageUser'), action);

  // A failed write throws out of here before the message and `onClose`, so the sheet stays open
  // with what was typed. An untouched name or address goes out as undefined, not as the value on
  // display.
  async function saveChanges() {
    if (isSelf && viewer.isSupportOnly)
      return showWarning(t('admin.dashboard.cannotRemoveSelfAdmin'));
    await saveUser(user.id, { full_name: typedName, email: typedEmail?.trim(), roles });
    showSuccess(t('admin.dashboard.userUpdated'));
    onClose();
  }

  // `account` belongs to the render that made this function, so after the await it still holds the
  // state before the change: true then means that the account has just been reactivated.
  async function toggleSuspension() {
    await setSuspended(user.id, !account.is_suspended);
    if (account.is_suspended) showSuccess(t('admin.dashboard.reactivatedToast'));
    else showSuccess(t('admin.dashboard.suspendedToast'), 'block');
    onClose();
  }

  // Leaves the sheet open, unlike the other two, so edits that aren't saved yet survive.
  async function resetPassword() {
    await sendPasswordReset(user.id, account.email ?? '');
    showSuccess(t('admin.dashboard.resetSent'), 'mail');
  }

  // Part of the text keys below: a suspended account needs reactivate, reactivateTitle and
  // reactivateDesc.
  const change = account.is_suspended ? 'reactivate' : 'suspend';
  return (
    <Sheet title={t('admin.dashboard.manageUser')} subtitle={account.email} onClose={onClose}>
      {/* Until it has been read again, the fields show what the list knew. */}
      {current.isError && <QueryError compact onRetry={() => void current.refetch()} />}
      {!isInReach && <Notice icon="lock">{t('adminPage.users.outOfReach')}</Notice>}
      <h3 ref={heading} tabIndex={-1} className="font-semibold outline-none">
        {t('admin.dashboard.basicInfo')}
      </h3>
      <TextInput
        label={t('admin.dashboard.fullName')}
        placeholder={t('admin.dashboard.namePlaceholder')}
        maxLength={200}
        autoComplete="off"
        disabled={!isInReach}
        value={typedName ?? account.full_name}
        onChange={(event) => setName(event.target.value)}
      />
      <TextInput
        type="email"
        label={
          <span className="flex flex-wrap items-center justify-between gap-x-2">
            {t('admin.dashboard.email')}
            {account.isConfirmed !== undefined && (
              <Chip tone={account.isConfirmed ? 'success' : 'error'}>
                {t(
                  account.isConfirmed
                    ? 'admin.dashboard.confirmed'
                    : 'admin.dashboard.notConfirmed',
                )}
              </Chip>
            )}
          </span>
        }
        hint={t(isStaff ? 'adminPage.users.staffEmail' : 'admin.dashboard.emailWarning')}
        autoComplete="off"
        disabled={!isInReach || isStaff}
        value={typedEmail ?? account.email ?? ''}
        onChange={(event) => setEmail(event.target.value)}
      />
      <RoleList
        roles={allRoles.filter(({ name }) => name !== 'owner' || viewer.isOwner)}
        isTicked={(id) => roles[id] ?? account.roles.some((held) => held.id === id)}
        onChange={(id, isOn) => setRoles({ ...roles, [id]: isOn })}
        isSelf={isSelf}
        disabled={!isInReach || viewer.isSupportOnly}
        hint={viewer.isSupportOnly ? t('adminPage.users.rolesLocked') : undefined}
      />
      <section className="space-y-3 rounded-2xl border border-error/40 p-4">
        <h3 className="flex items-center gap-2 font-semibold text-error">
          <Icon name="warning" size={20} />
          {t('admin.dashboard.dangerZone')}
        </h3>
        <div className="flex flex-wrap gap-2 *:grow">
          <PillButton
            tone="neutral"
            isBusy={isResetting}
            disabled={isBusy || !account.email}
            onClick={() => guarded(() => reset(resetPassword))}
          >
            {t('admin.dashboard.resetPassword')}
          </PillButton>
          <PillButton
            tone={account.is_suspended ? 'success' : 'error'}
            isBusy={isSuspending}
            disabled={isBusy || isSelf || !isInReach}
            title={isSelf ? t('admin.dashboard.cannotSuspendSelf') : undefined}
            onClick={() => setAsking(true)}
          >
            {t(`admin.dashboard.${change}`)}
          </PillButton>
        </div>
      </section>
      <SheetFooter>
        <PrimaryButton variant="secondary" disabled={isBusy} onClick={onClose}>
          {t('common.cancel')}
        </PrimaryButton>
        <PrimaryButton
          type="submit"
          className="whitespace-nowrap"
          loading={isSaving}
          disabled={isBusy || !isInReach}
          onClick={() => guarded(() => save(saveChanges))}
        >
          {t('common.saveChanges')}
        </PrimaryButton>
      </SheetFooter>
      <ConfirmationModal
        isOpen={isAsking}
        icon={account.is_suspended ? 'check_circle' : 'block'}
        isDestructive={!account.is_suspended}
        title={t(`admin.dashboard.${change}Title`)}
        message={t(`admin.dashboard.${change}Desc`)}
        confirmText={t(`admin.dashboard.${change}`)}
        onClose={() => setAsking(false)}
        onConfirm={() => {
          // The question closes before the PIN gate is called, so that it isn't left open behind
          // it, whatever becomes of the PIN.
          setAsking(false);
          guarded(() => suspend(toggleSuspension));
        }}
      />
    </Sheet>
  );
}
