/*
 * Offers two actions on the fitness plan: opening the generator of routines and putting the daily
 * targets back to a suggested set. The first merely navigates to the fitness page with a flag in
 * the router state. The second goes through a confirmation dialog, whose delete action replaces
 * the loaded targets with fresh ones.
 */
import { useNavigate } from 'react-router';
import { showToast } from '@/core/notices';
import { useTranslation } from '@/core/texts';
import { DeleteDialog } from '@/ui/DeleteDialog';
import { SettingsCard, SettingsRow } from '@/ui/SettingsCard';
import { useSheet } from '@/ui/useSheet';
import { useFitnessTargets, useReplaceFitnessTargets } from '../data/targets';

/**
 * Each name is part of two text keys, the title and its `Desc`, so a new entry needs both texts.
 * The order here is the order in which the new targets are handed over.
 */
const SUGGESTED = ['water', 'protein', 'sleep'] as const;

export function RoutineSection() {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const targets = useFitnessTargets().data;
  const replace = useReplaceFitnessTargets();
  const [isAsking, ask, close] = useSheet();

  const reset = async () => {
    const fresh = SUGGESTED.map((name) => ({
      title: t(`fitnessSettings.targets.${name}`),
      subtitle: t(`fitnessSettings.targets.${name}Desc`),
    }));
    // Awaited so that the notice appears after the replacement has succeeded; a rejection skips it
    // and reaches the dialog through the returned promise. The row that opens the dialog is
    // disabled until the targets are loaded, because the old ones have to be passed along to be
    // replaced.
    await replace.mutateAsync({ old: targets ?? [], fresh });
    showToast({ message: t('fitnessSettings.routine.resetDone'), icon: 'refresh' });
  };

  return (
    <SettingsCard title={t('fitnessSettings.routine.title')}>
      <SettingsRow
        icon="auto_fix_high"
        title={t('fitnessSettings.routine.generate')}
        description={t('fitnessSettings.routine.generateDesc')}
        onPress={() => void navigate('/fitness', { state: { openAIRoutinesModal: true } })}
      />
      <SettingsRow
        icon="restart_alt"
        title={t('fitnessSettings.routine.reset')}
        description={t('fitnessSettings.routine.resetDesc')}
        disabled={!targets}
        onPress={() => ask(true)}
      />
      {isAsking && (
        <DeleteDialog
          title={t('fitnessSettings.routine.resetTitle')}
          message={t('fitnessSettings.routine.resetMessage')}
          confirmText={t('fitnessSettings.routine.resetConfirm')}
          onDelete={reset}
          onClose={close}
        />
      )}
    </SettingsCard>
  );
}
