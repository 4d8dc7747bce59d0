import { useEffect } from 'react';
import { useLocation } from 'react-router';
import { usePageRequest } from '@/ui/chrome/pageRequests';
import { refreshStudies, type Studies } from '../data/studies';
import type { AcademicTab, OpenSheet } from './places';

/** The first one that is given wins. */
const KEYS = ['openResourceSubjectId', 'openProjectId', 'openSubjectId'] as const;
type Key = (typeof KEYS)[number];

interface DeepLink {
  semesterId: string | null | undefined;
  tab: AcademicTab;
  sheet: OpenSheet;
}

function resolve(key: Key, id: unknown, { subjects, projects }: Studies): DeepLink | undefined {
  if (key === 'openProjectId') {
    const project = projects.find((row) => row.id === id);
    const semesterId = subjects.find((row) => row.id === project?.subject_id)?.semester_id;
    return project && { semesterId, tab: 'projects', sheet: { name: 'project', project } };
  }
  const subject = subjects.find((row) => row.id === id);
  if (!subject) return undefined;
  return key === 'openSubjectId'
    ? { semesterId: subject.semester_id, tab: 'subjects', sheet: { name: 'subject', subject } }
    : { semesterId: subject.semester_id, tab: 'resources', sheet: { name: 'folder', subject } };
}

/** Follows a request of the calendar, the dashboard or the search, as soon as its row is there. */
export function useDeepLinks(studies: Studies, follow: (link: DeepLink) => void) {
  const { state, search } = useLocation();
  const idOf = (key: Key): unknown => state?.[key] ?? new URLSearchParams(search).get(key);
  const requested = KEYS.find(idOf);
  const link = requested && resolve(requested, idOf(requested), studies);

  const answer = (key: Key) =>
    [
      key,
      () => key === requested && link && follow(link),
      { ready: link !== undefined, param: key },
    ] as const;
  usePageRequest(...answer('openResourceSubjectId'));
  usePageRequest(...answer('openProjectId'));
  usePageRequest(...answer('openSubjectId'));

  // The search asks the server, so it may know a row that the cached lists don't.
  const isUnknown = requested !== undefined && !link;
  useEffect(() => {
    if (isUnknown) refreshStudies();
  }, [isUnknown]);
}
