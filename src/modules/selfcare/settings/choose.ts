import { showToast, type ToastDetail } from '@/core/notices/toast';
import { savePreferences, type UserPreferences } from '@/core/preferences';

/** The store keeps a choice on the device until the server has it, so there is nothing to wait for. */
export function choose(changes: Partial<UserPreferences>, toast: ToastDetail) {
  void savePreferences(changes);
  showToast(toast);
}
