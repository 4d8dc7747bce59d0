/*
 * Lets the user pick modules for the dashboard from a grid of cards. The cards come from a fixed
 * list, and the rows from useModules merely take away those that are switched off. The choice
 * itself is held by the parent, and a click just reports the card's id.
 */
import { type ModuleId, useModules } from '@/core/system/settings';
import { useTranslation } from '@/core/texts';
import { resolveColorStyle } from '@/ui/colors';
import { Icon } from '@/ui/Icon';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { moduleCards } from './modules';
import { WizardStep } from './WizardStep';

interface ModulesStepProps {
  /**
   * May contain ids that have no card on screen, because hiding a module doesn't remove it from
   * the choice.
   */
  chosen: ModuleId[];
  onToggle: (id: ModuleId) => void;
  onNext: () => void;
  onBack: () => void;
  onSkip: () => void;
}

/**
 * What is left in ways, the handlers for going back and skipping, is passed to WizardStep
 * untouched.
 */
export function ModulesStep({ chosen, onToggle, onNext, ...ways }: ModulesStepProps) {
  const { t } = useTranslation();
  const { data: rows } = useModules();
  // Hides a module just when a row says it is inactive. Until the rows arrive, or if a module has
  // no row, the card is shown. With a row for projects whose is_active is false, that card
  // disappears and the others stay.
  const isOffered = (id: ModuleId) => !rows?.some((row) => row.id === id && !row.is_active);
  return (
    <WizardStep
      {...ways}
      progress={t('onboarding.modulesStep')}
      icon="dashboard_customize"
      title={t('onboarding.modulesTitle')}
      text={t('onboarding.modulesDesc')}
      footer={
        <PrimaryButton icon="arrow_forward" onClick={onNext}>
          {t('onboarding.nextBtn')}
        </PrimaryButton>
      }
    >
      <div className="grid grid-pairs gap-3 sm:grid-cols-3">
        {moduleCards
          .filter(({ id }) => isOffered(id))
          .map(({ id, icon, name, colour }) => {
            // The state is given by colour, by a check mark and by aria-pressed, so it also
            // reaches those who can't see the colours.
            const isChosen = chosen.includes(id);
            const { tint, border, solid } = resolveColorStyle(colour);
            return (
              <button
                key={id}
                type="button"
                aria-pressed={isChosen}
                onClick={() => onToggle(id)}
                className={`relative flex min-h-28 flex-col items-start justify-between gap-3 rounded-2xl border-2 p-3 text-left text-sm font-semibold transition-colors ${isChosen ? `${tint} ${border}` : 'border-outline-variant/60 bg-surface text-on-surface-variant hover:bg-surface-container'}`}
              >
                <span
                  className={`flex size-10 items-center justify-center rounded-xl ${isChosen ? solid : 'bg-surface-container-high'}`}
                >
                  <Icon name={icon} size={22} />
                </span>
                {t(name)}
                {isChosen && (
                  <Icon name="check_circle" size={22} className="absolute top-3 right-3" filled />
                )}
              </button>
            );
          })}
      </div>
    </WizardStep>
  );
}
