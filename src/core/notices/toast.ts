export interface ToastDetail {
  message: string;
  icon?: string;
  /** CSS classes of the icon's tile, e.g. `bg-error text-on-error`. */
  colorClass?: string;
  /** Milliseconds until the toast goes. */
  duration?: number;
  action?: { label: string; onClick: () => void };
  type?: 'success' | 'warning' | 'error' | 'info';
}

const KEPT_KEY = 'toast_after_load';

/** Works outside components too; the newest toast replaces the one shown. */
export function showToast(detail: ToastDetail) {
  window.dispatchEvent(new CustomEvent('show-toast', { detail }));
}

export const showError = (message: string, more?: Partial<ToastDetail>) =>
  showToast({ message, icon: 'error', colorClass: 'bg-error text-on-error', ...more });

/** Shows the toast after the next page load. */
export function toastAfterLoad(detail: Omit<ToastDetail, 'action'>) {
  try {
    sessionStorage.setItem(KEPT_KEY, JSON.stringify(detail));
  } catch {}
}

export function showKeptToast() {
  try {
    const kept = sessionStorage.getItem(KEPT_KEY);
    sessionStorage.removeItem(KEPT_KEY);
    if (kept) showToast(JSON.parse(kept));
  } catch {}
}
