import type { PageId } from '@frame/navigation/page-registry';

/** The pages in the app's menus, in their order. Those that the user may not see are left out when a menu is made. */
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
