/*
 * Holds the button looks that cards and pickers share, and the chip that stands for a subject. The
 * chip keeps no state: isChosen decides its colours, its check mark and the pressed state that
 * assistive technology reads.
 */
import { Icon } from '@/ui/Icon';
import { getSubjectStyles } from '../rules/colors';

/** The classes of a card that is one button. */
export const CARD_BUTTON =
  'control-card w-full text-left transition hover:bg-surface-container active:scale-[0.99]';

export const DASHED_BUTTON =
  'flex items-center justify-center gap-2 rounded-2xl border-2 border-outline-variant border-dashed font-medium text-on-surface-variant transition hover:border-primary hover:text-primary active:scale-[0.98]';

interface SubjectChipProps {
  /**
   * Asks for a name and a colour alone, so an object that is not a whole subject row fits too.
   */
  subject: { name: string; color: string | null };
  isChosen: boolean;
  onPress: () => void;
}

export function SubjectChip({ subject, isChosen, onPress }: SubjectChipProps) {
  // The solid style is for the chosen chip; the tint needs its own text colour beside it.
  const { solid, tint, text } = getSubjectStyles(subject.color);
  return (
    <button
      type="button"
      aria-pressed={isChosen}
      onClick={onPress}
      className={`flex min-h-11 max-w-64 shrink-0 items-center gap-1.5 rounded-full px-4 text-sm font-medium transition pointer-fine:min-h-9 ${isChosen ? `${solid} shadow-sm` : `${tint} ${text}`}`}
    >
      {isChosen && <Icon name="check" size={18} />}
      <span className="truncate">{subject.name}</span>
    </button>
  );
}
