/*
 * Maps feedback's page names to components that are loaded by dynamic import when a page needs
 * them. The page definitions are imported only as a type, so they add nothing at run time.
 */
import type { PageScreens } from '@frame/navigation';
import type { performancePages } from '../performance.pages';
/**
 * Shared by the topic's and the context's list, which differ in their parameters:
 * FeedbackDialogsService passes a topicName to the first and a context to the second.
 */
const loadPastRequests = () =>
  import('./details/feedback-details-list.page').then(file => file.FeedbackDetailsListPage);

export const feedbackPages: PageScreens<typeof performancePages> = {
  FeedbackAboutMeHubPage: {
    loadComponent: () => import('./hub/feedback-about-me-hub.page').then(file => file.FeedbackAboutMeHubPage),
  },
  FeedbackAboutMeNoAccessPage: {
    loadComponent: () =>
      import('./hub/feedback-about-me-no-access.page').then(file => file.FeedbackAboutMeNoAccessPage),
  },
  FeedbackAttentionPage: {
    loadComponent: () => import('./hub/feedback-attention.page').then(file => file.FeedbackAttentionPage),
  },
  FeedbackContextFormPage: {
    loadComponent: () => import('./hub/feedback-context-form.page').then(file => file.FeedbackContextFormPage),
  },
  TopicFeedbackDetailsListPage: { loadComponent: loadPastRequests },
  ContextFeedbackDetailsListPage: { loadComponent: loadPastRequests },
  FeedbackResponseDetailsPage: {
    loadComponent: () =>
      import('./details/feedback-response-details.page').then(file => file.FeedbackResponseDetailsPage),
  },
};
