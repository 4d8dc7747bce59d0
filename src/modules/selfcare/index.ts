/*
 * Passes on the cycle settings from the data layer and puts the onboarding modal behind a dynamic
 * import.
 */
import { lazySheet } from '@/ui/lazySheet';

export {
  isCycleSetUp,
  type MenstrualSettings,
  menstrualSettingsQuery,
  useMenstrualSettings,
  useUpsertMenstrualSettings,
} from './data/cycle';

export const MenstrualOnboardingModal = lazySheet(
  async () => (await import('./editors/MenstrualOnboardingModal')).MenstrualOnboardingModal,
);
