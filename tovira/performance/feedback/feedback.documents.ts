import { gql } from 'apollo-angular';
import { PAGE_INFO, PERFORMANCE_USER } from '../core';
import { i18nContentDetail } from '../shared/i18n-content';
import type {
  AttentionItem,
  ContextSummary,
  FeedbackDetailsRecord,
  FlaggedWords,
  NewFeedback,
  NotificationRequest,
  Paged,
  PagedAnswer,
  PersonSettings,
  PromptAnswer,
  RequestToAnswer,
  RequestedFeedbackRecord,
  TenantConfigRecord,
  TopicRecord,
} from './feedback-api';
import type { FeedbackSubjectType } from './feedback-enums';

interface Id {
  id: string;
}

interface Paging {
  page: number;
  size: number;
}

const TOPIC = `
  id
  businessId
  type
  currentVersion {
    name { ...i18nContentDetail }
    anonymous
    prompts {
      id
      content { ...i18nContentDetail }
      responses { responseType ratingScalePoints { ...i18nContentDetail } }
    }
  }
`;

const FEEDBACK = `
  id
  status
  topic { ${TOPIC} }
  context { skillName projectName }
  initiator { ${PERFORMANCE_USER} }
  createdAt
  startAt
  dueAt
`;

export const feedbackTopics = gql<{ feedbackTopics: TopicRecord[] | null }, Record<string, never>>`
  query feedbackTopics {
    feedbackTopics {
      ${TOPIC}
      topicSummary {
        topicCount {
          count
          latestUpdatedAt
        }
        uniqueContexts
      }
    }
  }
  ${i18nContentDetail}
`;

export const feedbackAttention = gql<{ feedbackAttention: PagedAnswer<AttentionItem> }, Paging>`
  query feedbackAttention($page: Int!, $size: Int!) {
    feedbackAttention(page: $page, size: $size) {
      items {
        kind
        requestId
        unreadResponses
        updatedAt
        feedback {
          ${FEEDBACK}
        }
      }
      page {
        ${PAGE_INFO}
      }
    }
  }
  ${i18nContentDetail}
`;

export const requestedFeedback = gql<
  { requestedFeedback: PagedAnswer<RequestedFeedbackRecord> },
  Paging & { topicId: string; context?: string }
>`
  query requestedFeedback($topicId: String!, $context: String, $page: Int!, $size: Int!) {
    requestedFeedback(topicId: $topicId, context: $context, page: $page, size: $size) {
      items {
        id
        createdAt
        startAt
        dueAt
        authors {
          id
        }
        requests {
          status
        }
      }
      page {
        ${PAGE_INFO}
      }
    }
  }
`;

export const feedbackById = gql<{ feedbackById: FeedbackDetailsRecord }, Id>`
  query feedbackById($id: String!) {
    feedbackById(id: $id) {
      ${FEEDBACK}
      authors {
        ${PERFORMANCE_USER}
      }
      requests {
        requestId
        status
        updatedAt
        author {
          ${PERFORMANCE_USER}
        }
      }
      responses {
        promptId
        author {
          ${PERFORMANCE_USER}
        }
        promptResponse {
          selectionIndex
          unstructured
        }
      }
    }
  }
  ${i18nContentDetail}
`;

export const feedbackRequestById = gql<{ feedbackRequestById: RequestToAnswer }, { requestId: string }>`
  query feedbackRequestById($requestId: String!) {
    feedbackRequestById(requestId: $requestId) {
      requestId
      status
      feedback {
        ${FEEDBACK}
      }
    }
  }
  ${i18nContentDetail}
`;

export const createFeedback = gql<{ createFeedback: Id }, { input: NewFeedback }>`
  mutation createFeedback($input: FeedbackInput!) {
    createFeedback(input: $input) {
      id
    }
  }
`;

export const answerFeedbackRequest = gql<
  { answerFeedbackRequest: { requestId: string } },
  { requestId: string; answers: PromptAnswer[] }
>`
  mutation answerFeedbackRequest($requestId: String!, $answers: [PromptAnswerInput!]!) {
    answerFeedbackRequest(requestId: $requestId, answers: $answers) {
      requestId
    }
  }
`;

