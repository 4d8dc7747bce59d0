/*
 * Shows the tab bar and the content of the chosen tab, while the choice itself belongs to the
 * parent. The subjects tab is imported directly and can render at once; the other three come from
 * parts and show a spinner until those have loaded. The project filters are the only state here,
 * kept above the tab content because that content is remounted on each switch.
 */
import { useState } from 'react';
import { useTranslation } from '@/core/texts';
import { Spinner } from '@/ui/Spinner';
import { Tabs } from '@/ui/Tabs';
import type { Studies } from '../data/studies';
import type { Subject } from '../data/subjects';
import type { ProjectFilters } from '../projects/ProjectsTab';
import { SubjectsTab } from '../subjects/SubjectsTab';
import type { AcademicTab, Open } from './places';
import type { LazyParts } from './useLazyParts';

/**
 * The const assertion keeps values and text keys as literals, so they fit AcademicTab and the
 * translation keys.
 */
const TABS = [
  { value: 'subjects', text: 'academic.tabSubjects', icon: 'menu_book' },
  { value: 'projects', text: 'academic.tabProjects', icon: 'science' },
  { value: 'grades', text: 'academic.tabGrades', icon: 'grade' },
  { value: 'resources', text: 'academic.tabResources', icon: 'folder' },
] as const;

interface AcademicTabsProps {
  tab: AcademicTab;
  onTab: (tab: AcademicTab) => void;
  studies: Studies;
  /** Of the active semester. */
  subjects: Subject[];
  parts: LazyParts | undefined;
  onAdd: () => void;
  open: Open;
}

export function AcademicTabs({
  tab,
  onTab,
  studies,
  subjects,
  parts,
  onAdd,
  open,
}: AcademicTabsProps) {
  const { t } = useTranslation();
  const [filters, setFilters] = useState<ProjectFilters>({ status: 'all' });
  // When the active semester changes, a filter on a subject outside it would hide every project of
  // the new one. Setting state during render makes React render again before showing the stale
  // filter; the new value has no subjectId, so this can't loop, and the status is kept.
  if (filters.subjectId && !subjects.some(({ id }) => id === filters.subjectId)) {
    setFilters({ status: filters.status });
  }

  const body = () => {
    if (tab === 'subjects') return <SubjectsTab subjects={subjects} onAdd={onAdd} open={open} />;
    // This check must follow the subjects tab, which doesn't need the parts, and precede the other
    // three, which do.
    if (!parts) return <Spinner size="lg" className="mx-auto my-12 block!" />;
    if (tab === 'grades') {
      return <parts.GradesTab subjects={subjects} grades={studies.grades} open={open} />;
    }
    if (tab === 'resources') {
      return <parts.ResourcesTab subjects={subjects} resources={studies.resources} open={open} />;
    }
    return (
      <parts.ProjectsTab
        subjects={subjects}
        projects={studies.projects}
        filters={filters}
        onFilter={setFilters}
        open={open}
      />
    );
  };

  return (
    <div className="flex flex-col gap-4">
      <Tabs
        label={t('academicPage.sections')}
        value={tab}
        onChange={onTab}
        tabs={TABS.map(({ value, text, icon }) => ({
          value,
          icon,
          label: <span className={value === tab ? '' : 'max-sm:sr-only'}>{t(text)}</span>,
        }))}
      >
        <div key={tab} className="animate-fade-in">
          {body()}
        </div>
      </Tabs>
    </div>
  );
}
