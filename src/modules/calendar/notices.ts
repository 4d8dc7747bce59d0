import { showToast } from '@/core/notices/toast';

export const showFailure = (message: string) =>
  showToast({ message, icon: 'error', colorClass: 'bg-error text-on-error' });
