import type { PageId } from '@frame/navigation';

/** The pages that have a screen in "performance.area.ts". Plain data: the drawer reads it without loading the app. */
export const performancePages: readonly PageId[] = [
  'CheckinsHubPage',
  'CheckinsNoAccessPage',
  'MeetingPersonSearchPage',
  'MyMeetingsWithPersonPage',
  'MyActionItemsPage',
  'MyActionItemsWithPersonPage',
  'CompletedActionItemsPage',
  'FeedbackAboutMeHubPage',
  'FeedbackAboutMeNoAccessPage',
  'FeedbackAttentionPage',
  'FeedbackContextFormPage',
  'TopicFeedbackDetailsListPage',
  'ContextFeedbackDetailsListPage',
  'FeedbackResponseDetailsPage',
];
