/*
 * Draws a round-cornered icon button fixed to the lower right of the screen.
 */
import { Icon } from '@/ui/Icon';

interface FloatingButtonProps {
  icon: string;
  /**
   * Names the button for screen readers and as a tooltip, since the icon is its sole content.
   */
  label: string;
  onPress: () => void;
}

/**
 * With a 16px rem, a 1280px window puts it 640 − 496 = 144px from the right; narrow ones keep
 * 20px.
 */
export function FloatingButton({ icon, label, onPress }: FloatingButtonProps) {
  return (
    <button
      type="button"
      aria-label={label}
      title={label}
      onClick={onPress}
      className="fixed right-[max(1.25rem,50vw-31rem)] bottom-[calc(1.25rem+env(safe-area-inset-bottom))] z-30 flex size-14 items-center justify-center rounded-2xl bg-primary text-on-primary shadow-lg shadow-primary/30 transition hover:brightness-110 active:scale-95"
    >
      <Icon name={icon} size={28} />
    </button>
  );
}
