/*
 * Connects the people pages and their stores to the app. `routes` maps page names to components
 * whose code is fetched only when they are needed, and `provideArea` registers the texts, store
 * features and effects that the pages share. The team page is the exception: its route sets up a
 * further store of its own between loading the code and handing over the component.
 */
import { EnvironmentInjector, createEnvironmentInjector, inject, makeEnvironmentProviders } from '@angular/core';
import { pageRoutes } from '@frame/navigation';
import { holdsUserData } from '@frame/state';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { provideTexts } from '@tovira/ui/area-kit';
import { from, map } from 'rxjs';
import { AlternatePhoneNumbersEffects } from './alternate-phones/alternate-phone-numbers.effects';
import { EmergencyContactsEffects } from './contacts/emergency-contacts.effects';
import { DocumentUploadEffects } from './documents/document-upload.effects';
import { documentUploadFeature } from './documents/document-upload.slice';
import { EmploymentEffects } from './employment/employment.effects';
import { JobHistoryEffects } from './history/job-history.effects';
import { LicenseSummaryProvider } from './hub/hub-links.service';
import { jobReferenceEffects } from './job/job-reference.effects';
import { JobChangeEffects } from './job/job-change.effects';
import { LicensesService } from './licenses/licenses.service';
import { OrgChartEffects } from './org-chart/org-chart.effects';
import { PeopleRecordsEffects } from './people.effects';
import type { peoplePages } from './people.pages';
import { peopleRecordsFeature } from './people.slice';
import { OpportunitiesEffects } from './recruiting/opportunities.effects';
import { opportunitiesFeature } from './recruiting/opportunities.slice';
import texts from './texts.en.json';

/**
 * Two routes share this entry, so the list and the detail address open the same component, which
 * has to cope with both.
 */
const historyRecord = {
  loadComponent: () => import('./history/job-history-detail.page').then(file => file.JobHistoryDetailPage),
};

/**
 * Used by the guard and by the route below. A module is evaluated once, so the second call gets
 * the one that the first has loaded.
 */
const teamPage = () => import('./team/team.page');

export * from '@tovira/ui/area-kit';

/**
 * Every `import()` stands inside a function. Calling one here directly, or importing a page at the
 * top, would pull its code in together with the routes.
 */
export const routes = pageRoutes<typeof peoplePages>({
  DirectoryPage: { loadComponent: () => import('./directory/directory.page').then(file => file.DirectoryPage) },
  EmploymentHistoryPage: {
    loadComponent: () => import('./history/employment-history.page').then(file => file.EmploymentHistoryPage),
  },
  EmploymentPage: { loadComponent: () => import('./employment/employment.page').then(file => file.EmploymentPage) },
  JobHistoryDetailPage: historyRecord,
  JobHistoryPage: historyRecord,
  OrgChartPage: { loadComponent: () => import('./org-chart/org-chart.page').then(file => file.OrgChartPage) },
  PersonHubPage: { loadComponent: () => import('./hub/person-hub.page').then(file => file.PersonHubPage) },
  AlternatePhoneNumbersPage: {
    loadComponent: () =>
      import('./alternate-phones/alternate-phone-numbers.page').then(file => file.AlternatePhoneNumbersPage),
  },
  EmergencyContactsPage: {
    loadComponent: () => import('./contacts/emergency-contacts.page').then(file => file.EmergencyContactsPage),
  },
  EmergencyContactDetailsPage: {
    loadComponent: () =>
      import('./contacts/emergency-contact-details.page').then(file => file.EmergencyContactDetailsPage),
  },
  NamePronunciationPage: {
    loadComponent: () => import('./pronunciation/name-pronunciation.page').then(file => file.NamePronunciationPage),
  },
  PersonalPage: { loadComponent: () => import('./personal/personal.page').then(file => file.PersonalPage) },
  PhotoDetailsPage: { loadComponent: () => import('./photo/photo-details.page').then(file => file.PhotoDetailsPage) },
  TerminationInfoPage: {
    loadComponent: () => import('./termination/termination-info.page').then(file => file.TerminationInfoPage),
  },
  LicensesPage: { loadComponent: () => import('./licenses/licenses.page').then(file => file.LicensesPage) },
  LicensesListPage: { loadComponent: () => import('./licenses/licenses.page').then(file => file.LicensesPage) },
  LicensesListDetailPage: { loadComponent: () => import('./licenses/licenses.page').then(file => file.LicensesPage) },
  WorkforceContinuityFormPage: {
    loadComponent: () =>
      import('./continuity/workforce-continuity-form.page').then(file => file.WorkforceContinuityFormPage),
  },
  WorkforceContinuityFormByIdPage: {
    // Both form routes lead to one component, so a change to it has to work for either address.
    loadComponent: () =>
      import('./continuity/workforce-continuity-form.page').then(file => file.WorkforceContinuityFormPage),
  },
  WorkforceContinuityThanksPage: {
    loadComponent: () =>
      import('./continuity/workforce-continuity-thanks.page').then(file => file.WorkforceContinuityThanksPage),
  },
  OpportunitiesListPage: {
    loadComponent: () => import('./recruiting/opportunities-list.page').then(file => file.OpportunitiesListPage),
  },
  LifeEventsPage: { loadComponent: () => import('./tasks/life-events.page').then(file => file.LifeEventsPage) },
  TaskDetailPage: { loadComponent: () => import('./tasks/task-detail.page').then(file => file.TaskDetailPage) },
  TeamMembersPage: { loadComponent: () => import('./team/team-members.page').then(file => file.TeamMembersPage) },
  TeamPage: {
    // `preloadPage` runs this instead of `loadComponent`, which would start the store below.
    canActivate: [() => from(teamPage()).pipe(map(() => true))],
    // Only this page needs the store of the time products, and it must be provided before the page is created.
    loadComponent: async () => {
      // Has to come before the first `await`, since `inject` no longer works once the function has
      // been suspended.
      const area = inject(EnvironmentInjector);
      const { TeamPage, provideTeamPage } = await teamPage();
      // Creating the injector runs its environment initializers at once, so nothing has to keep
      // the result. With `area` as its parent, the providers can reach the services registered
      // there. The router holds on to a loaded component, so a later visit doesn't come through
      // here again.
      createEnvironmentInjector([provideTeamPage()], area);
      return TeamPage;
    },
  },
});

/**
 * A function, so that importing the routes registers nothing by itself. Each of the three store
 * features is followed by `holdsUserData` with its name, and a new feature with user data needs
 * the same pair. The features also stand before the effects that work on them, so their state
 * exists when those effects start. `useExisting` makes the licence summary use the one
 * LicensesService instead of creating a second.
 */
export const provideArea = () =>
  makeEnvironmentProviders([
    provideTexts(texts),
    provideState(peopleRecordsFeature),
    holdsUserData(peopleRecordsFeature.name),
    provideEffects(PeopleRecordsEffects, AlternatePhoneNumbersEffects, EmergencyContactsEffects),
    provideEffects(EmploymentEffects, JobChangeEffects, JobHistoryEffects, OrgChartEffects, ...jobReferenceEffects),
    { provide: LicenseSummaryProvider, useExisting: LicensesService },
    provideState(documentUploadFeature),
    holdsUserData(documentUploadFeature.name),
    provideState(opportunitiesFeature),
    holdsUserData(opportunitiesFeature.name),
    provideEffects(DocumentUploadEffects, OpportunitiesEffects),
  ]);
