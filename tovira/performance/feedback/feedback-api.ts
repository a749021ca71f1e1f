// The records of feedback as the performance gateway sends them. Plain data: the stand-in server reads it too.
import type { PageInfo, PerformanceUser } from '../core/performance-api';
import type { I18nContentDetail } from '../shared/i18n-content';
import type {
  FeedbackItemKind,
  FeedbackStatus,
  FeedbackType,
  PromptResponseTypeEnum,
  RequestStatus,
} from './feedback-enums';

export const MAX_RESPONDENTS = 25;
export const MAX_CONTEXT_LENGTH = 60;
export const MAX_ANSWER_LENGTH = 4000;

export interface Paged<Item> {
  items: Item[];
  page: PageInfo;
}

/** The gateway may send null for an empty list. */
export interface PagedAnswer<Item> {
  items: Item[] | null;
  page: PageInfo;
}

export interface PromptRecord {
  id: string;
  content: I18nContentDetail;
  /** The kinds of answer that the question takes, not the answers. The first one counts. */
  responses?: { responseType: PromptResponseTypeEnum; ratingScalePoints?: I18nContentDetail[] | null }[] | null;
}

export interface TopicVersionRecord {
  name?: I18nContentDetail | null;
  anonymous: boolean;
  prompts?: PromptRecord[] | null;
}

export interface TopicSummary {
  topicCount?: { count?: number | null; latestUpdatedAt?: string | null } | null;
  uniqueContexts?: string[] | null;
}

export interface TopicRecord {
  id: string;
  businessId?: string;
  type: FeedbackType;
  currentVersion?: TopicVersionRecord | null;
  topicSummary?: TopicSummary | null;
}

export interface FeedbackContext {
  skillName?: string | null;
  projectName?: string | null;
}

export interface ContextSummary {
  context: string;
  count: number;
  latestUpdatedAt: string;
}

/** A request for feedback from one person. If the feedback is anonymous, there is no author. */
export interface FeedbackRequest {
  requestId: string;
  status: RequestStatus;
  updatedAt: string;
  author?: PerformanceUser | null;
}

interface PromptResponse {
  /** The chosen point of a rating, from 0. */
  selectionIndex?: number | null;
  unstructured?: string | null;
}

export interface ResponseRecord {
  promptId: string;
  /** Null for somebody who has left. */
  author?: PerformanceUser | null;
  promptResponse: PromptResponse;
}

/** What everybody who takes part may know. */
export interface FeedbackRecord {
  id: string;
  status: FeedbackStatus;
  /** With the version that was in force when the feedback was asked for. */
  topic: TopicRecord;
  context?: FeedbackContext | null;
  /** Null for somebody who has left. */
  initiator: PerformanceUser | null;
  createdAt: string;
  /** Null if it was sent at once. */
  startAt: string | null;
  dueAt: string;
}

/** What only the person who asked for feedback may read: not their manager, and nobody who has answered. */
export interface FeedbackDetailsRecord extends FeedbackRecord {
  authors: PerformanceUser[];
  requests: FeedbackRequest[];
  responses: ResponseRecord[];
}

export interface RequestedFeedback {
  id: string;
  createdAt: string;
  startAt: string;
  dueAt: string;
  /** The people who were asked. */
  authors: Pick<PerformanceUser, 'id'>[];
  requests: Pick<FeedbackRequest, 'status'>[];
}

export interface RequestedFeedbackRecord extends Omit<RequestedFeedback, 'startAt' | 'authors' | 'requests'> {
  startAt: string | null;
  authors: RequestedFeedback['authors'] | null;
  requests: RequestedFeedback['requests'] | null;
}

export interface RequestToAnswer {
  requestId: string;
  status: RequestStatus;
  feedback: FeedbackRecord;
}

/** A request that waits for the user's answer, or the user's own with answers that they have not read. */
export interface AttentionItem {
  kind: FeedbackItemKind;
  requestId?: string | null;
  unreadResponses?: number | null;
  updatedAt: string;
  feedback: FeedbackRecord;
}

export interface NewFeedback {
  topicId: string;
  context: string | undefined;
  authorIds: string[];
  /** Null for now. */
  startAt: string | null;
  dueAt: string;
}

export interface PromptAnswer extends PromptResponse {
  promptId: string;
}

export interface PersonSettings {
  id?: string;
  feedbackSettings?: { confirmedPledge?: boolean | null } | null;
}

export interface TenantConfigRecord {
  toxicWordsConfig?: { warnEnabled?: boolean | null; blockEnabled?: boolean | null } | null;
}

export interface FlaggedWords {
  flaggedBlockWords?: string[] | null;
  flaggedWarnWords?: string[] | null;
}

export interface NotificationRequest {
  clientId: string;
  recipientId: string;
  recipientEmail: string | null;
  senderEmail: string;
  templateName: string;
  subTemplate: string;
  emailParams: { senderFullName: string; note: string; buttonURL: string };
}
