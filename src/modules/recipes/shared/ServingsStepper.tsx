import { useTranslation } from '@/core/texts';
import { IconButton } from '@/ui/IconButton';
import { writeNumber } from '../rules/amounts';
import { clampServings } from '../rules/recipeMapping';

interface ServingsStepperProps {
  value: number;
  onChange: (servings: number) => void;
}

export function ServingsStepper({ value, onChange }: ServingsStepperProps) {
  const { t } = useTranslation();
  return (
    <div className="flex items-center gap-1 rounded-2xl bg-surface-container py-1.5 pr-2 pl-4">
      <span className="min-w-0 flex-1 font-medium">{t('recipes.servings')}</span>
      <IconButton
        icon="remove"
        variant="tonal"
        label={t('recipesPage.fewerServings')}
        onPress={() => onChange(clampServings(value - 1))}
      />
      <output className="min-w-10 text-center text-lg font-bold tabular-nums">
        {writeNumber(value)}
      </output>
      <IconButton
        icon="add"
        variant="tonal"
        label={t('recipesPage.moreServings')}
        onPress={() => onChange(clampServings(value + 1))}
      />
    </div>
  );
}
