/*
 * Lists the introductions to the app and its modules, and lets one or all of them be marked as
 * completed or as pending again. Each row is drawn from the preferences store, and each button
 * ends in `setFlags`, which hands the new values to that store. A row therefore changes when the
 * store does, not through any state kept here.
 */
import { usePreferencesStore } from '@/core/preferences';
import { IconTile } from '@/ui/IconTile';
import { PillButton } from '@/ui/PillButton';
import { showSuccess } from '../shared/feedback';
import { Card } from '../shared/layout';
import { Chip, TONES } from '../shared/tones';

/**
 * `key` is the name of the preference itself and must be spelled as it is stored; `name` is only
 * for display.
 */
const FLAGS = [
  { key: 'hasCompletedOnboarding', name: 'Onboarding Inicial / Bienvenida', icon: 'waving_hand' },
  { key: 'fitness_onboarding', name: 'Fitness & Rutinas', icon: 'fitness_center' },
  { key: 'academic_onboarding', name: 'Académico & Tareas', icon: 'school' },
  { key: 'calendar_onboarding', name: 'Calendario & Agenda', icon: 'calendar_month' },
  { key: 'finance_onboarding', name: 'Finanzas & Gastos', icon: 'payments' },
  { key: 'recipes_onboarding', name: 'Recetas & Nutrición', icon: 'restaurant' },
  { key: 'selfcare_onboarding', name: 'Autocuidado & Hábitos', icon: 'spa' },
] as const;

export function OnboardingSection() {
  const { preferences, updatePreferences } = usePreferencesStore();

  function setFlags(keys: string[], isDone: boolean, message: string) {
    // One update for all the keys: two keys with `false` become one object with two entries that
    // are false. Preferences that aren't named stay out of it.
    void updatePreferences(Object.fromEntries(keys.map((key) => [key, isDone])));
    showSuccess(message, isDone ? 'check_circle' : 'restart_alt');
  }

  // Derived from the list, so a flag added there is covered by both buttons for all.
  const all = FLAGS.map(({ key }) => key);
  return (
    <Card
      icon="restart_alt"
      title="Gestión de Onboarding por Módulo"
      action={
        <div className="flex flex-wrap gap-2">
          <PillButton
            tone="success"
            icon="check_circle"
            onClick={() => setFlags(all, true, 'Todos los onboardings marcados como completados')}
          >
            Completar Todos
          </PillButton>
          <PillButton
            tone="warning"
            icon="restart_alt"
            onClick={() => setFlags(all, false, 'Todos los onboardings han sido reiniciados')}
          >
            Reiniciar Todos
          </PillButton>
        </div>
      }
    >
      <ul>
        {FLAGS.map(({ key, name, icon }) => {
          // Only a stored `true` counts: a preference that was never set is shown as pending, just
          // like one that is false.
          const isDone = preferences[key] === true;
          // Describes what the click will do, so it says the opposite of the chip:
          // 'fitness_onboarding' that is done gives 'Onboarding de fitness reiniciado'.
          // 'hasCompletedOnboarding' doesn't contain '_onboarding' and appears whole.
          const message = `Onboarding de ${key.replace('_onboarding', '')} ${isDone ? 'reiniciado' : 'completado'}`;
          return (
            <li
              key={key}
              className="flex flex-wrap items-center gap-3 border-t border-outline-variant/60 py-3"
            >
              <IconTile icon={icon} color={TONES.neutral} />
              <div className="flex-1">
                <p className="font-medium">{name}</p>
                <Chip
                  tone={isDone ? 'success' : 'warning'}
                  icon={isDone ? 'check_circle' : 'pending'}
                >
                  {isDone ? 'Completado' : 'Pendiente / Reseteado'}
                </Chip>
              </div>
              <PillButton
                tone={isDone ? 'warning' : 'success'}
                icon={isDone ? 'restart_alt' : 'check'}
                onClick={() => setFlags([key], !isDone, message)}
              >
                {isDone ? 'Resetear' : 'Completar'}
              </PillButton>
            </li>
          );
        })}
      </ul>
    </Card>
  );
}
