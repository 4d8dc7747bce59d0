import { useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { showKeptToast, type ToastDetail } from '@/core/notices/toast';
import { useOfflineStore } from '@/core/offline';
import { returnsFocus } from '@/ui/focusArea';
import { Icon } from '@/ui/Icon';

const DURATION_MS = 3000;

interface Toast extends ToastDetail {
  /** Counts the toasts, so that a repeated message animates in again. */
  number: number;
}

/** Whether the toast only confirms something: it reports no failure and has no button. */
const isConfirmation = ({ icon, colorClass, action, type }: ToastDetail) =>
  !colorClass && !action && !type && icon !== 'warning';

function useToast() {
  const [toast, setToast] = useState<Toast>();
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);

  const dismiss = useCallback(() => {
    clearTimeout(timer.current);
    setToast(undefined);
  }, []);

  useEffect(() => {
    let number = 0;
    const show = (event: Event) => {
      const { detail } = event as CustomEvent<ToastDetail>;
      number += 1;
      clearTimeout(timer.current);
      setToast({ ...detail, number });
      timer.current = setTimeout(() => setToast(undefined), detail.duration || DURATION_MS);
    };
    window.addEventListener('show-toast', show);
    showKeptToast();
    return () => {
      window.removeEventListener('show-toast', show);
      clearTimeout(timer.current);
    };
  }, []);

  // While the user is asked about a conflict, that edit isn't saved, so no toast may confirm it.
  const isAsking = useOfflineStore(({ conflicts }) => conflicts.length > 0);
  useLayoutEffect(() => {
    if (isAsking && toast && isConfirmation(toast)) dismiss();
  }, [isAsking, toast, dismiss]);

  return { toast, dismiss };
}

const GAP = 12;

/** On wide screens, a dialog may have its main button where toasts appear: lifts the toast above the button. */
function keepButtonsFree(toast: HTMLElement | null) {
  const place = toast?.parentElement?.getBoundingClientRect();
  if (!toast || !place) return;
  const covered = [
    ...document.querySelectorAll('.dialog-layer:not([data-leaving]) [type="submit"]'),
  ]
    .map((button) => button.getBoundingClientRect())
    .filter(({ top, bottom }) => top < place.bottom + GAP && bottom > place.top - GAP);
  const highest = Math.min(...covered.map(({ top }) => top));
  if (covered.length > 0) toast.style.marginBottom = `${place.bottom - highest + GAP}px`;
}

function place(toast: HTMLElement | null) {
  keepButtonsFree(toast);
  return returnsFocus(toast);
}

/** Shows one toast at a time: a new toast replaces the former. */
export function ToastHost() {
  const { toast, dismiss } = useToast();

  const act = () => {
    dismiss();
    if (typeof toast?.action?.onClick === 'function') toast.action.onClick();
  };

  return (
    <div className="toast-place" role="status">
      {toast && (
        <div key={toast.number} ref={place} className="toast">
          <span
            className={`flex size-9 shrink-0 items-center justify-center rounded-xl ${toast.colorClass || 'bg-primary/15 text-primary'}`}
          >
            <Icon name={toast.icon || 'check_circle'} size={20} />
          </span>
          <span className="min-w-0 flex-1 py-1 text-sm font-medium">{toast.message}</span>
          {toast.action && (
            <button
              type="button"
              className="-my-1 min-h-11 shrink-0 rounded-full px-3 text-sm font-bold text-primary uppercase hover:bg-primary/10"
              onClick={act}
            >
              {toast.action.label}
            </button>
          )}
        </div>
      )}
    </div>
  );
}
