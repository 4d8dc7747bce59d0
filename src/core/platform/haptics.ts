import { readLocal, writeLocal } from '../device/localValues';

const KEY = 'haptic_feedback_enabled';
const TICK_MS = 15;

/** On until it is switched off. */
export const areHapticsOn = () => readLocal(KEY) !== 'false';

export const setHaptics = (on: boolean) => writeLocal(KEY, String(on));

/** A light vibration, on devices that support it. */
export function vibrate() {
  if (areHapticsOn()) globalThis.navigator?.vibrate?.(TICK_MS);
}
