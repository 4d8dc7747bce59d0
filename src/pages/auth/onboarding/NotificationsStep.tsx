/*
 * Asks whether the device may show notifications and stores the answer locally. Allowing asks for
 * permission, starts the push service and then goes on; declining goes on at once. Both ways lead
 * to the next step, so the wizard doesn't depend on the answer.
 */
import { writeLocal } from '@/core/device/localValues';
import { NotificationService } from '@/core/notices';
import { PUSH_ENABLED_KEY, pushService } from '@/core/push';
import { useTranslation } from '@/core/texts';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { useRunOnce } from '@/ui/useRunOnce';
import { WizardStep } from './WizardStep';

interface NotificationsStepProps {
  onNext: () => void;
  onBack: () => void;
  onSkip: () => void;
}

/**
 * Stores the choice first, then asks for permission, and starts push last, once that request has
 * been answered. An error in either call rejects the promise and skips what follows it.
 */
async function allowNotifications() {
  writeLocal(PUSH_ENABLED_KEY, 'true');
  await NotificationService.requestPermissions();
  await pushService.init(false);
}

export function NotificationsStep({ onNext, ...ways }: NotificationsStepProps) {
  const { t } = useTranslation();
  // onNext is also handed to the hook, in the place where the sign-up page puts its error
  // handling, so trouble with notifications doesn't hold the user here.
  const { run, isRunning } = useRunOnce(onNext);
  // Writes an explicit 'false' instead of leaving the key unset, and asks the system for nothing.
  const refuse = () => {
    writeLocal(PUSH_ENABLED_KEY, 'false');
    onNext();
  };
  return (
    <WizardStep
      {...ways}
      progress={t('onboarding.notificationsStep')}
      icon="notifications_active"
      title={t('onboarding.stayUpdated')}
      text={t('onboarding.notificationDesc')}
      footer={
        <>
          <PrimaryButton
            icon="notifications_active"
            loading={isRunning}
            onClick={() => void run(() => allowNotifications().then(onNext))}
          >
            {t('onboarding.allowNotifications')}
          </PrimaryButton>
          <PrimaryButton variant="secondary" onClick={refuse}>
            {t('onboarding.later')}
          </PrimaryButton>
        </>
      }
    >
      <p className="rounded-2xl bg-surface-container p-4 text-sm text-on-surface-variant">
        {t('onboarding.notificationNoteStart')}
        <strong>{t('onboarding.notificationNoteBold')}</strong>
        {t('onboarding.notificationNoteEnd')}
      </p>
    </WizardStep>
  );
}
