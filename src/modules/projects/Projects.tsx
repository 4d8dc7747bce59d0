/*
 * Shows the user's projects in the view chosen in the preferences, with the app bars around it and
 * the sheets on top. Loaded data goes down to the view, and the view answers with callbacks that
 * set one of two sheet states: one for the project sheets, one for the focus timer. Until both
 * projects and tasks are loaded, a fallback takes the place of the header and the view.
 */
import { useTranslation } from '@/core/texts';
import { BottomNav } from '@/ui/chrome/BottomNav';
import { useAddButton, usePageRequest } from '@/ui/chrome/pageRequests';
import { TopAppBar } from '@/ui/chrome/TopAppBar';
import { QueryFallback } from '@/ui/ListState';
import { lazySheet } from '@/ui/lazySheet';
import { useSheet } from '@/ui/useSheet';
import { useViewMode } from './data/preferences';
import { useWorkspaceProjects } from './data/projects';
import type { FocusTask } from './focus/useFocusTimer';
import { keepFocus } from './page/keepFocus';
import { type OpenSheet, ProjectSheets } from './page/ProjectSheets';
import { WorkspaceHeader } from './page/WorkspaceHeader';
import { EisenhowerMatrix } from './views/EisenhowerMatrix';
import { KanbanBoard } from './views/KanbanBoard';
import { ProjectList } from './views/ProjectList';

const PomodoroTimerModal = lazySheet(
  async () => (await import('./focus/PomodoroTimerModal')).PomodoroTimerModal,
);

/**
 * Needs an entry for each view mode, because the mode from the preferences picks the component by
 * its key.
 */
const VIEWS = { list: ProjectList, kanban: KanbanBoard, eisenhower: EisenhowerMatrix };

export default function Projects() {
  const { t } = useTranslation();
  const query = useWorkspaceProjects();
  const viewMode = useViewMode();
  const [sheet, open, close] = useSheet<OpenSheet>();
  // Kept apart from `sheet`, so starting the timer doesn't replace the project sheet that is open.
  const [focusTask, openFocus, closeFocus] = useSheet<FocusTask>();
  const projects = query.data ?? [];
  const View = VIEWS[viewMode];

  useAddButton(() => open({ name: 'editor' }));
  usePageRequest(
    'openProjectId',
    async (id) => {
      // The default also covers a failed refetch: `refetch` then gives undefined, so the cached
      // list is searched once more, finds nothing, and no sheet opens.
      const find = (list = projects) => list.find((one) => one.id === id);
      // The search asks the server, which may know a project that the cached list doesn't.
      const project = find() ?? find(await query.refetch());
      if (project) open({ name: 'overview', project });
    },
    { ready: query.data !== undefined },
  );

  return (
    <>
      <TopAppBar title={t('projects.title')} />
      <main ref={keepFocus} className="page-column flex flex-col gap-4 py-4">
        {query.data ? (
          <>
            <WorkspaceHeader
              viewMode={viewMode}
              count={projects.length}
              onExplore={() => open({ name: 'explorer' })}
              onFocus={() => openFocus({})}
            />
            <View
              projects={projects}
              onSelectProject={(project) => open({ name: 'overview', project })}
              onOpenPomodoro={openFocus}
            />
          </>
        ) : (
          <QueryFallback query={query} />
        )}
      </main>
      <BottomNav />
      <ProjectSheets
        sheet={sheet}
        open={open}
        close={close}
        projects={projects}
        viewMode={viewMode}
        onOpenPomodoro={openFocus}
      />
      {focusTask && <PomodoroTimerModal task={focusTask} onClose={closeFocus} />}
    </>
  );
}
