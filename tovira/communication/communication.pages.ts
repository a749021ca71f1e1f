import type { PageId } from '@frame/navigation';

/** The pages of "communication.area.ts". The app reads them at its start: no imports of screens. */
export const communicationPages = [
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
] as const satisfies readonly PageId[];
