import { Icon } from '@/ui/Icon';

interface AddButtonProps {
  onPress: () => void;
  children: string;
}

/** Beside the heading of a list. */
export function AddButton({ onPress, children }: AddButtonProps) {
  return (
    <button
      type="button"
      onClick={onPress}
      className="flex min-h-11 shrink-0 items-center gap-1 rounded-full bg-primary/10 px-4 text-sm font-semibold text-primary transition hover:bg-primary/20 active:scale-95"
    >
      <Icon name="add" size={18} />
      {children}
    </button>
  );
}
