/*
 * Lists all projects with a search field and category filters, and opens, edits or deletes one
 * from its row. Search text and category are the only state; the matching projects are worked out
 * from them and the projects prop on each render, so a project changed elsewhere is filtered
 * afresh. Choosing an action only calls back to the parent, which decides what to show next.
 */
import { useState } from 'react';
import { useTranslation } from '@/core/texts';
import { EmptyState } from '@/ui/EmptyState';
import { FilterChip } from '@/ui/FilterChip';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { SearchInput } from '@/ui/SearchInput';
import { Sheet } from '@/ui/Sheet';
import { SheetTitle } from '@/ui/SheetTitle';
import { useProjectCategories } from '../data/categories';
import { projectProgress, searchProjects, type WorkspaceProject } from '../rules/projects';
import { CategoryChip, Chip } from './Chips';
import { GrowingList } from './GrowingList';
import { statusChoice } from './options';

/**
 * The project callbacks receive the project of the row pressed. onNewProject passes none, as there
 * is nothing to start from.
 */
interface Props {
  projects: WorkspaceProject[];
  onSelectProject: (project: WorkspaceProject) => void;
  onEditProject: (project: WorkspaceProject) => void;
  onDeleteProject: (project: WorkspaceProject) => void;
  onNewProject: () => void;
  onClose: () => void;
}

export function ProjectsExplorerModal({
  projects,
  onSelectProject,
  onEditProject,
  onDeleteProject,
  onNewProject,
  onClose,
}: Props) {
  const { t } = useTranslation();
  // Supplies the filter chips, in the order given. A category without projects still gets its
  // chip.
  const categories = useProjectCategories();
  const [search, setSearch] = useState('');
  // The id of the chosen category; undefined means all of them and marks the first chip as active.
  // Pressing the active category again changes nothing, so the way back is the first chip.
  const [category, setCategory] = useState<string>();
  // Search text and category go in together, so changing one leaves the other in force.
  const found = searchProjects(projects, search, category);
  // Counts all projects, not those found: with 12 projects and 3 matches the subtitle still says
  // 12. Exactly 1 has its own text, and 0 shares the one for larger numbers.
  const n = projects.length;

  // The empty state depends on the matches, so it appears both for a search without results and
  // when there are no projects yet. The list uses GrowingList's own step of 12: of 30 matches it
  // renders 12, then 24, then 30.
  return (
    <Sheet
      wide
      tall
      title={<SheetTitle icon="folder_managed">{t('projectsPage.explorer.title')}</SheetTitle>}
      subtitle={t(n === 1 ? 'projectsPage.explorer.countOne' : 'projectsPage.explorer.count', {
        n,
      })}
      onClose={onClose}
      actions={
        <button
          type="button"
          onClick={onNewProject}
          className="flex min-h-11 items-center gap-1 rounded-full bg-primary px-3 text-sm font-semibold text-on-primary"
        >
          <Icon name="add" size={20} />
          <span className="max-sm:sr-only">{t('projectsPage.explorer.new')}</span>
        </button>
      }
    >
      <SearchInput
        placeholder={t('projectsPage.explorer.search')}
        value={search}
        onChange={setSearch}
      />
      <div className="scroll-row -mx-1 gap-2 p-1 md:flex-wrap">
        <FilterChip
          label={t('projects.filterAll')}
          active={!category}
          onPress={() => setCategory(undefined)}
        />
        {categories.map(({ id, name, icon }) => (
          <FilterChip
            key={id}
            label={name}
            icon={icon}
            active={category === id}
            onPress={() => setCategory(id)}
          />
        ))}
      </div>
      {found.length === 0 && (
        <EmptyState icon="folder_off" title={t('projectsPage.explorer.none')} />
      )}
      {/* Each search starts short again, or every key would render all the rows scrolled to before. */}
      <GrowingList key={`${category}:${search}`} items={found} className="space-y-2">
        {(project) => {
          // The row shows the status whatever the view mode, unlike the badge in the project's own
          // sheet.
          const { label, color } = statusChoice(t, project.status);
          // The large button and the icon buttons lie side by side in the row. HTML allows no
          // button within a button, and a press on delete would also bubble up and select the
          // project. The arrow does the same as the large button.
          return (
            <li
              key={project.id}
              className="control-card flex flex-wrap items-center justify-end pr-1"
            >
              <button
                type="button"
                onClick={() => onSelectProject(project)}
                className="min-w-0 flex-1 basis-44 rounded-2xl p-3 text-left"
              >
                <span className="flex flex-wrap gap-1.5">
                  <CategoryChip project={project} />
                  <Chip label={label} color={color} />
                </span>
                <span className="mt-1 block truncate font-semibold">{project.title}</span>
                <span className="block text-xs text-on-surface-variant">
                  {t('projectsPage.explorer.done', projectProgress(project))}
                </span>
              </button>
              <div className="flex">
                <IconButton
                  icon="edit"
                  size={20}
                  label={t('projects.editProject')}
                  onPress={() => onEditProject(project)}
                />
                <IconButton
                  icon="delete"
                  size={20}
                  variant="danger"
                  label={t('projects.deleteTitle')}
                  onPress={() => onDeleteProject(project)}
                />
                <IconButton
                  icon="arrow_forward"
                  size={20}
                  label={t('projectsPage.explorer.details')}
                  onPress={() => onSelectProject(project)}
                />
              </div>
            </li>
          );
        }}
      </GrowingList>
    </Sheet>
  );
}
