/*
 * Switches cycle tracking on and off. The stored `is_enabled` is what the toggle shows, so it
 * moves only with the settings, not with the press. Switching on for the first time goes through
 * the onboarding modal, while later changes are written directly by `upsert`.
 */
import { showFailure } from '@/core/notices/failure';
import { showToast } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import {
  isCycleSetUp,
  MenstrualOnboardingModal,
  useMenstrualSettings,
  useUpsertMenstrualSettings,
} from '@/modules/selfcare';
import { SettingsCard, SettingsRow } from '@/ui/SettingsCard';
import { Toggle } from '@/ui/Toggle';
import { useRunOnce } from '@/ui/useRunOnce';
import { useSheet } from '@/ui/useSheet';

export function CycleSection() {
  const { t } = useTranslation();
  const { data: settings } = useMenstrualSettings();
  const upsert = useUpsertMenstrualSettings();
  const [isSettingUp = false, openSetUp, closeSetUp] = useSheet();
  // Failures of `toggle` end up here, as the toggle's handler doesn't wait for the promise.
  const { run } = useRunOnce((error) => showFailure(t('menstrual.setupFailed'), error));

  const toggle = async (isOn: boolean) => {
    // Nothing is stored or announced yet: closing the modal unfinished leaves the settings as they
    // were.
    if (isOn && !isCycleSetUp(settings)) return openSetUp(true);
    await upsert.mutateAsync({ is_enabled: isOn });
    const message = t(isOn ? 'calendarSettings.cycleOn' : 'calendarSettings.cycleOff');
    showToast({ message, icon: 'favorite' });
  };

  return (
    <SettingsCard>
      <SettingsRow
        title={t('calendarSettings.cycleTitle')}
        description={t('calendarSettings.cycleDesc')}
      >
        <Toggle
          ariaLabel={t('calendarSettings.cycleTitle')}
          // Until the row is known, the set-up could store its defaults over it.
          disabled={settings === undefined}
          checked={settings?.is_enabled ?? false}
          onChange={(isOn) => void run(() => toggle(isOn))}
        />
      </SettingsRow>
      <MenstrualOnboardingModal isOpen={isSettingUp} onClose={closeSetUp} />
    </SettingsCard>
  );
}
