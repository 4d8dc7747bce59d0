export interface ToastDetail {
  message: string;
  icon?: string;
  /** Style classes of the icon's tile, e.g. `bg-error text-on-error`. */
  colorClass?: string;
  /** Milliseconds until the toast goes. */
  duration?: number;
  action?: { label: string; onClick: () => void };
  type?: 'success' | 'warning' | 'error' | 'info';
}

/** Any part of the application may say something; the newest toast replaces the one shown. */
export function showToast(detail: ToastDetail) {
  window.dispatchEvent(new CustomEvent('show-toast', { detail }));
}
