/*
 * Shows the switch for the biometric lock. A tap moves it only once `toggleBiometricLock` has
 * answered, and then to the state it reports.
 */
import { useState } from 'react';
import { isBiometricLockOn, toggleBiometricLock } from '@/core/auth/biometrics';
import { isNativeApp } from '@/core/platform';
import { SettingsSwitch } from '@/ui/SettingsSwitch';

/** Renders nothing outside the phone app. */
export function BiometricRow(texts: { title: string; description: string }) {
  // Stands before the early return because hooks must run on each render.
  const [isOn, setOn] = useState(isBiometricLockOn);
  if (!isNativeApp()) return null;
  return (
    <SettingsSwitch
      icon="fingerprint"
      {...texts}
      checked={isOn}
      onChange={() => void toggleBiometricLock().then(setOn)}
    />
  );
}
