/*
 * Leads a new user through three slides and then asks for a focus. FirstRun gets the slides as
 * data and the question as children. Both ways out store that the introduction has been seen, but
 * only finishing stores the chosen focus as well.
 */
import { useState } from 'react';
import { savePreferences } from '@/core/preferences';
import { useTranslation } from '@/core/texts';
import { FirstRun } from '@/ui/FirstRun';
import { Icon } from '@/ui/Icon';
import { OptionPicker } from '@/ui/OptionPicker';
import type { Focus } from '../data/preferences';

/**
 * 'slide1' becomes the keys `slide1Title` and `slide1Desc` under `selfcare.onboarding`, so a new
 * slide needs both texts.
 */
const SLIDES = [
  { text: 'slide1', icon: 'spa' },
  { text: 'slide2', icon: 'bedtime' },
  { text: 'slide3', icon: 'favorite' },
] as const;

/**
 * `value` is what gets saved. `text` is the key of the label, and with "Desc" added that of the
 * description: `focusMind` and `focusMindDesc`.
 */
const FOCUSES = [
  { value: 'mind', text: 'focusMind', icon: 'psychology' },
  { value: 'body', text: 'focusBody', icon: 'favorite' },
  { value: 'balance', text: 'focusBalance', icon: 'balance' },
] as const;

export function SelfCareOnboarding() {
  const { t } = useTranslation();
  // 'mind' is chosen from the start, so finishing without touching the picker saves it.
  const [focus, setFocus] = useState<Focus>('mind');
  return (
    <FirstRun
      slides={SLIDES.map(({ text, icon }) => ({
        icon,
        title: t(`selfcare.onboarding.${text}Title`),
        description: t(`selfcare.onboarding.${text}Desc`),
      }))}
      setupLabel={t('selfcarePage.name')}
      finishLabel={t('selfcare.onboarding.start')}
      onSkip={() => savePreferences({ selfcare_onboarding: true })}
      onFinish={() => savePreferences({ selfcare_onboarding: true, selfcare_goal: focus })}
    >
      <div className="text-center">
        <Icon name="spa" size={48} className="mb-3 text-primary" />
        <h2 className="text-2xl font-bold">{t('selfcare.onboarding.focusTitle')}</h2>
        <p className="mt-2 text-on-surface-variant">{t('selfcare.onboarding.focusDesc')}</p>
      </div>
      <OptionPicker<Focus>
        variant="cards"
        ariaLabel={t('selfcare.onboarding.focusTitle')}
        value={focus}
        onChange={setFocus}
        options={FOCUSES.map(({ value, text, icon }) => ({
          value,
          icon,
          iconColor: 'text-primary',
          label: t(`selfcare.onboarding.${text}`),
          description: t(`selfcare.onboarding.${text}Desc`),
        }))}
      />
    </FirstRun>
  );
}
