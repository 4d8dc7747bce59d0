export { GradesTab } from '../grades/GradesTab';
export { ProjectsTab } from '../projects/ProjectsTab';
export { ResourcesTab } from '../resources/ResourcesTab';
export { AcademicOnboarding } from './AcademicOnboarding';
export { AcademicSheets } from './AcademicSheets';
