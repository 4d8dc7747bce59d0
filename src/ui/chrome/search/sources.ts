/** What the search reads of the eight kinds of rows; each kind has some of it. */
export interface SearchRow {
  id: string;
  title?: string | null;
  name?: string | null;
  color?: string | null;
  type?: string | null;
  amount?: number | null;
  status?: string | null;
  start_time?: string | null;
  category?: string | null;
  day_of_week?: number | null;
  professor_name?: string | null;
  code?: string | null;
  subject_id?: string | null;
  subject?: { name?: string | null } | null;
  file_path?: string | null;
  url?: string | null;
}

export interface SearchSource {
  key: string;
  /** The chip that searches it. */
  chip: string;
  table: string;
  /** Searched, and shown as the hit's title. */
  column: 'title' | 'name';
  columns?: string;
  icon: string;
  label: string;
  secondLine: (row: SearchRow) => string;
  path: string;
  /** The page finds the id of what it should show under this key of the router's state. */
  stateKey: string;
  sent?: (row: SearchRow) => string | null | undefined;
}

function shortDay(time: string | null | undefined): string {
  if (!time) return '';
  return new Date(time).toLocaleDateString(undefined, {
    weekday: 'short',
    day: 'numeric',
    month: 'short',
  });
}

function teacherOrCode({ professor_name, code }: SearchRow): string {
  if (professor_name) return `Prof. ${professor_name}`;
  return code ? `Código: ${code}` : '';
}

export const sources: SearchSource[] = [
  {
    key: 'finance',
    chip: 'finance',
    table: 'finance_transactions',
    column: 'title',
    icon: 'receipt_long',
    label: 'Finanzas / Transacciones',
    secondLine: ({ type, amount }) => `${type === 'income' ? '+' : '-'} ${amount ?? ''}`,
    path: '/finance',
    stateKey: 'openTransactionId',
  },
  {
    key: 'projects',
    chip: 'projects',
    table: 'dev_projects',
    column: 'title',
    icon: 'folder_open',
    label: 'Proyectos',
    secondLine: ({ status }) => (status ? `Estado: ${status}` : ''),
    path: '/projects',
    stateKey: 'openProjectId',
  },
  {
    key: 'events',
    chip: 'calendar',
    table: 'calendar_events',
    column: 'title',
    icon: 'event',
    label: 'Calendario / Eventos',
    secondLine: ({ start_time }) => shortDay(start_time),
    path: '/calendar',
    stateKey: 'openEventId',
  },
  {
    key: 'recipes',
    chip: 'recipes',
    table: 'recipes',
    column: 'title',
    icon: 'restaurant_menu',
    label: 'Recetario',
    secondLine: ({ category }) => category || 'Receta',
    path: '/recipes',
    stateKey: 'openRecipeId',
  },
  {
    key: 'fitness',
    chip: 'fitness',
    table: 'fitness_routines',
    column: 'name',
    icon: 'fitness_center',
    label: 'Fitness / Rutinas',
    secondLine: ({ day_of_week }) => (day_of_week ? `Día ${day_of_week}` : 'Rutina'),
    path: '/fitness',
    stateKey: 'openRoutineId',
  },
  {
    key: 'subjects',
    chip: 'academic',
    table: 'academic_subjects',
    column: 'name',
    icon: 'school',
    label: 'Académico / Asignaturas',
    secondLine: teacherOrCode,
    path: '/academic',
    stateKey: 'openSubjectId',
  },
  {
    key: 'resources',
    chip: 'academic',
    table: 'academic_resources',
    column: 'title',
    columns: '*, subject:academic_subjects(name, color)',
    icon: 'folder',
    label: 'Académico / Recursos',
    secondLine: ({ subject, category }) => subject?.name || category || 'Recurso',
    path: '/academic',
    stateKey: 'openResourceSubjectId',
    sent: ({ subject_id }) => subject_id,
  },
  {
    key: 'selfcare',
    chip: 'selfcare',
    table: 'selfcare_habits',
    column: 'title',
    icon: 'spa',
    label: 'Autocuidado / Hábitos',
    secondLine: () => 'Hábito diario',
    path: '/selfcare',
    stateKey: 'openHabitId',
  },
];

export const searchChips = [
  { id: 'all', label: 'Todos', icon: 'grid_view' },
  { id: 'finance', label: 'Finanzas', icon: 'payments' },
  { id: 'projects', label: 'Proyectos', icon: 'folder_open' },
  { id: 'calendar', label: 'Calendario', icon: 'event' },
  { id: 'recipes', label: 'Recetas', icon: 'restaurant_menu' },
  { id: 'fitness', label: 'Fitness', icon: 'fitness_center' },
  { id: 'academic', label: 'Académico', icon: 'school' },
  { id: 'selfcare', label: 'Bienestar', icon: 'spa' },
];

export const sourcesOf = (chip: string) =>
  sources.filter((source) => chip === 'all' || source.chip === chip);
