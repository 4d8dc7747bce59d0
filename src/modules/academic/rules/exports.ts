/*
 * Turns a user's studies into two export texts. The JSON keeps all five lists as they are, and the
 * CSV flattens subjects, projects and grades into one table, without semesters or resources.
 */
import { toCsv } from '@/core/csv';
import type { Studies } from '../data/studies';
import { percentDone } from './projects';

export const buildAcademicJson = ({ semesters, subjects, projects, grades, resources }: Studies) =>
  JSON.stringify(
    {
      version: 1,
      exportedAt: new Date().toISOString(),
      semesters,
      subjects,
      projects,
      grades,
      resources,
    },
    null,
    2,
  );

/**
 * Rows fill these seven columns by position, with an empty text where a kind has nothing to say,
 * so header and rows must change together.
 */
const HEADER = [
  'Type',
  'Title / Name',
  'Subject',
  'Date / Due Date',
  'Value / Grade',
  'Credits / Weight',
  'Details / Notes',
];

export function buildAcademicCsv({ subjects, projects, grades }: Studies) {
  // Null is allowed as a key so that a row without a subject can be looked up, too; it finds no
  // name.
  const names = new Map<string | null, string>(subjects.map(({ id, name }) => [id, name]));
  return toCsv([
    HEADER,
    ...subjects.map((subject) => [
      'Subject',
      subject.name,
      '',
      '',
      '',
      subject.credits ?? 0,
      subject.professor_name,
    ]),
    ...projects.map((project) => [
      'Project/Exam',
      project.title,
      names.get(project.subject_id),
      project.due_date,
      project.type || 'project',
      `${percentDone(project)}%`,
      project.details,
    ]),
    ...grades.map((grade) => [
      'Grade',
      grade.title,
      names.get(grade.subject_id),
      grade.created_at,
      grade.average,
      grade.weight ?? 0,
      '',
    ]),
  ]);
}
