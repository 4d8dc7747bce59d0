/*
 * Shows the state of the connection and of the offline queue, and offers ways to provoke both: a
 * timed request to the API, simulated network events, and buttons to process or empty the queue.
 * The badge and the count are read from the offline store, so nothing here sets them directly. The
 * result of the ping is the only state of its own.
 */
import { useState } from 'react';
import { apiClient } from '@/core/data/rest';
import { showToast } from '@/core/notices/toast';
import { clearQueue, flushQueue, useOfflineStore } from '@/core/offline';
import { errorText } from '@/ui/Field';
import { PillButton } from '@/ui/PillButton';
import { useRunOnce } from '@/ui/useRunOnce';
import { showStaffError, showSuccess } from '../shared/feedback';
import { Card } from '../shared/layout';
import { Chip, Notice } from '../shared/tones';

/** Milliseconds until the API has answered. */
async function pingBackend() {
  // Set once, before the first request: when that takes 80 ms to fail and the fallback 120 ms to
  // answer, the result is 200. `performance.now()` isn't affected when the system clock is
  // adjusted.
  const start = performance.now();
  // The ping as a whole fails only when the fallback is rejected too.
  await apiClient.get('/routines/me').catch(() => {
    console.warn('Ping endpoint 1 failed, trying fallback...');
    return apiClient.get('/api/exercises?page=0&size=1');
  });
  return Math.round(performance.now() - start);
}

function simulateOffline() {
  // Reaches the listeners on the window, but the real connection and `navigator.onLine` stay as
  // they are.
  dispatchEvent(new Event('offline'));
  showToast({ message: 'Simulado evento OFFLINE', icon: 'wifi_off', type: 'warning' });
}

function simulateOnline() {
  // Also the way back from a simulated loss: the browser sends an event of its own only when its
  // real state changes.
  dispatchEvent(new Event('online'));
  showToast({ message: 'Simulado evento ONLINE', icon: 'wifi', type: 'success' });
}

const processQueue = () =>
  void flushQueue().then(
    () => showSuccess('Procesamiento de cola offline ejecutado', 'sync'),
    (error) => showStaffError(`Error al procesar cola: ${errorText(error)}`),
  );

/**
 * Leaves the displayed count alone; that follows `pending` in the store.
 */
const emptyQueue = () =>
  void clearQueue().then(
    () => showSuccess('Cola offline vaciada', 'delete_sweep'),
    () => showStaffError('Error al vaciar cola'),
  );

export function NetworkSection() {
  const online = useOfflineStore((store) => store.online);
  const pending = useOfflineStore((store) => store.pending);
  // Undefined until the first ping has ended, which keeps the notice away. A later ping leaves the
  // old result in place until it has one of its own.
  const [result, setResult] = useState<{ ok: boolean; text: string }>();
  const ping = useRunOnce((error) => {
    setResult({ ok: false, text: `Error: ${errorText(error)}` });
    showStaffError('Error de ping al backend');
  });

  // Catches nothing itself: a failed ping skips both lines after the wait, and the handler given
  // to `useRunOnce` reports the error.
  async function measure() {
    const latency = await pingBackend();
    setResult({ ok: true, text: `Latencia: ${latency} ms` });
    showSuccess(`Backend online (${latency}ms)`, 'network_ping');
  }

  return (
    <Card
      icon="router"
      title="Diagnóstico de Red y Sincronización"
      action={<Chip tone={online ? 'success' : 'error'}>● {online ? 'Online' : 'Offline'}</Chip>}
    >
      <Card
        title="Ping Servidor Backend"
        subtitle="Prueba latencia de respuesta en endpoints autenticados."
        action={
          <PillButton
            icon="network_ping"
            isBusy={ping.isRunning}
            onClick={() => void ping.run(measure)}
          >
            Probar Conexión
          </PillButton>
        }
      >
        {result && <Notice tone={result.ok ? 'success' : 'error'}>{result.text}</Notice>}
      </Card>
      <div className="grid grid-cols-1 gap-3 md:grid-cols-2">
        <Card title="Simulador de Estado de Red">
          <div className="flex flex-wrap gap-2 *:grow">
            <PillButton tone="warning" icon="wifi_off" onClick={simulateOffline}>
              Simular Offline
            </PillButton>
            <PillButton tone="success" icon="wifi" onClick={simulateOnline}>
              Simular Online
            </PillButton>
          </div>
        </Card>
        <Card title="Cola de Sync Offline" action={<Chip>{pending} peticiones</Chip>}>
          <div className="flex flex-wrap gap-2 *:grow">
            <PillButton icon="sync" onClick={processQueue}>
              Procesar Cola
            </PillButton>
            <PillButton tone="error" icon="delete_sweep" onClick={emptyQueue}>
              Vaciar Cola
            </PillButton>
          </div>
        </Card>
      </div>
    </Card>
  );
}
