/*
 * Lets the user change the grading scale and the career's credits. Credits go to the preferences
 * with each keystroke, while a change of scale passes through the grades: if there are some, a
 * dialog asks before they are converted, and otherwise the scale changes at once. Both the pick
 * and the confirmation run through one useRunOnce, which also reports their failures.
 */
import { useState } from 'react';
import { showFailure } from '@/core/notices/failure';
import { showToast } from '@/core/notices/toast';
import { savePreferences, type UserPreferences, usePreferencesStore } from '@/core/preferences';
import { useTranslation } from '@/core/texts';
import { ConfirmationModal } from '@/ui/ConfirmationModal';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { Select } from '@/ui/Select';
import { SettingsCard } from '@/ui/SettingsCard';
import { TextInput } from '@/ui/TextInput';
import { useRunOnce } from '@/ui/useRunOnce';
import { useSheet } from '@/ui/useSheet';
import { useConvertGrades, useGradesQuery } from '../data/grades';
import { DEFAULT_CAREER_CREDITS, useCareerCredits, useGradingScale } from '../data/preferences';
import { needConnection } from '../data/tables';
import { GRADING_SCALES } from '../rules/grades';

export function PreferencesSection() {
  const { t } = useTranslation();
  // Both fieldsets are disabled until the preferences have loaded, so nobody can edit, and thereby
  // save, values that merely stand in for the stored ones.
  const isLoading = usePreferencesStore(({ loading }) => loading);
  const { total, approved } = useCareerCredits();
  // Takes just the fields that changed, so saving one number doesn't write the other along with
  // it. The save button passes an empty object.
  const saveCredits = (changes: Partial<UserPreferences>) => {
    void savePreferences(changes);
    showToast({ message: t('academicSettings.creditsSaved') });
  };

  return (
    <SettingsCard title={t('academicSettings.preferences')}>
      <fieldset disabled={isLoading} className="min-w-0 p-4">
        <ScaleSelect />
      </fieldset>
      <fieldset disabled={isLoading} className="flex min-w-0 flex-col gap-3 p-4">
        <CreditsField
          label={t('academicPage.settings.totalCredits')}
          min={1}
          value={total}
          onChange={(credits) =>
            saveCredits({ academic_total_career_credits: credits || DEFAULT_CAREER_CREDITS })
          }
        />
        <CreditsField
          label={t('academicPage.settings.approvedCredits')}
          min={0}
          value={approved}
          onChange={(credits) => saveCredits({ academic_approved_credits: credits })}
        />
        {/* Everything is saved as it is typed. What else the fields show may be older than what is stored. */}
        <PrimaryButton icon="check_circle" onClick={() => saveCredits({})}>
          {t('common.save')}
        </PrimaryButton>
      </fieldset>
    </SettingsCard>
  );
}

interface CreditsFieldProps {
  label: string;
  min: number;
  value: number;
  onChange: (credits: number) => void;
}

/**
 * A number field that reports each keystroke but shows the raw text while it has the focus. On
 * blur the text is dropped and the value from the preferences shows again.
 */
function CreditsField({ label, min, value, onChange }: CreditsFieldProps) {
  // Shown while typing: an emptied field would otherwise fill with its default at once.
  const [typed, setTyped] = useState<string>();
  return (
    <TextInput
      type="number"
      inputMode="numeric"
      label={label}
      min={min}
      value={typed ?? value}
      onChange={({ target }) => {
        // The text is kept as typed, while the caller gets a whole number: "12" gives 12, and an
        // emptied field gives 0. For the total, 0 then becomes DEFAULT_CAREER_CREDITS; for the
        // approved credits it is stored as 0.
        setTyped(target.value);
        onChange(Number.parseInt(target.value, 10) || 0);
      }}
      onBlur={() => setTyped(undefined)}
    />
  );
}

function ScaleSelect() {
  const { t } = useTranslation();
  const scale = useGradingScale();
  const grades = useGradesQuery();
  const convert = useConvertGrades();
  // Holds the name of the scale that awaits confirmation; while it is empty, no dialog is shown.
  const [picked, askToConvert, stopAsking] = useSheet<string>();
  const { run, isRunning } = useRunOnce((error) => {
    showFailure(t('academicPage.settings.conversionFailed'), error);
    // Closes the question after a failure. The select still shows the old scale, because its value
    // comes from useGradingScale and not from what was picked.
    stopAsking();
  });

  const pick = async (name: string) => {
    if (name === scale.name) return;
    // Comes before the refetch and the conversion, and inside run, so an error thrown here reaches
    // the failure notice above.
    needConnection();
    // Another device may have added the first grades since the list was cached.
    const { data } = grades.data?.length ? grades : await grades.refetch({ throwOnError: true });
    // With throwOnError a failed refetch rejects instead of resolving. Without it, a list that
    // couldn't be read would pass for an empty one, and the scale would change without the
    // question.
    if (data?.length) askToConvert(name);
    else await convert.mutateAsync({ from: scale.name, to: name });
  };
  const confirm = async (to: string) => {
    // Awaited first, so a failed conversion shows no success message.
    await convert.mutateAsync({ from: scale.name, to });
    showToast({ message: t('academicSettings.gradesConverted') });
    stopAsking();
  };

  return (
    <>
      <Select<string>
        label={t('academicSettings.gradingScale')}
        disabled={!grades.data}
        error={!grades.data && !grades.isLoading && t('common.loadError')}
        value={scale.name}
        onChange={(name) => void run(() => pick(name))}
        options={GRADING_SCALES.map((name) => ({ value: name, label: name }))}
      />
      {picked && (
        <ConfirmationModal
          isOpen
          icon="sync"
          isDestructive={false}
          isBusy={isRunning}
          title={t('academicSettings.convertGradesTitle')}
          message={t('academicSettings.convertGradesMessage', { scale: picked })}
          confirmText={t(`academicSettings.${isRunning ? 'converting' : 'convertGrades'}`)}
          onConfirm={() => void run(() => confirm(picked))}
          onClose={stopAsking}
        />
      )}
    </>
  );
}
