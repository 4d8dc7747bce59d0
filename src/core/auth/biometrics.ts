import { readLocal, writeLocal } from '../device/localValues';
import { phoneShell } from '../platform/shells';
import { fetchText } from '../texts';

const KEY = 'biometric_enabled';

/** Whether this device asks for face or fingerprint before another account is opened. */
export const isBiometricLockOn = () => readLocal(KEY) === 'true';

const confirmIdentity = async () =>
  phoneShell()
    .confirmIdentity(await fetchText('user.confirmIdentity'))
    .catch(() => false);

/** Asks only where the lock is on; false when it wasn't passed. */
export const passBiometricLock = async () => !isBiometricLockOn() || confirmIdentity();

/** Returns whether the lock is on afterwards. To switch it off, the user has to pass it. */
export async function toggleBiometricLock(): Promise<boolean> {
  if (await passBiometricLock()) writeLocal(KEY, String(!isBiometricLockOn()));
  return isBiometricLockOn();
}
