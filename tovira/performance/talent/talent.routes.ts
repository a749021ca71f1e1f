/*
 * Ties the names of the talent pages to functions that load their components on demand. The keys
 * are the names that navigation uses, as when the summary page forwards to NotesListPage, and the
 * type checks them against performancePages. Both imports are types only, so neither adds a
 * dependency at run time.
 */
import type { PageScreens } from '@frame/navigation';
import type { performancePages } from '../performance.pages';
export const talentPages: PageScreens<typeof performancePages> = {
  CareerDevelopmentHubPage: {
    // import() resolves to the whole module, so then() picks the class by its export name. A
    // static import here would pull the page into the bundle that holds this table.
    loadComponent: () => import('./summary/career-development-hub.page').then(file => file.CareerDevelopmentHubPage),
  },
  EmployeeGoalListPage: {
    loadComponent: () => import('./goals/employee-goal-list.page').then(file => file.EmployeeGoalListPage),
  },
  EmployeeGoalDetailPage: {
    loadComponent: () => import('./goals/employee-goal-detail.page').then(file => file.EmployeeGoalDetailPage),
  },
  TeamGoalListPage: { loadComponent: () => import('./goals/team-goal-list.page').then(file => file.TeamGoalListPage) },
  TeamGoalDetailPage: {
    loadComponent: () => import('./goals/team-goal-detail.page').then(file => file.TeamGoalDetailPage),
  },
  AssigneesListPage: {
    loadComponent: () => import('./goals/assignees-list.page').then(file => file.AssigneesListPage),
  },
  CompetenciesListPage: {
    loadComponent: () => import('./competencies/competencies-list.page').then(file => file.CompetenciesListPage),
  },
  CompetencyDetailPage: {
    loadComponent: () => import('./competencies/competency-detail.page').then(file => file.CompetencyDetailPage),
  },
  NotesListPage: { loadComponent: () => import('./notes/notes-list.page').then(file => file.NotesListPage) },
  ViewNotePage: { loadComponent: () => import('./notes/view-note.page').then(file => file.ViewNotePage) },
  LaunchLearningPage: { loadComponent: () => import('./launch-learning.page').then(file => file.LaunchLearningPage) },
};
