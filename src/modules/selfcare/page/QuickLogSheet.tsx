/*
 * Offers four shortcuts for logging in a sheet. It does no logging itself: each row closes the
 * sheet and calls the function that the parent gave for it. The rows come from one list, so a new
 * shortcut needs an entry there and usually a callback in the props.
 */
import { useTranslation } from '@/core/texts';
import type { MealType } from '@/modules/recipes';
import { Icon } from '@/ui/Icon';
import { IconTile } from '@/ui/IconTile';
import { Sheet } from '@/ui/Sheet';
import { SheetTitle } from '@/ui/SheetTitle';
import { ACCENTS } from './Card';

interface QuickLogSheetProps {
  onClose: () => void;
  /**
   * Gets no amount, and neither does `onAddSleep`; the parent decides how much one press adds.
   */
  onLogWater: () => void;
  onOpenJournal: () => void;
  onOpenMeal: (type: MealType) => void;
  onAddSleep: () => void;
}

export function QuickLogSheet(props: QuickLogSheetProps) {
  const { t } = useTranslation();
  // Drawn in this order. The icon doubles as the React key, so two actions can't share one.
  const actions = [
    {
      icon: 'water_drop',
      accent: ACCENTS.water,
      label: t('selfcare.trackingWater'),
      description: t('selfcarePage.quick.waterDesc'),
      run: props.onLogWater,
    },
    {
      icon: 'auto_stories',
      accent: ACCENTS.journal,
      label: t('selfcarePage.quick.journal'),
      description: t('selfcarePage.quick.journalDesc'),
      run: props.onOpenJournal,
    },
    {
      icon: 'restaurant',
      accent: ACCENTS.meal,
      label: t('selfcare.logMeal'),
      description: t('selfcarePage.quick.mealDesc'),
      // There is one row for all meals, so the type is fixed to lunch here.
      run: () => props.onOpenMeal('lunch'),
    },
    {
      icon: 'bedtime',
      accent: ACCENTS.sleep,
      label: t('selfcare.trackingSleep'),
      description: t('selfcarePage.quick.sleepDesc'),
      run: props.onAddSleep,
    },
  ];

  return (
    <Sheet
      title={<SheetTitle icon="add_circle">{t('selfcarePage.quick.title')}</SheetTitle>}
      subtitle={t('selfcarePage.quick.subtitle')}
      onClose={props.onClose}
    >
      <div className="space-y-2">
        {actions.map(({ icon, accent, label, description, run }) => (
          <button
            key={icon}
            type="button"
            onClick={() => {
              // Closing comes first. If the parent keeps its open sheet in a single state, closing
              // afterwards would undo what the action has just opened.
              props.onClose();
              run();
            }}
            className="flex w-full items-center gap-3 rounded-2xl bg-surface-container p-3 text-left transition hover:bg-surface-container-high active:scale-[0.98]"
          >
            <IconTile icon={icon} color={accent} />
            <span className="min-w-0 flex-1">
              <span className="block font-semibold">{label}</span>
              <span className="block truncate text-sm text-on-surface-variant">{description}</span>
            </span>
            <Icon name="arrow_forward_ios" size={16} className="text-on-surface-variant" />
          </button>
        ))}
      </div>
    </Sheet>
  );
}
