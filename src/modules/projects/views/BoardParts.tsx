/*
 * Supplies the small pieces that board views put together: shared class names for cards and drop
 * targets, an icon tile, a counter, a notice for empty places and two buttons that open a project.
 * They keep no state; the buttons hand the whole project to the caller's onSelect.
 */
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import type { WorkspaceProject } from '../rules/projects';

export const CARD =
  'control-card @container flex flex-col gap-2 p-3 md:cursor-grab md:active:cursor-grabbing';
/**
 * An outline takes no room and the negative offset draws it inside the edge, so nothing shifts
 * while a card hovers.
 */
export const DROP_MARK = 'outline-2 -outline-offset-2 outline-primary outline-dashed';

/**
 * The background is a tint of the current text colour, so color has to be a class that sets one.
 */
export function PlaceIcon({ icon, color }: { icon: string; color: string }) {
  return (
    <span
      className={`flex size-8 shrink-0 items-center justify-center rounded-lg bg-current/12 ${color}`}
    >
      <Icon name={icon} size={20} />
    </span>
  );
}

export function CountBadge({ count }: { count: number }) {
  return (
    <span className="rounded-full bg-surface-container-highest px-2 py-0.5 text-xs font-semibold tabular-nums">
      {count}
    </span>
  );
}

export function EmptyPlace({
  icon,
  isTarget,
  text,
}: {
  icon?: string;
  isTarget?: boolean;
  text?: string;
}) {
  // A given text wins over both standard ones, whatever isTarget says.
  const { t } = useTranslation();
  return (
    <p className="flex flex-col items-center gap-2 py-8 text-sm text-on-surface-variant">
      {icon && <Icon name={icon} size={28} />}
      {text ?? t(isTarget ? 'projectsPage.dropHere' : 'projectsPage.empty')}
    </p>
  );
}

interface ProjectLinkProps {
  project: WorkspaceProject;
  onSelect: (project: WorkspaceProject) => void;
}

/** The body of a project's own card. */
export function ProjectSummary({
  project,
  onSelect,
  clamp = 'line-clamp-1',
}: ProjectLinkProps & { clamp?: string }) {
  return (
    <button type="button" onClick={() => onSelect(project)} className="group min-h-8 text-left">
      <span className="block text-sm font-semibold group-hover:text-primary">{project.title}</span>
      <span className={`text-xs text-on-surface-variant ${clamp}`}>{project.description}</span>
    </button>
  );
}

/** Names the project on the card of one of its tasks. */
export function ProjectLink({ project, onSelect, icon }: ProjectLinkProps & { icon: string }) {
  // The visible name is cut to one line, so the title attribute keeps it readable in full.
  return (
    <button
      type="button"
      title={project.title}
      onClick={() => onSelect(project)}
      className="flex min-h-9 min-w-0 flex-1 basis-16 items-center gap-1 text-xs text-on-surface-variant hover:text-primary pointer-fine:min-h-7"
    >
      <Icon name={icon} size={16} />
      <span className="truncate">{project.title}</span>
    </button>
  );
}
