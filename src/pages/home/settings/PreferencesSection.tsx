/*
 * Groups the language, theme, notification and vibration settings in one card. Language is held by
 * the texts hook and the theme by its own row, while notifications lead to a separate page. The
 * vibration switch is added only on mobile devices.
 */
import { useState } from 'react';
import { useNavigate } from 'react-router';
import { isMobileDevice } from '@/core/platform';
import { areHapticsOn, setHaptics } from '@/core/platform/haptics';
import { useTranslation } from '@/core/texts';
import { OptionPicker } from '@/ui/OptionPicker';
import { SettingsCard, SettingsRow } from '@/ui/SettingsCard';
import { SettingsSwitch } from '@/ui/SettingsSwitch';
import { ThemeRow } from './ThemeRow';

const languages = [
  { value: 'es', label: 'ES' },
  { value: 'en', label: 'EN' },
];

export function PreferencesSection() {
  const { t, language, changeLanguage } = useTranslation();
  const navigate = useNavigate();
  return (
    <SettingsCard title={t('settings.preferences')}>
      <SettingsRow icon="language" title={t('settings.language')}>
        <OptionPicker
          ariaLabel={t('settings.language')}
          variant="segments"
          value={language}
          onChange={changeLanguage}
          options={languages}
        />
      </SettingsRow>
      <ThemeRow />
      <SettingsRow
        icon="notifications_active"
        title={t('settings.notifications')}
        onPress={() => navigate('/settings/notifications')}
      />
      {isMobileDevice() && <HapticsRow />}
    </SettingsCard>
  );
}

function HapticsRow() {
  const { t } = useTranslation();
  // The function itself is passed, so React calls it once, on the first render, and not again on
  // later ones.
  const [isOn, setOn] = useState(areHapticsOn);
  return (
    <SettingsSwitch
      icon="vibration"
      title={t('settings.haptics')}
      description={t('settings.hapticsDesc')}
      checked={isOn}
      onChange={(next) => {
        // The setting is kept outside React, so the local state is set as well to make the switch
        // redraw.
        setHaptics(next);
        setOn(next);
      }}
    />
  );
}
