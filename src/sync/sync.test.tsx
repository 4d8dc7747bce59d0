// @vitest-environment jsdom
import { QueryClientProvider } from '@tanstack/react-query';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { NOBODY } from '@/core/auth/session';
import { queryClient } from '@/core/data';
import { formatCurrency } from '@/core/formats';
import { showError, showToast } from '@/core/notices/toast';
import { useOfflineStore } from '@/core/offline';
import { loadTexts, TranslationProvider, translate } from '@/core/texts';
import { ToastHost } from '@/shell/ToastHost';
import ConflictDialog from './ConflictDialog';
import { differences } from './differences';
import { SyncStatusPill } from './SyncStatusPill';

/**
 * The store is shared by all tests here, so its initial state is taken before the first of them
 * changes it.
 */
const fresh = useOfflineStore.getState();

beforeAll(async () => {
  const ofModules =
    'modules academic academicPage addEventModal calendar finance projects projectsPage';
  const ofForms = 'recipes recurringTransactionModal selfcare transactionDetails transactionModal';
  // Thirteen names in one list. The Spanish labels and values expected below come from these
  // texts, and `ConflictDifference` is imported along with them, so that the dialog's lazy import
  // finds it loaded.
  const names = `${ofModules} ${ofForms}`.split(' ');
  await Promise.all([
    ...names.map((name) => loadTexts('es', name)),
    import('./ConflictDifference'),
  ]);
});

beforeEach(() => {
  // `true` replaces the state instead of merging, which also removes a mocked `resolveConflict`
  // that an earlier test has put there.
  useOfflineStore.setState(fresh, true);
  // Comes before rendering, so that the pill's timer already runs on the fake clock.
  vi.useFakeTimers();
  render(
    <QueryClientProvider client={queryClient}>
      <TranslationProvider>
        <SyncStatusPill />
        <ConflictDialog />
        <ToastHost />
      </TranslationProvider>
    </QueryClientProvider>,
  );
});

afterEach(() => {
  // Unmounts while the clock is still fake, so the pill clears its timer on the clock that made
  // it.
  cleanup();
  vi.useRealTimers();
});

/**
 * A pill on its way out still has its text but no `data-shown`, and so counts as undefined here.
 */
const shown = () => document.querySelector('[role=status] [data-shown]')?.textContent;

// Each state is merged into the initial one, so what a row leaves out keeps its first value.
// Several rows set two conditions at once to fix which wins: a pending change over probing, and
// changes left behind over a finished sync.
test.each([
  [{ online: true }, undefined],
  [{ online: false }, 'Sin conexión'],
  [{ online: false, probing: true }, 'Intentando conectar…'],
  [{ online: false, probing: true, pending: 1 }, 'Sin conexión · 1 cambio pendiente'],
  [{ online: false, pending: 4 }, 'Sin conexión · 4 cambios pendientes'],
  [{ online: true, probing: true, pending: 4 }, 'Sincronizando 4 cambios…'],
  [{ online: true, pending: 1 }, 'Sincronizando 1 cambio…'],
  [{ online: true, probing: true }, 'Sincronizando…'],
  [
    { online: true, leftBehind: 2, lastSyncedSomething: true, lastSyncAt: 1 },
    '2 cambios esperan a que inicies sesión',
  ],
])('%j reads "%s"', (state, text) => {
  act(() => useOfflineStore.setState(state));
  expect(shown()).toBe(text);
});

test('changes of a suspended account wait', () => {
  act(() => {
    // The key has the form that `useUserStatus` builds. Without the suspension, the same store
    // state would read 'Sincronizando 1 cambio…'.
    queryClient.setQueryData(['user', NOBODY], { is_suspended: true });
    useOfflineStore.setState({ online: true, pending: 1 });
  });
  expect(shown()).toBe('1 cambio pendiente');
  // The query client outlives the test, and the later ones must not find a suspended account in
  // it.
  queryClient.clear();
});

test('what has arrived is said for a moment', () => {
  act(() => useOfflineStore.getState().setLastSyncAt(Date.now(), true));
  expect(shown()).toBe('Sincronizado');
  // Exactly `SYNCED_MS`; a longer display time there needs a larger step here.
  act(() => vi.advanceTimersByTime(3000));
  expect(shown()).toBeUndefined();
});

