/*
 * Shows a publication's status as a coloured pill with an icon; the words come from the caller.
 */
import { Pill } from '@/ui/Pill';

const LOOKS = {
  pending: { icon: 'hourglass_top', color: 'bg-warning/15 text-warning' },
  approved: { icon: 'check_circle', color: 'bg-success/15 text-success' },
  rejected: { icon: 'cancel', color: 'bg-error/15 text-error' },
  removed: { icon: 'link_off', color: 'bg-surface-container-high text-on-surface-variant' },
};

type PublicationStatus = keyof typeof LOOKS;

interface PublicationStatusChipProps {
  status: string;
  labelOf: (status: PublicationStatus) => string;
}

export function PublicationStatusChip({ status, labelOf }: PublicationStatusChipProps) {
  // A status without an entry in LOOKS, such as 'archived', takes both the look and the label of
  // pending.
  const known = status in LOOKS ? (status as PublicationStatus) : 'pending';
  const { icon, color } = LOOKS[known];
  return (
    <Pill icon={icon} color={color} className="shrink-0">
      {labelOf(known)}
    </Pill>
  );
}
