/*
 * Shows generated weeks as cards to choose from, with a button that asks for more. The parent
 * holds the list and the selection: a card reports its position through onSelect and looks
 * selected when selectedIndex matches. Without routines, a loading text or a note takes the place
 * of the cards and the button. Once there are some, a running request only marks the button as
 * busy and the cards stay.
 */
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { PillButton } from '@/ui/PillButton';
import { Loading, Note } from '../page/parts';
import type { RoutineAlternative } from '../rules/week';

const STYLES = [
  { icon: 'fitness_center', text: 'styleStrength' },
  { icon: 'exercise', text: 'styleCompound' },
  { icon: 'directions_run', text: 'styleEndurance' },
] as const;

interface RoutineAlternativesPickerProps {
  routines: RoutineAlternative[];
  /**
   * A position in routines, so it has to be set anew when the list is replaced; useWeekChoice goes
   * back to 0 with each new batch.
   */
  selectedIndex: number;
  onSelect: (index: number) => void;
  onGenerateMore: () => void;
  isGenerating: boolean;
}

export function RoutineAlternativesPicker({
  routines,
  selectedIndex,
  onSelect,
  onGenerateMore,
  isGenerating,
}: RoutineAlternativesPickerProps) {
  const { t } = useTranslation();
  // An empty list means two things: still generating, or nothing to offer. Only isGenerating tells
  // them apart.
  if (routines.length === 0) {
    return isGenerating ? (
      <Loading>{t('fitnessOnboarding.generatingRoutines')}</Loading>
    ) : (
      <Note icon="list_alt">{t('fitnessOnboarding.noRoutinesGenerated')}</Note>
    );
  }
  return (
    <section>
      <div className="mb-2 flex flex-wrap items-center justify-between gap-x-2">
        <h3 className="min-w-0 flex-1 basis-28 font-semibold">
          {routines.length === 1
            ? t('fitnessOnboarding.oneAlternative')
            : t('fitnessOnboarding.alternatives', { count: routines.length })}
        </h3>
        <PillButton tone="plain" icon="refresh" isBusy={isGenerating} onClick={onGenerateMore}>
          {t('fitnessOnboarding.generateMoreOptions')}
        </PillButton>
      </div>
      <div className="grid grid-cols-[repeat(auto-fit,minmax(5.5rem,1fr))] gap-1">
        {routines.map(({ id, weeklyRoutine }, index) => {
          // The style follows the card's position, not the content of the week. The fourth card
          // has index 3, and 3 % 3 is 0, so it gets the first style again. The remainder stays
          // within the list; the fallback only gives the indexed read a defined type.
          const { icon, text } = STYLES[index % STYLES.length] ?? STYLES[0];
          // Only totals are taken from the days, so their order doesn't matter. Seven days with
          // four at rest show as 3 days per week.
          const days = Object.values(weeklyRoutine);
          // Compares positions and not ids, because an id can be missing; the key falls back to
          // the index for the same reason.
          const isSelected = index === selectedIndex;
          return (
            <button
              key={id ?? index}
              type="button"
              aria-pressed={isSelected}
              onClick={() => onSelect(index)}
              className={`control-card relative flex flex-col items-center py-3 text-xs text-on-surface-variant transition-colors ${isSelected ? 'border-primary bg-primary/10' : 'hover:bg-surface-container'}`}
            >
              {isSelected && (
                <Icon
                  name="check_circle"
                  filled
                  size={18}
                  className="absolute top-1.5 right-1.5 text-primary"
                />
              )}
              <Icon name={icon} size={28} className="text-primary" />
              <span className="my-1 max-w-full font-semibold min-[22.5rem]:text-sm text-on-surface">
                {t(`fitnessOnboarding.${text}`)}
              </span>
              <span>
                {t('fitnessOnboarding.daysPerWeek', {
                  count: days.filter((day) => !day.isRest).length,
                })}
              </span>
              <span>
                {days.flatMap((day) => day.exercises).length} {t('fitnessOnboarding.exercises')}
              </span>
            </button>
          );
        })}
      </div>
    </section>
  );
}
