/*
 * Shows the finance currency and the reminder days for recurring payments, both read from and
 * written to the preferences store. A choice is saved at once, with no button to confirm it. A
 * changed reminder is also answered with a toast.
 */
import { showToast } from '@/core/notices';
import { usePreferencesStore } from '@/core/preferences';
import { useTranslation } from '@/core/texts';
import { Select } from '@/ui/Select';
import { SettingsCard, SettingsRow } from '@/ui/SettingsCard';
import { DEFAULT_CURRENCY, DEFAULT_REMINDER_DAYS, mainCurrencies } from '../data/preferences';
import { daysText, ReminderPicker } from '../editors/ReminderPicker';

/**
 * Stands for no reminder in both directions: ReminderPicker gets it as its none choice, and
 * saveReminder compares with it to pick the message.
 */
const NO_REMINDER = 0;

export function GeneralSection() {
  const { t } = useTranslation();
  const { preferences, updatePreferences } = usePreferencesStore();
  // These defaults replace undefined alone, so a stored 0 stays 0 and doesn't turn into the
  // default number of days.
  const {
    finance_currency: currency = DEFAULT_CURRENCY,
    finance_recurring_reminder_days: reminderDays = DEFAULT_REMINDER_DAYS,
  } = preferences;

  const saveReminder = async (days: number) => {
    // Awaited first, so that no toast claims success if the update rejects.
    await updatePreferences({ finance_recurring_reminder_days: days });
    const message =
      days === NO_REMINDER
        ? t('financeForms.reminder.off')
        : t('financeForms.reminder.saved', { when: daysText(t, days) });
    showToast({ message, icon: 'alarm' });
  };

  return (
    <SettingsCard title={t('financeSettings.general')}>
      <SettingsRow
        title={t('financeSettings.currency')}
        description={t('financeSettings.currencyDesc')}
      >
        <div className="w-32 shrink-0">
          <Select
            ariaLabel={t('financeSettings.currency')}
            placeholder={currency}
            value={currency}
            onChange={(code) => void updatePreferences({ finance_currency: code })}
            options={mainCurrencies}
          />
        </div>
      </SettingsRow>
      <div className="p-4">
        <h3 className="font-medium">{t('financeForms.reminder.title')}</h3>
        <ReminderPicker
          label={t('financeForms.reminder.question')}
          value={reminderDays}
          onChange={(days) => void saveReminder(days)}
          choices={[1, 2, 3]}
          none={NO_REMINDER}
        />
      </div>
    </SettingsCard>
  );
}
