/*
 * Lists what localStorage holds, by key and size, and clears two parts of it: the exercise cache
 * and the active workout. The list is a snapshot in state, taken on mounting and again after each
 * clearing, so what other code writes in between doesn't show until then.
 */
import { useState } from 'react';
import { readLocal, removeLocal, removeLocalBeginning } from '@/core/device/localValues';
import { PillButton } from '@/ui/PillButton';
import { showSuccess } from '../shared/feedback';
import { Card } from '../shared/layout';
import { Chip } from '../shared/tones';

/**
 * Takes a length in characters, 1024 to the KB: 1536 gives '1.50'.
 */
const toKb = (size: number) => (size / 1024).toFixed(2);

/** The entries of localStorage, largest first. */
function measureStorage() {
  try {
    // The key counts as well as its value: 5 characters of key and 4 of value make 9. A value that
    // can't be read counts as 0.
    return Object.keys(localStorage)
      .map((key) => ({ key, size: key.length + (readLocal(key)?.length ?? 0) }))
      .sort((a, b) => b.size - a.size);
  } catch {
    // Touching localStorage throws where the browser blocks it; the panel then shows no keys and
    // 0.00 KB instead of failing.
    return [];
  }
}

export function StorageSection() {
  const [entries, setEntries] = useState(measureStorage);
  const total = entries.reduce((sum, { size }) => sum + size, 0);

  function clearExercises() {
    removeLocal('exercise_cache_v3');
    removeLocal('exercise_filters_cache_v3');
    // Has to follow the removals, or the list and the total would still contain the cleared keys.
    setEntries(measureStorage());
    showSuccess('Caché de ejercicios y filtros borrada', 'delete');
  }

  function clearWorkout() {
    // Names the beginning of the keys, not one whole key as above.
    removeLocalBeginning('active_workout_session');
    setEntries(measureStorage());
    showSuccess('Sesión de entrenamiento activo eliminada', 'cleaning_services');
  }

  return (
    <Card
      icon="database"
      title={`Almacenamiento Local y Caché (${toKb(total)} KB)`}
      action={<Chip>{entries.length} claves</Chip>}
    >
      <div className="grid grid-cols-1 gap-3 md:grid-cols-2">
        <Card
          title="Caché de Ejercicios (v3)"
          subtitle="Limpiar catálogo de ejercicios en localStorage"
          action={
            <PillButton tone="error" onClick={clearExercises}>
              Limpiar
            </PillButton>
          }
        />
        <Card
          title="Sesión Entrenamiento Activo"
          subtitle="Borrar progreso recuperable de rutina activa"
          action={
            <PillButton tone="warning" onClick={clearWorkout}>
              Resetear
            </PillButton>
          }
        />
      </div>
      <h4 className="text-sm font-semibold">Principales Claves Guardadas:</h4>
      <ul className="divide-y divide-outline-variant/60 font-mono text-xs">
        {entries.map(({ key, size }) => (
          <li key={key} className="flex justify-between gap-3 py-2">
            <span className="truncate">{key}</span>
            <span className="shrink-0 text-on-surface-variant">{toKb(size)} KB</span>
          </li>
        ))}
      </ul>
    </Card>
  );
}
