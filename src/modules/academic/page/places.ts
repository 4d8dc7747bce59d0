/*
 * Defines the tabs and the sheets that the academic page can show, pairing each sheet name with
 * the row it needs.
 */
import type { Project } from '../data/projects';
import type { Semester } from '../data/semesters';
import type { Subject } from '../data/subjects';

export type AcademicTab = 'subjects' | 'projects' | 'grades' | 'resources';

type SubjectSheet =
  | 'subject'
  | 'grades'
  | 'folder'
  | 'gradeEditor'
  | 'deleteSubject'
  | 'deleteGrades'
  | 'deleteResources';

/**
 * The name decides the row: editors with an optional row can also open without one.
 */
export type OpenSheet =
  | { name: 'addSemester' | 'archivedSemesters' }
  | { name: 'archiveSemester'; semester: Semester }
  | { name: 'subjectEditor' | 'resourceEditor'; subject?: Subject }
  | { name: SubjectSheet; subject: Subject }
  | { name: 'projectEditor'; project?: Project }
  | { name: 'project' | 'deleteProject'; project: Project };

export type Open = (sheet: OpenSheet) => void;
