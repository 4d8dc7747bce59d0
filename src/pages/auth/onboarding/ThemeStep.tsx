import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { WizardStep } from './WizardStep';

const looks = [
  { dark: false, icon: 'light_mode', name: 'onboarding.lightMode' },
  { dark: true, icon: 'dark_mode', name: 'onboarding.darkMode' },
] as const;

interface ThemeStepProps {
  dark: boolean;
  onChoose: (dark: boolean) => void;
  onNext: () => void;
  onBack: () => void;
  onSkip: () => void;
}

export function ThemeStep({ dark, onChoose, onNext, ...ways }: ThemeStepProps) {
  const { t } = useTranslation();
  return (
    <WizardStep
      {...ways}
      progress={t('onboarding.themeStep')}
      icon="palette"
      title={t('onboarding.themeTitle')}
      text={t('onboarding.themeDesc')}
      footer={
        <PrimaryButton icon="arrow_forward" onClick={onNext}>
          {t('onboarding.nextBtn')}
        </PrimaryButton>
      }
    >
      <div className="grid grid-cols-2 gap-3">
        {looks.map((look) => (
          <button
            key={look.name}
            type="button"
            aria-pressed={look.dark === dark}
            onClick={() => onChoose(look.dark)}
            className={`flex min-h-32 flex-col items-center justify-center gap-3 rounded-3xl border-2 font-semibold transition-colors ${look.dark === dark ? 'border-primary bg-primary/10 text-primary' : 'border-outline-variant/60 bg-surface hover:bg-surface-container'}`}
          >
            <Icon name={look.icon} size={36} />
            {t(look.name)}
          </button>
        ))}
      </div>
    </WizardStep>
  );
}
