/*
 * Shows a message as a toast with the error look.
 */
import { showToast } from '@/core/notices/toast';

export const showError = (message: string) => showToast({ message, icon: 'error', type: 'error' });
