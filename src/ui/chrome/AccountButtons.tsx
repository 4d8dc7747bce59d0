/*
 * Offers two ways out of the session. Switching accounts runs on the press, whereas `signOut` is
 * handed to `confirmLogout` and not called here. The `modal` of the same hook has to be rendered
 * along with the buttons, since this component is what puts it on the page.
 */
import { signOut, switchAccount } from '@/core/auth/signOut';
import { useTranslation } from '@/core/texts';
import { Icon } from '../Icon';
import { PrimaryButton } from '../PrimaryButton';
import { useLogoutGuard } from './useLogoutGuard';

export function AccountButtons() {
  const { t } = useTranslation();
  const { confirmLogout, modal } = useLogoutGuard();
  return (
    <div className="grid grid-cols-[repeat(auto-fit,minmax(min(10rem,100%),1fr))] gap-3 *:px-2! *:text-sm *:whitespace-nowrap">
      <PrimaryButton variant="secondary" onClick={switchAccount}>
        <Icon name="switch_account" size={20} />
        {t('settings.switchAccount')}
      </PrimaryButton>
      <PrimaryButton
        variant="secondary"
        className="text-error!"
        onClick={() => confirmLogout(signOut)}
      >
        <Icon name="logout" size={20} />
        {t('settings.logout')}
      </PrimaryButton>
      {modal}
    </div>
  );
}
