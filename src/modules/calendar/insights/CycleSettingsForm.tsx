/*
 * Edits the cycle settings in a collapsible form. What the user sees is the stored row overlaid
 * with the fields typed so far, and a save sends the typed fields plus defaults for certain values
 * the row lacks. The draft is cleared and the form closed once the write has succeeded.
 */
import { useState } from 'react';
import { showFailure } from '@/core/notices/failure';
import { showToast } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { type MenstrualSettings, useUpsertMenstrualSettings } from '@/modules/selfcare';
import { Collapse } from '@/ui/Collapse';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { SaveButton } from '@/ui/SaveButton';
import { Select } from '@/ui/Select';
import { TextInput } from '@/ui/TextInput';
import { CYCLE_LENGTH, PERIOD_LENGTH, storedLength } from '../rules/cycle';
import { PanelSection } from './PanelSection';

interface CycleSettingsFormProps {
  settings: MenstrualSettings;
  isOpen: boolean;
  onClose: () => void;
}

export function CycleSettingsForm({ settings, isOpen, onClose }: CycleSettingsFormProps) {
  const { t } = useTranslation();
  const upsert = useUpsertMenstrualSettings();
  // Kept as strings to suit the inputs. A length of 0 or null counts as unset and shows the usual
  // value, and any regularity other than 'irregular' reads as 'regular'.
  const stored = {
    cycle: String(settings.avg_cycle_length || CYCLE_LENGTH.usual),
    period: String(settings.avg_period_length || PERIOD_LENGTH.usual),
    lastPeriod: settings.last_period_date ?? '',
    regularity: settings.regularity === 'irregular' ? 'irregular' : 'regular',
  };
  // Fields that weren't touched follow the stored row, which a new log or another device may change.
  const [typed, setTyped] = useState<Partial<typeof stored>>({});
  // The order matters: typed comes last, so an edited field wins over the stored one, even when it
  // was emptied.
  const form = { ...stored, ...typed };
  const field = (name: keyof typeof stored) => ({
    value: form[name],
    onChange: ({ target }: { target: { value: string } }) =>
      setTyped({ ...typed, [name]: target.value }),
  });

  // Tests for the key in typed, not its value, so a cleared field still counts as an edit. With a
  // complete row and just the period changed, only avg_period_length and is_enabled are sent.
  // Missing lengths and regularity are filled with the values on screen, but an untouched last
  // period date is left out, and a cleared one is sent as null.
  const saveCycleSettings = async () => {
    await upsert.mutateAsync({
      ...(('cycle' in typed || !settings.avg_cycle_length) && {
        avg_cycle_length: storedLength(form.cycle, CYCLE_LENGTH),
      }),
      ...(('period' in typed || !settings.avg_period_length) && {
        avg_period_length: storedLength(form.period, PERIOD_LENGTH),
      }),
      ...('lastPeriod' in typed && { last_period_date: form.lastPeriod || null }),
      ...(('regularity' in typed || !settings.regularity) && { regularity: form.regularity }),
      is_enabled: true,
    });
    // Reached only if the write didn't throw. On failure the typed values stay in the open form
    // and the error goes on to SaveButton's onError.
    setTyped({});
    showToast({ message: t('calendarInsights.settingsSaved'), icon: 'check' });
    onClose();
  };

  // Submitting is suppressed so that Enter doesn't reload the page; saving runs through
  // SaveButton. With noValidate, the browser doesn't block on min and max.
  return (
    <Collapse isOpen={isOpen}>
      <form noValidate onSubmit={(event) => event.preventDefault()}>
        <PanelSection icon="tune" title={t('menstrual.configSettingsTitle')}>
          <TextInput
            type="number"
            label={t('menstrual.cycleLenLabel')}
            min={CYCLE_LENGTH.min}
            max={CYCLE_LENGTH.max}
            {...field('cycle')}
          />
          <TextInput
            type="number"
            label={t('menstrual.periodLenLabel')}
            min={PERIOD_LENGTH.min}
            max={PERIOD_LENGTH.max}
            {...field('period')}
          />
          <TextInput
            type="date"
            label={t('menstrual.lastPeriodDateLabel')}
            {...field('lastPeriod')}
          />
          <Select
            label={t('menstrual.regularityLabel')}
            value={form.regularity}
            onChange={(regularity) => setTyped({ ...typed, regularity })}
            options={[
              { value: 'regular', label: t('menstrual.regularOption') },
              { value: 'irregular', label: t('menstrual.irregularOption') },
            ]}
          />
          <SaveButton
            onPress={saveCycleSettings}
            onError={(error) => showFailure(t('calendarInsights.settingsFailed'), error)}
          >
            {t('menstrual.saveSettings')}
          </SaveButton>
          <PrimaryButton variant="secondary" onClick={onClose}>
            {t('common.cancel')}
          </PrimaryButton>
        </PanelSection>
      </form>
    </Collapse>
  );
}
