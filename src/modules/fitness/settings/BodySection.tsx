/*
 * Edits the user's physical data, with a form that overlays what was typed on the stored profile.
 * Each change goes into local edits, the merged profile feeds the fields, and submitting writes
 * that merged profile back as one preference. Nothing is saved before the submit.
 */
import { type FormEvent, useState } from 'react';
import { showToast } from '@/core/notices';
import { savePreferences } from '@/core/preferences';
import { useTranslation } from '@/core/texts';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { Select } from '@/ui/Select';
import { SettingsCard } from '@/ui/SettingsCard';
import { genderOf, useFitnessProfile } from '../data/preferences';
import { BodyFields } from '../editors/BodyFields';
import type { FitnessProfile } from '../rules/metrics';

export function BodySection() {
  const { t } = useTranslation();
  const stored = useFitnessProfile();
  // Only what was typed, so that a profile arriving late fills the other fields.
  const [edits, setEdits] = useState<FitnessProfile>({});
  // Later spreads win: blanks first, then stored values, then edits. With 80 stored and 8 typed
  // the weight is 8, and a field cleared to '' stays empty instead of falling back to the stored
  // value. Since the whole object is saved, stored fields that this form doesn't show, such as the
  // available days, are kept.
  const profile: FitnessProfile = {
    age: '',
    weight: '',
    height: '',
    ...stored,
    ...edits,
  };
  const change = (changes: FitnessProfile) => setEdits({ ...edits, ...changes });

  const save = (event: FormEvent) => {
    event.preventDefault();
    void savePreferences({ fitness_profile: profile });
    // With the edits gone, the fields show the stored profile again, including later changes made
    // elsewhere.
    setEdits({});
    showToast({ message: t('fitnessSettings.body.saved'), icon: 'check_circle' });
  };

  return (
    <SettingsCard title={t('fitnessSettings.body.title')}>
      <form onSubmit={save} className="space-y-4 p-4">
        <BodyFields profile={profile} onChange={change} />
        <Select
          label={t('fitnessSettings.body.gender')}
          value={genderOf(profile)}
          onChange={(gender) => change({ gender })}
          options={(['male', 'female'] as const).map((value) => ({
            value,
            label: t(`fitnessSettings.body.${value}`),
          }))}
        />
        <PrimaryButton type="submit" icon="save">
          {t('fitnessSettings.body.save')}
        </PrimaryButton>
      </form>
    </SettingsCard>
  );
}
