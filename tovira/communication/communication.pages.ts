import type { PageId } from '@frame/navigation';

/** The pages of "communication.area.ts". Plain data: the drawer reads it without loading the app. */
export const communicationPages: readonly PageId[] = [
  'InboxPage',
  'PendingWorkflowRequestsPage',
  'InboxDetailsPage',
  'UnifiedInboxDetailsPage',
  'CommunityBroadcastInboxDetailsPage',
  'InsightsPage',
  'EmployeeInsightsPage',
  'TeamInsights',
  'TeamNewsListPage',
  'EmployeeNewsListPage',
  'TeamNewsDetailsPage',
  'CreateTeamNewsTaskPage',
  'TaskAssignmentInboxDetailsPage',
  'NewsInformationHubPage',
  'NewsInformationCategoryPage',
  'HrsdKnowledgeBasePage',
  'HrsdKnowledgeBaseCategoryPage',
  'HrsdKnowledgeBaseArticlePage',
  'HrsdKnowledgeBaseRequestsPage',
  'HrsdKnowledgeBaseRequestDetailPage',
];
