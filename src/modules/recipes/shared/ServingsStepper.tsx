/*
 * Shows the number of servings between two buttons that change it by one. The value belongs to the
 * caller, and each press sends the neighbouring number through clampServings, which keeps the
 * limits out of this component.
 */
import { useTranslation } from '@/core/texts';
import { IconButton } from '@/ui/IconButton';
import { writeNumber } from '../rules/amounts';
import { clampServings } from '../rules/recipeMapping';

interface ServingsStepperProps {
  value: number;
  onChange: (servings: number) => void;
}

/**
 * Neither button is disabled at a limit: a press there still calls onChange, with whatever
 * clampServings returns. The output element lets screen readers announce the new number.
 */
export function ServingsStepper({ value, onChange }: ServingsStepperProps) {
  const { t } = useTranslation();
  return (
    <div className="flex flex-wrap items-center justify-end gap-1 rounded-2xl bg-surface-container py-1.5 pr-2 pl-4">
      <span className="grow font-medium">{t('recipes.servings')}</span>
      <div className="flex items-center gap-1">
        <IconButton
          icon="remove"
          variant="tonal"
          label={t('recipesPage.fewerServings')}
          onPress={() => onChange(clampServings(value - 1))}
        />
        <output className="min-w-[min(2.5rem,11vw)] text-center text-lg font-bold tabular-nums">
          {writeNumber(value)}
        </output>
        <IconButton
          icon="add"
          variant="tonal"
          label={t('recipesPage.moreServings')}
          onPress={() => onChange(clampServings(value + 1))}
        />
      </div>
    </div>
  );
}
