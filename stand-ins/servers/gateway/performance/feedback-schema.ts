/*
 * Builds the schema text that `feedbackArea` hands out together with its resolvers. The enums are
 * generated from the TypeScript enums the code works with, and the operations and types are
 * written by hand below them. The field names have to match what the resolvers return, since a
 * field that allows null and finds no value silently comes out as null.
 */
import {
  FeedbackItemKind,
  FeedbackStatus,
  FeedbackSubjectType,
  FeedbackType,
  PromptResponseTypeEnum,
  RequestStatus,
} from '@tovira/performance/feedback/feedback-enums';

/**
 * The shorthand object supplies the name of each enum, and `Object.keys` its member names, giving
 * text such as `enum RequestStatus { OPEN ... }`. The values aren't used, yet GraphQL by default
 * expects a resolver to return the name, so a member whose value differs from its name would fail
 * when sent. Only string enums fit: a numeric one also lists its numbers as keys, which are no
 * valid names in GraphQL.
 */
const enums = Object.entries({
  FeedbackItemKind,
  FeedbackStatus,
  FeedbackSubjectType,
  FeedbackType,
  PromptResponseTypeEnum,
  RequestStatus,
}).map(([name, values]) => `enum ${name} { ${Object.keys(values).join(' ')} }`);

/**
 * People can be null wherever they appear, because `feedbackAnswer` hides those who have left and
 * the authors of anonymous answers; making these fields mandatory would turn such answers into
 * errors. An answer has two optional fields, and which one is needed depends on the question, so
 * `checkAnswers` has to enforce it. The context summaries take `page` and `size` as text where the
 * other lists take numbers, and `paged` accepts both. Settings may be null for somebody who has
 * none yet.
 */
export const FEEDBACK_SCHEMA = `
  ${enums.join('\n')}
  extend type Query {
    feedbackTopics: [FeedbackTopic!]!
    feedbackAttention(page: Int!, size: Int!): AttentionPage!
    requestedFeedback(topicId: String!, context: String, page: Int!, size: Int!): FeedbackPage!
    "For the person who asked. The answers count as read from then on."
    feedbackById(id: String!): Feedback!
    feedbackRequestById(requestId: String!): RequestToAnswer!
    topicContextSummariesBySubjectId(
      subjectId: String!, subjectType: FeedbackSubjectType!, topicId: String!, page: String!, size: String!,
      searchContext: String, exactContextMatch: Boolean
    ): ContextSummaryPage!
    getPerformancePersonSettingById(id: String!): PersonSettings
    getTenantConfig(id: String!): TenantConfig
  }
  extend type Mutation {
    createFeedback(input: FeedbackInput!): RecordId!
    answerFeedbackRequest(requestId: String!, answers: [PromptAnswerInput!]!): RequestToAnswer!
    updateFeedbackDueDate(id: String!, dueAt: String!): RecordId!
    createPerformancePersonSettingById(id: String!, settings: PersonSettingsInput!): PersonSettings
    patchPerformancePersonSettingById(id: String!, settings: PersonSettingsInput!): PersonSettings
    getToxicWordsFromInput(input: String!): FlaggedWords
    createN10nRequest(
      clientId: String!, recipientId: String!, recipientEmail: String, senderEmail: String!,
      templateName: String!, subTemplate: String!, emailParams: EmailParamsInput!
    ): RecordId
    anonymousNudgeResponse(feedbackId: String!): RecordId
  }
  type I18nContentDetail { id: ID! businessId: String resources: [I18nResource!]! }
  type I18nResource { languageTag: String! text: String! }
  type FeedbackTopic {
    id: ID! businessId: String type: FeedbackType! currentVersion: FeedbackTopicVersion topicSummary: TopicSummary
  }
  type FeedbackTopicVersion { name: I18nContentDetail! anonymous: Boolean! prompts: [Prompt!]! }
  type Prompt { id: ID! content: I18nContentDetail! responses: [PromptResponseKind!]! }
  type PromptResponseKind { responseType: PromptResponseTypeEnum! ratingScalePoints: [I18nContentDetail!] }
  type TopicSummary { topicCount: TopicCount uniqueContexts: [String!] }
  type TopicCount { count: Int latestUpdatedAt: String }
  type Feedback {
    id: ID! status: FeedbackStatus! topic: FeedbackTopic! context: FeedbackContext initiator: PerformanceUser
    createdAt: String! startAt: String! dueAt: String!
    "These three are null for anybody but the person who asked."
    authors: [PerformanceUser] requests: [FeedbackRequest!] responses: [FeedbackResponse!]
  }
  type FeedbackContext { skillName: String projectName: String }
  type FeedbackRequest { requestId: ID! status: RequestStatus! updatedAt: String! author: PerformanceUser }
  type FeedbackResponse { promptId: ID! author: PerformanceUser promptResponse: PromptResponse! }
  type PromptResponse { selectionIndex: Int unstructured: String }
  type RequestToAnswer { requestId: ID! status: RequestStatus! feedback: Feedback! }
  type AttentionItem { kind: FeedbackItemKind! requestId: ID unreadResponses: Int updatedAt: String! feedback: Feedback! }
  type AttentionPage { items: [AttentionItem!]! page: PageInfo! }
  type FeedbackPage { items: [Feedback!]! page: PageInfo! }
  type ContextSummary { context: String! count: Int! latestUpdatedAt: String! }
  type ContextSummaryPage { items: [ContextSummary!]! page: PageInfo! }
  type PersonSettings { id: ID! feedbackSettings: FeedbackSettings }
  type FeedbackSettings { confirmedPledge: Boolean }
  type TenantConfig { toxicWordsConfig: ToxicWordsConfig }
  type ToxicWordsConfig { warnEnabled: Boolean blockEnabled: Boolean }
  type FlaggedWords { flaggedBlockWords: [String!] flaggedWarnWords: [String!] }
  input FeedbackInput { topicId: String! context: String authorIds: [String!]! startAt: String dueAt: String! }
  input PromptAnswerInput { promptId: String! selectionIndex: Int unstructured: String }
  input PersonSettingsInput { feedbackSettings: FeedbackSettingsInput }
  input FeedbackSettingsInput { confirmedPledge: Boolean }
  input EmailParamsInput { senderFullName: String! note: String! buttonURL: String! }
`;