test('a conflict stays until the user has chosen', async () => {
  // The mock leaves the conflict in the store, so the same dialog stays open and can take two
  // choices in a row.
  const resolveConflict = vi.fn();
  // `lists_version` exists only in the user's row and must not turn up as a field: the text
  // expected below has the servings alone.
  const conflict = {
    id: 'op_1',
    table: 'recipes',
    localRow: { servings: 5, lists_version: crypto.randomUUID() },
    serverRow: { title: 'Sopa', servings: 10 },
  };
  // One toast comes before the conflict and one after it. Neither may be visible while the dialog
  // asks, whereas an error still has to get through.
  act(() => showToast({ message: 'Guardado' }));
  act(() => useOfflineStore.setState({ resolveConflict, conflicts: [conflict as never] }));
  act(() => showToast({ message: 'Guardado' }));
  expect(screen.queryByText('Guardado')).toBeNull();
  act(() => showError('No se pudo guardar'));
  expect(screen.getByText('No se pudo guardar')).toBeTruthy();
  const dialog = screen.getByRole('dialog', { name: 'Conflicto de Sincronización' });
  expect(dialog.textContent).toContain('"Recetas"');
  // `textContent` joins everything without spaces: the name, both headings, the field 'Porciones',
  // 10 from the server, 5 from the user, then the '1.' of the first explanation. It has to be
  // waited for, as the details appear only after an asynchronous read.
  await vi.waitFor(() =>
    expect(dialog.textContent).toContain('SopaEn el servidorTu ediciónPorciones1051. Conservar'),
  );
  // Escape must neither close the dialog nor choose: the buttons are still found afterwards, and
  // the calls checked at the end are those of the two clicks.
  fireEvent.keyDown(dialog, { key: 'Escape' });
  for (const name of ['Combinar', 'Forzar versión local']) {
    fireEvent.click(screen.getByRole('button', { name }));
  }
  expect(resolveConflict.mock.calls).toEqual([
    ['op_1', 'merge'],
    ['op_1', 'local'],
  ]);
});

/**
 * Real UUIDs, because `valueText` looks up a row only for a value of that form; other text is
 * shown as it is.
 */
const FOOD = { id: crypto.randomUUID(), name: 'Comida' };
const ACCOUNT = { id: crypto.randomUUID(), name: 'Ahorros', currency: 'COP' };

// Table, server's columns, user's columns, expected text. An empty side leaves a gap, as in
// 'Prioridad:  / Hacer Primero', and some texts contain a slash themselves, such as 'Examen /
// Evaluación'. The amount 30 on both sides is still a difference, since one is in COP and the
// other in USD. The differing `color` of the calendar event is not listed.
test.each([
  ['dev_projects', { category: 'dev' }, { category: 'study' }, 'Categoría: Desarrollo / Estudio'],
  [
    'dev_projects',
    { priority: null },
    { priority: 'urgent_important' },
    'Prioridad:  / Hacer Primero',
  ],
  [
    'dev_project_tasks',
    { stage: 'todo' },
    { stage: 'done' },
    'Fase Kanban: Por Hacer / Completado',
  ],
  [
    'academic_projects',
    { status: 'in_progress' },
    { status: 'pending' },
    'Estado: En progreso / Pendiente',
  ],
  [
    'academic_projects',
    { type: 'exam' },
    { type: 'project' },
    'Tipo: Examen / Evaluación / Trabajo / Proyecto',
  ],
  [
    'recipes',
    { category: 'lunch' },
    { category: 'high_protein' },
    'Categoría: Almuerzo / Alta Proteína',
  ],
  ['recipes', { difficulty: 'easy' }, { difficulty: 'hard' }, 'Dificultad: Fácil / Difícil'],
  ['selfcare_meals', { type: 'snack' }, { type: 'dinner' }, 'Tipo de Comida: Snack / Cena'],
  [
    'calendars',
    { type: 'event' },
    { type: 'tracking' },
    'Tipo de Calendario: Eventos / Tracking (Continuo)',
  ],
  ['finance_transactions', { category_id: FOOD.id }, { category_id: null }, 'Categoría: Comida / '],
  [
    'finance_transactions',
    { account_id: ACCOUNT.id, amount: 12000.5 },
    { amount: 30000 },
    `Cantidad: ${formatCurrency(12000.5, 'COP', 'es')} / ${formatCurrency(30000, 'COP', 'es')}`,
  ],
  [
    'finance_transactions',
    { account_id: ACCOUNT.id, amount: 30 },
    { amount: 30, entered_in: 'USD' },
    `Cantidad: ${formatCurrency(30, 'COP', 'es')} / ${formatCurrency(30, 'USD', 'es')}`,
  ],
  [
    'finance_transactions',
    { date: '2026-12-25', description: null },
    { date: '2026-12-26', description: 'Tarde' },
    'Fecha: 25 dic 2026 / 26 dic 2026, Nota:  / Tarde',
  ],
  [
    'calendar_events',
    { recurrence_frequency: 'weekly', is_all_day: false, color: 'red' },
    { recurrence_frequency: 'monthly', is_all_day: true, color: 'blue' },
    'Todo el día: No / Sí, Frecuencia: Semanalmente / Mensualmente',
  ],
  [
    'academic_subjects',
    { schedule: [{ day: 1, startTime: '08:00', endTime: '10:00' }] },
    { schedule: [{ day: '2', startTime: '08:00', endTime: '10:00', classroom: 'A1' }] },
    'Horario de clases: Lunes 08:00 - 10:00 / Martes 08:00 - 10:00 A1',
  ],
])('a conflict in %s names the field of %j and %j: %s', (table, serverRow, localRow, shown) => {
  // Names and currencies are looked up in the lists that the query cache holds, so the category
  // and the account have to be there first.
  queryClient.setQueryData(['finance_categories'], [FOOD]);
  queryClient.setQueryData(['finance_accounts'], [ACCOUNT]);
  const conflict = { table, serverRow, localRow };
  // Nothing related is passed, so COP can come only from the cached account.
  const inWords = differences(conflict, {}, { t: translate, language: 'es' }).map(
    ({ field, texts }) => `${field}: ${texts.join(' / ')}`,
  );
  expect(inWords.join(', ')).toBe(shown);
});

