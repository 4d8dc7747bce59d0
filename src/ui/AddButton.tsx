import { PillButton } from './PillButton';

interface AddButtonProps {
  onPress: () => void;
  children: string;
}

/** Beside the heading of a list. */
export function AddButton({ onPress, children }: AddButtonProps) {
  return (
    <PillButton icon="add" onClick={onPress}>
      {children}
    </PillButton>
  );
}
