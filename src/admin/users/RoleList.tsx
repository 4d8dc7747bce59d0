/*
 * Draws one checkbox for each role and reports changes to the caller, who keeps the state. On each
 * render a box shows what `isTicked` says, so a change that isn't passed on leaves it as it was.
 * The fieldset's `disabled` locks all the boxes at once.
 */
import { useTranslation } from '@/core/texts';
import { Checkbox } from '@/ui/Checkbox';
import { Icon } from '@/ui/Icon';
import type { Role } from '../rules/users';
import { showStaffError } from '../shared/feedback';

interface RoleListProps {
  roles: Role[];
  isTicked: (id: string) => boolean;
  onChange: (id: string, isOn: boolean) => void;
  /** The account is the viewer's own, who must not lock themselves out. */
  isSelf: boolean;
  disabled: boolean;
  hint?: string;
}

export function RoleList({ roles, isTicked, onChange, isSelf, disabled, hint }: RoleListProps) {
  const { t } = useTranslation();

  function tick({ id, name }: Role, isOn: boolean) {
    // Ticking is always passed on, and so is unticking a role such as support. Only giving up
    // one's own admin or owner role ends in an error message.
    if (!isOn && isSelf && (name === 'admin' || name === 'owner')) {
      showStaffError(t('admin.dashboard.cannotRemoveSelfAdmin'));
    } else onChange(id, isOn);
  }

  return (
    <fieldset disabled={disabled} className="space-y-1">
      <legend className="mb-2 font-semibold">{t('admin.dashboard.roles')}</legend>
      {roles.map((role) => {
        const isOwner = role.name === 'owner';
        const tint = isOwner ? 'has-checked:bg-amber-500/10' : 'has-checked:bg-primary/10';
        return (
          <Checkbox
            key={role.id}
            checked={isTicked(role.id)}
            onChange={(isOn) => tick(role, isOn)}
            className={`flex-row-reverse rounded-xl px-3 ${tint}`}
          >
            <span className="flex-1 font-medium text-on-surface first-letter:uppercase">
              {isOwner
                ? t('adminPage.users.owner')
                : t(`adminPage.users.roles.${role.name as 'admin'}`, role.name)}
            </span>
            {isOwner && <Icon name="workspace_premium" size={20} className="text-amber-500" />}
          </Checkbox>
        );
      })}
      {hint && <p className="text-sm text-on-surface-variant">{hint}</p>}
    </fieldset>
  );
}