test('two versions of a grade are shown on the scale that the grades have now', () => {
  // `related` stands for what was read from the server. The user's grade is always entered on the
  // scale from 0 to 5.
  const shownOf = (related: object, average: number, stored = 80) => {
    const localRow = { average, entered_scale: '0.0 - 5.0' };
    const conflict = { table: 'academic_grades', serverRow: { average: stored }, localRow };
    return differences(conflict, { ...related }, { t: translate, language: 'es' });
  };
  const scale = '0 - 100';
  // 4.5 of 5 is 90 of 100.
  expect(shownOf({ scale }, 4.5)).toEqual([{ field: 'Nota', texts: ['80', '90'] }]);
  // 4 of 5 is 80 of 100, the stored grade, so the numbers differ but no field is listed.
  expect(shownOf({ scale }, 4)).toEqual([]);
  // On one and the same scale nothing is converted, and 4.25 keeps both decimals.
  expect(shownOf({ scale: '0.0 - 5.0' }, 4.3, 4.25)).toMatchObject([{ texts: ['4.25', '4.3'] }]);
  // With no scale known, the numbers are shown as entered, in the Spanish format with a comma.
  expect(shownOf({}, 4.5)).toMatchObject([{ texts: ['80', '4,5'] }]);
});

test('of two versions of a recipe’s list only the lines that differ are shown', () => {
  // `flour` and `less` share a name and differ in the amount, so they count as two different
  // lines.
  const [flour, less, water] = [
    { name: 'Harina', amount: '500 g' },
    { name: 'Harina', amount: '450 g' },
    { name: 'Agua', amount: '300 ml' },
  ];
  // The server's row is empty: the stored list reaches `differences` through `related`, the user's
  // through `new_lists`.
  const shownOf = (recipe_ingredients: object[], own: object[]) => {
    const localRow = { new_lists: { recipe_ingredients: own }, lists_version: crypto.randomUUID() };
    const conflict = { table: 'recipes', serverRow: {}, localRow };
    const language = { t: translate, language: 'es' } as const;
    return differences(conflict, { recipe_ingredients }, language).map(({ texts }) => texts);
  };
  // The water is in both lists and drops out.
  expect(shownOf([flour, water], [less, water])).toEqual([['Harina 500 g', 'Harina 450 g']]);
  // A line that the user has removed leaves the user's side empty.
  expect(shownOf([flour, water], [flour])).toEqual([['Agua 300 ml', '']]);
  // Here no line is missing on either side, so both lists are shown in full to make the order
  // visible.
  expect(shownOf([flour, water], [water, flour])).toEqual([
    ['Harina 500 g, Agua 300 ml', 'Agua 300 ml, Harina 500 g'],
  ]);
});
