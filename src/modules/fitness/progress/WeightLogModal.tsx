/*
 * Asks for the current weight and the interval of the reminder, and stores both in the
 * preferences. Typed values stay in local state until saved. Saving and snoozing both set the time
 * of the last log, from which the reminder is reckoned, and both close the sheet without waiting
 * for the update.
 */
import { useState } from 'react';
import { showToast } from '@/core/notices';
import { usePreferencesStore } from '@/core/preferences';
import { useTranslation } from '@/core/texts';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { Select } from '@/ui/Select';
import { Sheet, SheetFooter, type SheetProps } from '@/ui/Sheet';
import { TextInput } from '@/ui/TextInput';
import { DEFAULT_WEIGHT_INTERVAL, useFitnessProfile, WEIGHT_INTERVALS } from '../data/preferences';
import { readDecimal, toTenths } from '../rules/numbers';

export function WeightLogModal({ onClose }: SheetProps) {
  const { t } = useTranslation();
  const { preferences, updatePreferences } = usePreferencesStore();
  const profile = useFitnessProfile();
  // Undefined until the user types, so the field follows the profile until then. A cleared field
  // is an empty text, which `??` keeps, so the old weight doesn't jump back in.
  const [typed, setTyped] = useState<string>();
  // Undefined means untouched, and saving then leaves the stored interval alone. The setter hides
  // the browser's timer function `setInterval` within this component.
  const [interval, setInterval] = useState<number>();
  const [isRefused, setRefused] = useState(false);
  // A missing or zero weight starts the field at 70, and saving without typing stores that number.
  const text = typed ?? String(profile.weight || 70);

  const save = () => {
    // The range is tested on the result of `toTenths`, the same value that is stored and named in
    // the toast.
    const weight = toTenths(readDecimal(text));
    // The limits themselves are accepted: 30 and 300 pass, 29.9 is refused. A refusal stores
    // nothing and keeps the sheet open with an error.
    if (weight < 30 || weight > 300) return setRefused(true);
    // The store keeps the change on the device at once, and sends it when it can.
    void updatePreferences({
      fitness_profile: { ...profile, weight },
      last_weight_log_timestamp: Date.now(),
      ...(interval !== undefined && { weight_log_interval_days: interval }),
    });
    showToast({ message: t('fitnessPage.weight.saved', { weight }), icon: 'monitor_weight' });
    onClose();
  };
  // Moves the time of the last log to now but leaves the weight as it was, so the next reminder is
  // a full interval away. An interval just picked in the sheet isn't stored.
  const snooze = () => {
    void updatePreferences({ last_weight_log_timestamp: Date.now() });
    onClose();
  };

  return (
    <Sheet
      title={t('fitness.logWeightTitle')}
      subtitle={t('fitness.logWeightSub')}
      onClose={onClose}
    >
      <TextInput
        label={t('fitness.currentWeightKg')}
        inputMode="decimal"
        maxLength={6}
        value={text}
        onChange={({ target }) => {
          setTyped(target.value);
          // Clears the error on the next change; the new text is judged when the user saves again.
          setRefused(false);
        }}
        error={isRefused && t('fitnessPage.weight.invalid')}
      />
      <Select
        label={t('fitness.reminderFrequency')}
        value={interval ?? preferences.weight_log_interval_days ?? DEFAULT_WEIGHT_INTERVAL}
        onChange={setInterval}
        options={WEIGHT_INTERVALS.map((value) => ({
          value,
          label: t(`fitnessPage.weight.every${value}`),
        }))}
      />
      <SheetFooter>
        <PrimaryButton variant="secondary" onClick={snooze} className="min-w-fit px-4">
          {t('fitness.snooze')}
        </PrimaryButton>
        <PrimaryButton type="submit" icon="save" onClick={save} className="min-w-fit px-4">
          {t('fitnessPage.weight.save')}
        </PrimaryButton>
      </SheetFooter>
    </Sheet>
  );
}
