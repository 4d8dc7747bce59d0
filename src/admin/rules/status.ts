/**
 * Splits milliseconds into days, hours and minutes, dropping leading units that are zero:
 * 5,400,000 reads '1h 30m'.
 */
export function formatUptime(ms: number | null | undefined): string {
  if (typeof ms !== 'number') return '—';
  const minutes = Math.floor(ms / 60_000);
  const days = Math.floor(minutes / 1440);
  const hours = Math.floor((minutes % 1440) / 60);
  if (days > 0) return `${days}d ${hours}h ${minutes % 60}m`;
  return hours > 0 ? `${hours}h ${minutes % 60}m` : `${minutes}m`;
}
