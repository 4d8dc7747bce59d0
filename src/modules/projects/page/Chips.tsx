/*
 * Draws the small rounded labels of the project pages: a plain one, one for a project's category
 * and one that can be pressed. They share the CHIP classes, and the category chip only looks up a
 * name and icon before handing them to Chip.
 */
import type { ComponentProps } from 'react';
import { Icon } from '@/ui/Icon';
import { useProjectCategories } from '../data/categories';
import { resolveProjectCategory } from '../rules/categories';
import type { WorkspaceProject } from '../rules/projects';

interface ChipProps {
  label: string;
  icon?: string;
  color?: string;
}

/**
 * bg-current tints the background with the text colour, so a single class such as text-primary
 * sets both.
 */
const CHIP =
  'inline-flex max-w-full min-w-0 items-center gap-1 rounded-full bg-current/8 px-2.5 text-xs font-semibold';

export function Chip({ label, icon, color = 'text-primary' }: ChipProps) {
  return (
    <span className={`${CHIP} min-h-7 ${color}`}>
      {icon && <Icon name={icon} size={16} />}
      <span className="truncate">{label}</span>
    </span>
  );
}

export function CategoryChip({ project }: { project: WorkspaceProject }) {
  const { name, icon } = resolveProjectCategory(project, useProjectCategories());
  return <Chip label={name} icon={icon} />;
}

type ChipButtonProps = Omit<ChipProps, 'label'> & ComponentProps<'button'> & { endIcon?: string };

/** As small as a chip to the eye, and 44 px high to the finger. */
export function ChipButton({
  icon,
  endIcon,
  color = 'text-primary',
  children,
  className = '',
  ...button
}: ChipButtonProps) {
  // The touch area is 28 px plus 8 above and 8 below. type stands before the spread, so a caller
  // can override it.
  return (
    <button
      type="button"
      {...button}
      className={`${CHIP} relative min-h-7 transition after:absolute after:inset-x-0 after:-inset-y-2 hover:bg-current/15 pointer-fine:after:hidden ${color} ${className}`}
    >
      {icon && <Icon name={icon} size={16} />}
      {children && <span className="truncate">{children}</span>}
      {endIcon && <Icon name={endIcon} size={16} />}
    </button>
  );
}
