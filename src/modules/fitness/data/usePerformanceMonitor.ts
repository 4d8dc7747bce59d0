/*
 * Hands timing helpers to a component and stores how long it stayed mounted, as a metric that is
 * written when it unmounts.
 */
import { useEffect } from 'react';
import { type PerformanceMetric, storeMetric, timed } from '@/core/performanceMetrics';

function recordMetric(metric: PerformanceMetric) {
  void storeMetric(metric);
  navigator.serviceWorker?.controller?.postMessage({ type: 'record_performance', metric });
}

const monitorApiCall = <Result>(call: () => Promise<Result>, name: string) =>
  timed(call, { type: 'api_call', name });

/** Records on the device how long the page was open. */
export function usePerformanceMonitor() {
  useEffect(() => {
    const start = performance.now();
    // Read on mount, because by the time of the cleanup the address may already be that of the
    // next page.
    const component = location.pathname;
    return () =>
      void storeMetric({
        type: 'component_mount',
        component,
        duration: performance.now() - start,
        success: true,
      });
  }, []);
  return { recordMetric, monitorApiCall };
}
