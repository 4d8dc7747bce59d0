/*
 * Joins the five academic lists into one object for the pages that need them together. Each list
 * comes from its own query; once all have data, rows whose semester or subject is no longer listed
 * are filtered out. The queries are returned as well, so that a page can look at their loading and
 * error states.
 */
import { useMemo } from 'react';
import { refresh } from '@/core/data';
import { type Grade, useGradesQuery } from './grades';
import { type Project, useProjectsQuery } from './projects';
import { type Resource, useResourcesQuery } from './resources';
import { type Semester, useSemestersQuery } from './semesters';
import { type Subject, useSubjectsQuery } from './subjects';
import { LISTED_TABLES } from './tables';

export interface Studies {
  semesters: Semester[];
  subjects: Subject[];
  projects: Project[];
  grades: Grade[];
  resources: Resource[];
}

/**
 * Builds the test whether a row's parent is still listed. A row without a parent is always kept,
 * as it can't be an orphan.
 */
function keeperOf(parents: readonly { id: string }[]) {
  const ids = new Set(parents.map(({ id }) => id));
  return (parentId: string | null) => !parentId || ids.has(parentId);
}

/** The database deletes the contents of a semester or subject; while that delete is queued, this hides them. */
function withoutOrphans({ semesters, ...lists }: Studies): Studies {
  const hasSemester = keeperOf(semesters);
  // Subjects are filtered before their contents, so the effect runs down two levels: if semester A
  // is missing, its subject B goes, and then the grades of B go too, although they name only B.
  const subjects = lists.subjects.filter((row) => hasSemester(row.semester_id));
  const hasSubject = keeperOf(subjects);
  const isKept = (row: { subject_id: string | null }) => hasSubject(row.subject_id);
  return {
    semesters,
    subjects,
    projects: lists.projects.filter(isKept),
    grades: lists.grades.filter(isKept),
    resources: lists.resources.filter(isKept),
  };
}

/** `studies` is there once all five lists are. */
export function useStudies() {
  const queries = [
    useSemestersQuery(),
    useSubjectsQuery(),
    useProjectsQuery(),
    useGradesQuery(),
    useResourcesQuery(),
  ] as const;
  const [
    { data: semesters },
    { data: subjects },
    { data: projects },
    { data: grades },
    { data: resources },
  ] = queries;
  // An empty list is truthy and counts as loaded; only a list that is still undefined holds
  // `studies` back. The memo keeps the same object until one of the lists changes.
  const studies = useMemo(
    () =>
      semesters &&
      subjects &&
      projects &&
      grades &&
      resources &&
      withoutOrphans({ semesters, subjects, projects, grades, resources }),
    [semesters, subjects, projects, grades, resources],
  );
  return { studies, queries };
}

export const refreshStudies = () => refresh(LISTED_TABLES);
