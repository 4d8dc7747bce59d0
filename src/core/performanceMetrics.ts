import { ObjectStore } from './device/indexedDb';

export interface PerformanceMetric {
  type: string;
  success: boolean;
  [field: string]: unknown;
}

/** Shared by the fitness page and its worker. */
export const metrics = new ObjectStore('FitnessPerformanceDB', 'performance_metrics', {
  keyPath: 'id',
  autoIncrement: true,
});

/** Never throws: a lost metric must not fail what it measures. */
export async function storeMetric(metric: PerformanceMetric) {
  try {
    await metrics.put({ ...metric, timestamp: new Date().toISOString() });
  } catch (error) {
    console.error('Error recording performance metric:', error);
  }
}

/** Runs a request and stores its duration and status. */
export async function timed<Result>(
  call: () => Promise<Result>,
  fields: { type: string; [field: string]: unknown },
) {
  const start = performance.now();
  const store = (outcome: { status: number; success: boolean; error?: string }) =>
    void storeMetric({ ...fields, duration: performance.now() - start, ...outcome });
  try {
    const result = await call();
    const { status = 200, ok = true } = Object(result);
    store({ status, success: ok });
    return result;
  } catch (error) {
    const { status = 0, message } = Object(error);
    store({ status, success: false, error: message });
    throw error;
  }
}
