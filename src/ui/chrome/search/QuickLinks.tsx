import { Icon } from '../../Icon';

const quickLinks = [
  {
    label: 'Finanzas',
    path: '/finance',
    icon: 'payments',
    description: 'Ver balance y transacciones',
  },
  {
    label: 'Proyectos',
    path: '/projects',
    icon: 'assignment',
    description: 'Tablero Kanban y Pomodoro',
  },
  {
    label: 'Calendario',
    path: '/calendar',
    icon: 'calendar_today',
    description: 'Eventos y ciclo menstrual',
  },
  {
    label: 'Recetas',
    path: '/recipes',
    icon: 'restaurant_menu',
    description: 'Plan de comidas y recetas',
  },
  {
    label: 'Fitness',
    path: '/fitness',
    icon: 'fitness_center',
    description: 'Rutinas y registro de fuerza',
  },
  {
    label: 'Académico',
    path: '/academic',
    icon: 'school',
    description: 'Materias y calculadora de GPA',
  },
  {
    label: 'Autocuidado',
    path: '/selfcare',
    icon: 'spa',
    description: 'Agua, descanso y reflexión',
  },
];

export function QuickLinks({ onChoose }: { onChoose: (path: string) => void }) {
  return (
    <section>
      <h2 className="pt-1 pb-3 text-sm font-semibold text-on-surface-variant">
        Acceso Rápido a Módulos
      </h2>
      <div className="grid gap-2 sm:grid-cols-2">
        {quickLinks.map(({ label, path, icon, description }) => (
          <button
            key={path}
            type="button"
            onClick={() => onChoose(path)}
            className="flex min-h-14 items-center gap-3 rounded-2xl border border-outline-variant/60 p-3 text-left transition-colors hover:bg-surface-container"
          >
            <span className="flex size-10 shrink-0 items-center justify-center rounded-xl bg-primary/15 text-primary">
              <Icon name={icon} size={20} />
            </span>
            <span className="min-w-0">
              <span className="block font-semibold">{label}</span>
              <span className="block truncate text-sm text-on-surface-variant">{description}</span>
            </span>
          </button>
        ))}
      </div>
    </section>
  );
}

export function NoHits({ text, chip }: { text: string; chip: string }) {
  return (
    <div className="flex flex-col items-center px-4 py-14 text-center">
      <span className="mb-4 flex size-16 items-center justify-center rounded-2xl bg-surface-container text-on-surface-variant">
        <Icon name="search_off" size={32} />
      </span>
      <p className="font-semibold">No se encontraron resultados</p>
      <p className="mt-1 text-sm wrap-anywhere text-on-surface-variant">
        {`No hay coincidencias para “${text}” en ${chip === 'all' ? 'ningún módulo' : chip}.`}
      </p>
    </div>
  );
}
