/*
 * Shows a toast in error colours, whichever icon is chosen.
 */
import { showToast } from '@/core/notices/toast';

export const showRefusal = (message: string, icon: 'error' | 'warning' = 'error') =>
  showToast({ message, icon, colorClass: 'bg-error text-on-error' });
