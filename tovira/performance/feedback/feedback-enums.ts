export enum FeedbackType {
  DEFAULT = 'DEFAULT',
  FEEDBACK_TOPIC = 'FEEDBACK_TOPIC',
  GENERAL_FEEDBACK = 'GENERAL_FEEDBACK',
  GOAL_FEEDBACK = 'GOAL_FEEDBACK',
  PROJECT_ASSESSMENT_FIRST_PERSON = 'PROJECT_ASSESSMENT_FIRST_PERSON',
  PROJECT_ASSESSMENT_THIRD_PERSON = 'PROJECT_ASSESSMENT_THIRD_PERSON',
  SKILL_FEEDBACK_FIRST_PERSON = 'SKILL_FEEDBACK_FIRST_PERSON',
  SKILL_FEEDBACK_THIRD_PERSON = 'SKILL_FEEDBACK_THIRD_PERSON',
  EVALUATION_360 = 'EVALUATION_360',
  LEADERSHIP_ASSESSMENT = 'LEADERSHIP_ASSESSMENT',
  LEADERSHIP_PULSE = 'LEADERSHIP_PULSE',
  SHARED_FEEDBACK = 'SHARED_FEEDBACK',
}

export enum FeedbackRequestStep {
  SELECT_PEOPLE = 1,
  CHOOSE_DATES = 2,
  REVIEW_AND_SEND = 3,
}

export enum FeedbackItemKind {
  FEEDBACK = 'FEEDBACK',
  FEEDBACK_REQUEST = 'FEEDBACK_REQUEST',
}

export enum FeedbackDateOption {
  NOW = 'NOW',
  IN_A_WEEK = 'IN_A_WEEK',
  IN_TWO_WEEKS = 'IN_TWO_WEEKS',
  IN_A_MONTH = 'IN_A_MONTH',
  PICK_A_DATE = 'PICK_A_DATE',
  ONE_MORE_DAY = 'ONE_MORE_DAY',
  ONE_MORE_WEEK = 'ONE_MORE_WEEK',
}

/** A person's part in a feedback request. For screens that show it. This app has none yet. */
export enum FeedbackPersonRole {
  AUTHOR = 'AUTHOR',
  INITIATOR = 'INITIATOR',
  SUBJECT = 'SUBJECT',
}

export enum FeedbackStatus {
  CANCELLED = 'CANCELLED',
  COMPLETED = 'COMPLETED',
  CREATED = 'CREATED',
  DELETED = 'DELETED',
}

/** Of the request to one person. */
export enum RequestStatus {
  ASSIGNED = 'ASSIGNED',
  SUBMITTED = 'SUBMITTED',
  OPEN = 'OPEN',
  CLOSED = 'CLOSED',
  COMPLETED = 'COMPLETED',
  CANCELLED = 'CANCELLED',
}

export enum FeedbackSubjectType {
  PERSON = 'PERSON',
  GOAL_OBJECTIVE = 'GOAL_OBJECTIVE',
}

export enum PromptResponseTypeEnum {
  OPEN_ENDED = 'OPEN_ENDED',
  RATING_SCALE = 'RATING_SCALE',
}

/** For callers that choose how feedback's dates are written. This app always uses month and day. */
export enum PerformanceDateFormat {
  MONTH_DAY,
}

export enum InterpolationValueKey {
  AUTHOR_FIRST_NAME,
}
