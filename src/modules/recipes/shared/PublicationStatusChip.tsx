import { Icon } from '@/ui/Icon';

const LOOKS = {
  pending: { icon: 'hourglass_top', color: 'bg-warning/15 text-warning' },
  approved: { icon: 'check_circle', color: 'bg-success/15 text-success' },
  rejected: { icon: 'cancel', color: 'bg-error/15 text-error' },
  removed: { icon: 'link_off', color: 'bg-surface-container-high text-on-surface-variant' },
};

export type PublicationStatus = keyof typeof LOOKS;

interface PublicationStatusChipProps {
  status: string;
  labelOf: (status: PublicationStatus) => string;
}

export function PublicationStatusChip({ status, labelOf }: PublicationStatusChipProps) {
  const known = status in LOOKS ? (status as PublicationStatus) : 'pending';
  const { icon, color } = LOOKS[known];
  return (
    <span
      className={`inline-flex shrink-0 items-center gap-1 rounded-full px-2 py-0.5 text-xs font-semibold ${color}`}
    >
      <Icon name={icon} size={14} />
      {labelOf(known)}
    </span>
  );
}
