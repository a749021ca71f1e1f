import type { PageId } from '@frame/navigation';

/** The pages that have a screen in "people.area.ts". Plain data: the drawer reads it without loading the app. */
export const peoplePages: readonly PageId[] = [
  'DirectoryPage',
  'EmploymentHistoryPage',
  'EmploymentPage',
  'JobHistoryDetailPage',
  'JobHistoryPage',
  'OrgChartPage',
  'PersonHubPage',
  'TeamMembersPage',
  'TeamPage',
];
