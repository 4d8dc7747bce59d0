/*
 * Renders whichever project sheet is open: the explorer, the editor, the details or the delete
 * dialog. The parent owns that choice, and sheets lead to one another by calling open with a new
 * value, which replaces the current sheet. Deleting runs in stages: the project is removed, an
 * undo is offered, and the bin is emptied later unless the undo came first.
 */
import { showUndoToast } from '@/core/notices/undo';
import { useTranslation } from '@/core/texts';
import { lazySheet } from '@/ui/lazySheet';
import type { CloseSheet } from '@/ui/useSheet';
import { offerRetry } from '../data/notices';
import {
  useDeleteWorkspaceProject,
  useEmptyProjectBin,
  useRestoreWorkspaceProject,
} from '../data/projects';
import type { FocusTask } from '../focus/useFocusTimer';
import type { WorkspaceProject } from '../rules/projects';
import type { ViewMode } from '../rules/vocabulary';

/**
 * The dynamic imports keep the code of the sheets out of this module, so it can be loaded
 * separately.
 */
const ProjectEditorModal = lazySheet(
  async () => (await import('../editors/ProjectEditorModal')).ProjectEditorModal,
);
const ProjectOverviewModal = lazySheet(
  async () => (await import('./ProjectOverviewModal')).ProjectOverviewModal,
);
const ProjectsExplorerModal = lazySheet(
  async () => (await import('./ProjectsExplorerModal')).ProjectsExplorerModal,
);
const DeleteDialog = lazySheet(async () => (await import('@/ui/DeleteDialog')).DeleteDialog);

/**
 * Must stay below BIN_KEPT_MS, or undo could be offered for a project already gone from the bin.
 * As set, 9 seconds lie between the two.
 */
const UNDO_MS = 7000;
/** By then a deletion whose answer was lost has been sent again, which may fill the bin. */
const BIN_KEPT_MS = 16_000;

export type OpenSheet =
  | { name: 'explorer'; project?: undefined }
  | { name: 'editor'; project?: WorkspaceProject }
  | { name: 'overview' | 'delete'; project: WorkspaceProject };

interface ProjectSheetsProps {
  sheet: OpenSheet | undefined;
  open: (sheet: OpenSheet) => void;
  close: CloseSheet;
  projects: WorkspaceProject[];
  viewMode: ViewMode;
  onOpenPomodoro: (task: FocusTask) => void;
}

export function ProjectSheets({
  sheet,
  open,
  close,
  projects,
  viewMode,
  onOpenPomodoro,
}: ProjectSheetsProps) {
  const { t } = useTranslation();
  const deleteWithUndo = useDeleteWithUndo();
  // Has to come after the hooks, as React needs the same hooks on each render, with or without a
  // sheet.
  if (!sheet) return null;
  const onEdit = (project?: WorkspaceProject) => open({ name: 'editor', project });
  const onDelete = (project: WorkspaceProject) => open({ name: 'delete', project });

  if (sheet.name === 'explorer') {
    return (
      <ProjectsExplorerModal
        projects={projects}
        onSelectProject={(project) => open({ name: 'overview', project })}
        onEditProject={onEdit}
        onDeleteProject={onDelete}
        onNewProject={() => onEdit()}
        onClose={close}
      />
    );
  }
  if (sheet.name === 'editor') {
    // Gets the project as it was when the sheet was opened, not the refreshed one used below.
    return <ProjectEditorModal initialData={sheet.project} viewMode={viewMode} onClose={close} />;
  }
  // The open sheet holds an old copy, so the list is asked for the current one. The copy still
  // serves when the project has left the list, as after a deletion.
  const current = projects.find(({ id }) => id === sheet.project.id) ?? sheet.project;
  if (sheet.name === 'overview') {
    return (
      <ProjectOverviewModal
        project={current}
        viewMode={viewMode}
        onEdit={() => onEdit(current)}
        onDelete={() => onDelete(current)}
        onOpenPomodoro={onOpenPomodoro}
        onClose={close}
      />
    );
  }
  return (
    <DeleteDialog
      title={t('projects.deleteTitle')}
      message={t('projects.deleteMessage')}
      onDelete={() => deleteWithUndo(current)}
      onClose={close}
    />
  );
}

function useDeleteWithUndo() {
  const { t } = useTranslation();
  const remove = useDeleteWorkspaceProject();
  const restore = useRestoreWorkspaceProject();
  const emptyBin = useEmptyProjectBin();

  function undo(project: WorkspaceProject) {
    // A failed retry ends up here again, so the offer is renewed until the project is restored.
    restore
      .mutateAsync(project)
      .catch(() => offerRetry(t('projectsPage.restoreFailed'), () => undo(project)));
  }
  return async (project: WorkspaceProject) => {
    // If this rejects, neither the toast nor the timer is set up, and the error goes to the
    // caller.
    await remove.mutateAsync(project.id);
    showUndoToast({
      message: t('projects.projectDeletedToast'),
      duration: UNDO_MS,
      onUndo() {
        // Stops the emptying before the restore begins, as the restore needs the project in the
        // bin. The constant is declared further down, so onUndo must not run before showUndoToast
        // has returned.
        clearTimeout(emptying);
        undo(project);
      },
    });
    const emptying = setTimeout(emptyBin.mutate, BIN_KEPT_MS, project.id);
  };
}
