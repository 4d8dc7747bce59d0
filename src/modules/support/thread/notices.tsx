import { Icon } from '@/ui/Icon';

/** A quiet sentence in the thread, under an icon. */
export function ThreadNotice({ icon, children }: { icon: string; children: string }) {
  return (
    <p className="flex flex-col items-center gap-2 py-6 text-center text-sm text-on-surface-variant">
      <Icon name={icon} size={32} />
      {children}
    </p>
  );
}

/** In place of the reply form until staff have taken the ticket. */
export function WaitingNotice({ children }: { children: string }) {
  return (
    <p className="flex items-center justify-center gap-3 py-2 text-sm text-on-surface-variant">
      <Icon name="hourglass_empty" className="text-amber-600 motion-safe:animate-pulse" />
      {children}
    </p>
  );
}
