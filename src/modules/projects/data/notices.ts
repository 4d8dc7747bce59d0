import { showToast, type ToastDetail } from '@/core/notices/toast';

export const showFailure = (message: string, more?: Partial<ToastDetail>) =>
  showToast({ message, icon: 'error', colorClass: 'bg-error text-on-error', ...more });
