import { lazy } from 'react';

export {
  isCycleSetUp,
  type MenstrualSettings,
  menstrualSettingsQuery,
  useMenstrualSettings,
  useUpsertMenstrualSettings,
} from './data/cycle';

export const MenstrualOnboardingModal = lazy(() =>
  import('./editors/MenstrualOnboardingModal').then((module) => ({
    default: module.MenstrualOnboardingModal,
  })),
);
