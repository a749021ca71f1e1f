/*
 * Turns the gateway's record of a feedback round into the object that the pages read. The
 * constructor derives the stored fields once: it puts defaults in place of absent ones, adjusts
 * the requests of a cancelled round and drops responses without content. The getters compute from
 * these readonly fields and from the topic's current version, so a changed record needs a new
 * object. The two status predicates take a bare status and work without a round, too.
 */
import type { PlaDatePipe } from '@tovira/ui';
import type { PerformanceUser } from '../core';
import { endOfDueDay } from '../shared/due-time';
import { PerformanceFirstNamePipe, type InterpolationValues } from '../shared/performance.pipes';
import type {
  FeedbackContext,
  FeedbackDetailsRecord,
  FeedbackRecord,
  FeedbackRequest,
  ResponseRecord,
} from './feedback-api';
import { FeedbackStatus, RequestStatus } from './feedback-enums';
import { FeedbackTopic, contextNameOf, contextValues, type FeedbackPrompt, type Translator } from './feedback-topic';

export interface PromptWithResponses {
  prompt: FeedbackPrompt;
  /** Nobody may see who has answered what, even if the gateway tells. */
  isAnonymous: boolean;
  responses: ResponseRecord[];
}

const CANCELLED = [FeedbackStatus.CANCELLED, FeedbackStatus.DELETED];

/** Still waiting for an answer. */
export const isOutstanding = ({ status }: { status: RequestStatus }): boolean =>
  status === RequestStatus.ASSIGNED || status === RequestStatus.OPEN;

/**
 * Not the opposite of isOutstanding: a cancelled request is neither outstanding nor answered.
 */
export const hasAnswered = ({ status }: { status: RequestStatus }): boolean =>
  status === RequestStatus.COMPLETED || status === RequestStatus.SUBMITTED;

/** One round of feedback, with all the people who were asked. */
export class Feedback {
  readonly id: string;
  readonly isCancelled: boolean;
  readonly topic: FeedbackTopic;
  readonly context: FeedbackContext;
  readonly initiator: PerformanceUser | null;
  readonly startAt: string;
  /** The end of the due day. */
  readonly dueAt: string;
  readonly interpolationValues: InterpolationValues;
  /** These three are empty for anybody but the person who asked. */
  readonly authors: PerformanceUser[];
  readonly requests: FeedbackRequest[];
  readonly responses: ResponseRecord[];

  constructor(
    record: FeedbackRecord & Partial<FeedbackDetailsRecord>,
    translate: Translator,
    private readonly dates: PlaDatePipe,
  ) {
    this.id = record.id;
    this.isCancelled = CANCELLED.includes(record.status);
    this.topic = new FeedbackTopic(record.topic, translate);
    this.context = record.context ?? {};
    this.initiator = record.initiator;
    this.startAt = record.startAt ?? record.createdAt;
    // An absent due date stays as it is, since endOfDueDay is called only with a value.
    this.dueAt = record.dueAt && endOfDueDay(record.dueAt);
    this.authors = record.authors ?? [];
    // Works on copies, so the record keeps its own statuses. In a cancelled round with one OPEN
    // and one COMPLETED request, the first becomes CANCELLED and the second stays, so
    // canceledRequests gives 1.
    this.requests = (record.requests ?? []).map(request =>
      this.isCancelled && isOutstanding(request) ? { ...request, status: RequestStatus.CANCELLED } : request,
    );
    this.responses = (record.responses ?? []).filter(response => response.promptResponse);
    // Has to follow the assignment of context, which contextName reads.
    this.interpolationValues = {
      ...contextValues(this.contextName),
      SUBJECT_FIRST_NAME: new PerformanceFirstNamePipe().transform(record.initiator),
    };
  }

  get contextName(): string | undefined {
    return contextNameOf(this.context);
  }

  get title(): string {
    return this.topic.titleWith(this.contextName);
  }

  get isAnonymous(): boolean {
    return !!this.topic.currentVersion?.isAnonymous;
  }

  get prompts(): { prompt: FeedbackPrompt }[] {
    // A topic without a current version has no prompts, and the answer form then takes no answers.
    return this.topic.currentVersion?.prompts ?? [];
  }

  get canceledRequests(): number {
    return this.requests.filter(({ status }) => status === RequestStatus.CANCELLED).length;
  }

  get isEmptyResponse(): boolean {
    return !this.responses.length;
  }

  /** In words, such as "March 5". */
  dueDate(): string {
    return this.dates.transform(this.dueAt, 'MMMM d');
  }
}
