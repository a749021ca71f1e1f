import type { PageId } from '@frame/navigation/page-registry';

/** The pages in the app's menus, in order. Pages that the user may not open are filtered out when a menu is created. */
export const pageMenu = {
  main: [
    'HomePage',
    'InboxPage',
    'PersonHubPage',
    'TeamPage',
    'PayHubPage',
    'BenefitsPage',
    'TimeOffPage',
    'TimeClockPage',
    'EmployeeTimesheetsPage',
    'EmployeeSchedulePage',
    'CheckinsHubPage',
    'FeedbackAboutMeHubPage',
    'EmployeeGoalListPage',
    'CareerDevelopmentHubPage',
    'DirectoryPage',
    'OrgChartPage',
    'NewsInformationHubPage',
    'HrsdKnowledgeBasePage',
    'GivingPage',
    'InsightsPage',
    'BusinessStructureHubPage',
  ],
  system: ['SettingsPage', 'SupportPage', 'TermsAndPrivacyPage'],
} satisfies Record<string, PageId[]>;
