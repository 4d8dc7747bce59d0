/*
 * Shows the switch for cycle tracking and decides what a flip of it does. Turning it on before the
 * cycle is set up opens the onboarding and writes nothing; any other flip is stored and then
 * confirmed with a toast. The switch shows the stored setting and not the tap, so opening the
 * onboarding does not turn it on.
 */
import { showToast } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { SettingsCard } from '@/ui/SettingsCard';
import { SettingsSwitch } from '@/ui/SettingsSwitch';
import { useRunOnce } from '@/ui/useRunOnce';
import { useSheet } from '@/ui/useSheet';
import { isCycleSetUp, useMenstrualSettings, useUpsertMenstrualSettings } from '../data/cycle';
import { MenstrualOnboardingModal } from '../editors/MenstrualOnboardingModal';
import { reportFailure } from '../feedback';

export function CycleSection() {
  const { t } = useTranslation();
  const settings = useMenstrualSettings().data;
  const upsert = useUpsertMenstrualSettings();
  const [isSettingUp = false, openSetUp, closeSetUp] = useSheet();
  const { run } = useRunOnce(reportFailure);

  const change = async (isOn: boolean) => {
    if (isOn && !isCycleSetUp(settings)) return openSetUp(true);
    // Awaited so that a failed write rejects here and skips the toast; the rejection goes to run,
    // which was given reportFailure.
    await upsert.mutateAsync({ is_enabled: isOn });
    showToast({ message: t(`selfcareSettings.cycle.${isOn ? 'on' : 'off'}`), icon: 'favorite' });
  };

  return (
    <>
      <SettingsCard title={t('selfcareSettings.cycle.title')}>
        <SettingsSwitch
          icon="favorite"
          title={t('selfcareSettings.cycle.tracking')}
          description={t('selfcareSettings.cycle.trackingDesc')}
          checked={settings?.is_enabled ?? false}
          onChange={(isOn) => void run(() => change(isOn))}
        />
      </SettingsCard>
      <MenstrualOnboardingModal isOpen={isSettingUp} onClose={closeSetUp} />
    </>
  );
}
