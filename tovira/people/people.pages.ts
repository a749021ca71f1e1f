import type { PageId } from '@frame/navigation';

/** The pages that have a screen in "people.area.ts". Plain data: the drawer reads it without loading the app. */
export const peoplePages: readonly PageId[] = [
  'AlternatePhoneNumbersPage',
  'DirectoryPage',
  'EmergencyContactDetailsPage',
  'EmergencyContactsPage',
  'EmploymentHistoryPage',
  'EmploymentPage',
  'JobHistoryDetailPage',
  'JobHistoryPage',
  'NamePronunciationPage',
  'OrgChartPage',
  'PersonHubPage',
  'PersonalPage',
  'PhotoDetailsPage',
  'TeamMembersPage',
  'TeamPage',
];
