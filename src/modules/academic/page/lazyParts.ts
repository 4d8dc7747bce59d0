export { GradesTab } from '../grades/GradesTab';
export { ProjectsTab } from '../projects/ProjectsTab';
export { ResourcesTab } from '../resources/ResourcesTab';
export { AcademicSheets } from './AcademicSheets';
