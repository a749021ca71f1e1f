import { makeEnvironmentProviders } from '@angular/core';
import { pageRoutes } from '@frame/navigation';
import { holdsUserData } from '@frame/state';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { providePtm } from '@tovira/time';
import { AlternatePhoneNumbersEffects } from './alternate-phones/alternate-phone-numbers.service';
import { EmergencyContactsEffects } from './contacts/emergency-contacts.effects';
import { EmploymentEffects } from './employment/employment.effects';
import { JobHistoryEffects } from './history/job-history.effects';
import { jobReferenceEffects } from './job/job-reference.effects';
import { JobChangeEffects } from './job/job-salary-actions.service';
import { OrgChartEffects } from './org-chart/org-chart-data';
import { peopleRecordsFeature } from './people-records.feature';
import { NamePronunciationEffects } from './pronunciation/name-pronunciation.service';

const historyRecord = {
  loadComponent: () => import('./history/job-history-detail.page').then(file => file.JobHistoryDetailPage),
};

export const routes = pageRoutes({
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
  TeamMembersPage: { loadComponent: () => import('./team/team-members.page').then(file => file.TeamMembersPage) },
  TeamPage: { providers: [providePtm()], loadComponent: () => import('./team/team.page').then(file => file.TeamPage) },
});

export const provideArea = () =>
  makeEnvironmentProviders([
    provideState(peopleRecordsFeature),
    holdsUserData(peopleRecordsFeature.name),
    provideEffects(EmploymentEffects, JobChangeEffects, JobHistoryEffects, OrgChartEffects, ...jobReferenceEffects),
    provideEffects(AlternatePhoneNumbersEffects, EmergencyContactsEffects, NamePronunciationEffects),
  ]);