export const updateFeedbackDueDate = gql<{ updateFeedbackDueDate: Id }, Id & { dueAt: string }>`
  mutation updateFeedbackDueDate($id: String!, $dueAt: String!) {
    updateFeedbackDueDate(id: $id, dueAt: $dueAt) {
      id
    }
  }
`;

export interface ContextSummariesAnswer {
  topicContextSummariesBySubjectId: Paged<ContextSummary>;
}

export interface ContextSummariesVariables {
  subjectId: string;
  subjectType: FeedbackSubjectType;
  topicId: string;
  page: string;
  size: string;
  searchContext: string;
  exactContextMatch: boolean;
}

export const topicContextSummariesBySubjectId = gql<ContextSummariesAnswer, ContextSummariesVariables>`
  query topicContextSummariesBySubjectId(
    $subjectId: String!
    $subjectType: FeedbackSubjectType!
    $topicId: String!
    $page: String!
    $size: String!
    $searchContext: String
    $exactContextMatch: Boolean
  ) {
    topicContextSummariesBySubjectId(
      subjectId: $subjectId
      subjectType: $subjectType
      topicId: $topicId
      page: $page
      size: $size
      searchContext: $searchContext
      exactContextMatch: $exactContextMatch
    ) {
      items {
        context
        count
        latestUpdatedAt
      }
      page {
        ${PAGE_INFO}
      }
    }
  }
`;

export type SettingsInput = Omit<PersonSettings, 'id'>;

export const getPerformancePersonSettingById = gql<{ getPerformancePersonSettingById: PersonSettings | null }, Id>`
  query getPerformancePersonSettingById($id: String!) {
    getPerformancePersonSettingById(id: $id) {
      id
      feedbackSettings {
        confirmedPledge
      }
    }
  }
`;

export const createPerformancePersonSettingById = gql<
  { createPerformancePersonSettingById?: PersonSettings | null },
  Id & { settings: SettingsInput }
>`
  mutation createPerformancePersonSettingById($id: String!, $settings: PersonSettingsInput!) {
    createPerformancePersonSettingById(id: $id, settings: $settings) {
      id
      feedbackSettings {
        confirmedPledge
      }
    }
  }
`;

export const patchPerformancePersonSettingById = gql<
  { patchPerformancePersonSettingById?: PersonSettings | null },
  Id & { settings: SettingsInput }
>`
  mutation patchPerformancePersonSettingById($id: String!, $settings: PersonSettingsInput!) {
    patchPerformancePersonSettingById(id: $id, settings: $settings) {
      id
      feedbackSettings {
        confirmedPledge
      }
    }
  }
`;

export const getTenantConfig = gql<{ getTenantConfig: TenantConfigRecord | null }, Id>`
  query getTenantConfig($id: String!) {
    getTenantConfig(id: $id) {
      toxicWordsConfig {
        warnEnabled
        blockEnabled
      }
    }
  }
`;

export const getToxicWordsFromInput = gql<{ getToxicWordsFromInput?: FlaggedWords | null }, { input: string }>`
  mutation getToxicWordsFromInput($input: String!) {
    getToxicWordsFromInput(input: $input) {
      flaggedBlockWords
      flaggedWarnWords
    }
  }
`;

export const createN10nRequest = gql<{ createN10nRequest?: Id | null }, NotificationRequest>`
  mutation createN10nRequest(
    $clientId: String!
    $recipientId: String!
    $recipientEmail: String
    $senderEmail: String!
    $templateName: String!
    $subTemplate: String!
    $emailParams: EmailParamsInput!
  ) {
    createN10nRequest(
      clientId: $clientId
      recipientId: $recipientId
      recipientEmail: $recipientEmail
      senderEmail: $senderEmail
      templateName: $templateName
      subTemplate: $subTemplate
      emailParams: $emailParams
    ) {
      id
    }
  }
`;

export const anonymousNudge = gql<{ anonymousNudgeResponse?: Id | null }, { feedbackId: string }>`
  mutation anonymousNudge($feedbackId: String!) {
    anonymousNudgeResponse(feedbackId: $feedbackId) {
      id
    }
  }
`;
