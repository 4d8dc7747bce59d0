import { Icon } from './Icon';

interface IconTileProps {
  icon: string;
  /** Background and text classes. */
  color?: string;
  className?: string;
}

/** The tinted square at the start of a row or a card. */
export function IconTile({
  icon,
  color = 'bg-primary/10 text-primary',
  className = '',
}: IconTileProps) {
  return (
    <span
      className={`flex size-10 shrink-0 items-center justify-center rounded-xl ${color} ${className}`}
    >
      <Icon name={icon} size={22} />
    </span>
  );
}
