/*
 * Puts an icon in front of a title text, in the primary colour unless another class is given.
 */
import { Icon } from '@/ui/Icon';

interface IconTitleProps {
  icon: string;
  color?: string;
  children: string;
}

export function IconTitle({ icon, color = 'text-primary', children }: IconTitleProps) {
  return (
    <span className="flex items-center gap-2">
      <Icon name={icon} className={color} />
      {children}
    </span>
  );
}
