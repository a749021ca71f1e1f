/*
 * Reads and writes the user's feedback through the gateway, and turns raw records into topics,
 * feedback and cards that are ready to show. All requests pass through read() or write(), which
 * bypass the Apollo cache. The three writes are paired with a fresh read that shows whether the
 * change already took place, so that a write with an unclear outcome need not be repeated blindly.
 * A new request is also announced on requested$, for lists that are already open.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import type { OperationVariables, TypedDocumentNode } from '@apollo/client';
import { TranslationService } from '@frame/language';
import { contentsOf } from '@tovira/core/http/contents-of';
import { unlessDone } from '@tovira/core/http/record-writes';
import { SecondTries } from '@tovira/core/http/second-tries';
import { PlaDatePipe, dayOfInstant } from '@tovira/ui';
import { Subject, map, tap, type Observable } from 'rxjs';
import { PerformanceGraphQlClient, TimeDisplayService, dataOf, type PageInfo } from '../core';
import type { CardContents } from '../shared/card.component';
import { endOfDueDay } from '../shared/due-time';
import { PerformanceFullNamePipe } from '../shared/performance.pipes';
import { Feedback, hasAnswered } from './feedback';
import type { AttentionItem, NewFeedback, Paged, PromptAnswer, RequestedFeedback } from './feedback-api';
import { FeedbackItemKind, type RequestStatus } from './feedback-enums';
import { FeedbackTopic } from './feedback-topic';
import * as documents from './feedback.documents';

const FEEDBACK_PAGE_SIZE = 20;

export interface AttentionCard extends CardContents {
  /**
   * The request's id where there is one, otherwise the feedback's id.
   */
  id: string;
  kind: FeedbackItemKind;
  feedbackId: string;
  /** Of the request that the user is to answer. */
  requestId?: string | null;
}

/** For a gateway that doesn't say how many pages there are. */
const onlyPage = (size: number): PageInfo => ({ number: 0, size, totalElements: size, totalPages: 1 });

/** What tells two requests on the same topic and skill apart. */
const outlineOf = ({ startAt, dueAt }: { startAt: string | Date; dueAt: string }, authorIds: readonly string[]) =>
  contentsOf([dayOfInstant(startAt), dayOfInstant(dueAt), [...authorIds].sort()]);

/** The feedback of the signed-in user. Nothing is cached: others change it at any time. */
@Injectable({ providedIn: 'root' })
export class PerformanceFeedbackService {
  private readonly client = inject(PerformanceGraphQlClient);
  /**
   * Kept in this root service rather than in a form, so it outlives the form from which a request
   * was sent.
   */
  private readonly tries = new SecondTries<Paged<RequestedFeedback>>();
  private readonly answerTries = new SecondTries<{ status: RequestStatus }>();
  private readonly translate = inject(TranslationService);
  private readonly dates = inject(PlaDatePipe);
  private readonly timeDisplayService = inject(TimeDisplayService);
  private readonly fullNamePipe = inject(PerformanceFullNamePipe);

  /**
   * Emits when a request for feedback has been sent. Users may have left its form by then, and be looking at the list in
   * which it is missing.
   */
  readonly requested$ = new Subject<void>();

  getTopics(): Observable<FeedbackTopic[]> {
    return this.read(documents.feedbackTopics, {}).pipe(
      map(data => (data.feedbackTopics ?? []).map(record => new FeedbackTopic(record, this.translate))),
    );
  }

  /** Fails for a topic that is not on offer. */
  getTopic(topicId: string): Observable<FeedbackTopic> {
    return this.getTopics().pipe(
      map(topics => {
        // There is no query for a single topic here, so the whole list is loaded and searched.
        const topic = topics.find(({ id }) => id === topicId);
        // Thrown as an HTTP error, so that callers can handle an unknown topic like any other
        // failed request.
        if (!topic) throw new HttpErrorResponse({ status: 404 });
        return topic;
      }),
    );
  }

  getAttentionCards(page: number, size = FEEDBACK_PAGE_SIZE): Observable<Paged<AttentionCard>> {
    return this.read(documents.feedbackAttention, { page, size }).pipe(
      map(({ feedbackAttention }) => {
        const items = (feedbackAttention?.items ?? []).map(item => this.cardOf(item));
        // Without page details, 3 items become page 0 of 1 with size 3, so a list does not try to
        // load more.
        return { items, page: feedbackAttention?.page ?? onlyPage(items.length) };
      }),
    );
  }

  /** The newest first. */
  getRequestedFeedback(
    topicId: string,
    context: string | undefined,
    page: number,
  ): Observable<Paged<RequestedFeedback>> {
    // Missing lists become empty ones, and a missing start becomes the creation time.
    // requestFeedback relies on both when it compares authors and start days.
    return this.read(documents.requestedFeedback, { topicId, context, page, size: FEEDBACK_PAGE_SIZE }).pipe(
      map(({ requestedFeedback: { items, page } }) => ({
        items: (items ?? []).map(item => ({
          ...item,
          startAt: item.startAt ?? item.createdAt,
          authors: item.authors ?? [],
          requests: item.requests ?? [],
        })),
        page,
      })),
    );
  }

  getFeedback(id: string): Observable<Feedback> {
    return this.read(documents.feedbackById, { id }).pipe(
      map(data => new Feedback(data.feedbackById, this.translate, this.dates)),
    );
  }

  getRequestToAnswer(requestId: string): Observable<{ status: RequestStatus; feedback: Feedback }> {
    return this.read(documents.feedbackRequestById, { requestId }).pipe(
      map(({ feedbackRequestById: { status, feedback } }) => ({
        status,
        feedback: new Feedback(feedback, this.translate, this.dates),
      })),
    );
  }

  /** Emits the id of the new feedback. */
  requestFeedback(input: NewFeedback): Observable<string> {
    // Only prepared here. The request is sent once the returned stream is subscribed to.
    const create$ = this.write(documents.createFeedback, { input }).pipe(map(data => data.createFeedback));
    // Without a start, today stands in, just as getRequestedFeedback falls back to the creation
    // time. A request to cy and bo with no start, made on 1 March, thus matches a record created
    // that day for bo and cy with the same due day, because the author ids are sorted.
    const wanted = outlineOf({ ...input, startAt: input.startAt ?? new Date() }, input.authorIds);
    const isWanted = (asked: RequestedFeedback) =>
      outlineOf(
        asked,
        asked.authors.map(({ id }) => id),
      ) === wanted;
    // The first page is enough to look for the request: it holds the newest 20 for this topic and
    // context.
    return this.tries
      .make(
        input,
        create$,
        ({ items }) => items.filter(isWanted),
        this.getRequestedFeedback(input.topicId, input.context ?? undefined, 0),
      )
      .pipe(
        map(({ id }) => id),
        tap(() => this.requested$.next()),
      );
  }

  sendAnswers(requestId: string, answers: PromptAnswer[]): Observable<unknown> {
    // The answers are part of the first argument next to the request id, so changed answers make a
    // different input.
    return this.answerTries.make(
      { requestId, answers },
      this.write(documents.answerFeedbackRequest, { requestId, answers }),
      // The gateway only tells that there are answers. Those from before the first try came from another device.
      request => (hasAnswered(request) ? [{ id: requestId }] : []),
      this.getRequestToAnswer(requestId),
    );
  }

  changeDueDate(id: string, dueAt: string): Observable<unknown> {
    // Strict equality needs both sides in the same form, so the wanted day goes through
    // endOfDueDay first. If the form of `Feedback.dueAt` changes, this has to change with it, or a
    // finished update would look undone.
    const isDone$ = this.getFeedback(id).pipe(map(feedback => feedback.dueAt === endOfDueDay(dueAt)));
    return unlessDone(this.write(documents.updateFeedbackDueDate, { id, dueAt }), isDone$);
  }

  /**
   * Null or undefined counts as 0 responses.
   */
  getCompletedResponses(requests: readonly { status: RequestStatus }[] | null | undefined): number {
    return requests?.filter(hasAnswered).length ?? 0;
  }

  /**
   * Builds one of two cards from a shared base: news about answers that were received, or a
   * request that waits for the user's own answer.
   */
  private cardOf({ kind, requestId, unreadResponses, updatedAt, feedback: record }: AttentionItem): AttentionCard {
    const feedback = new Feedback(record, this.translate, this.dates);
    const card = {
      id: requestId ?? feedback.id,
      kind,
      requestId,
      feedbackId: feedback.id,
      subtitle: feedback.title,
      infoText: this.timeDisplayService.getEventTimeDiff(updatedAt),
    };
    if (kind === FeedbackItemKind.FEEDBACK) {
      // One unread response takes the singular key; 0 or 2 take the plural.
      const key =
        unreadResponses === 1 ? 'mobile.perf.feedback.card.newAnswer' : 'mobile.perf.feedback.card.newAnswers';
      return {
        ...card,
        title: this.translate.instant('mobile.perf.feedback.card.received'),
        content: this.translate.instant(key, { count: unreadResponses }),
      };
    }
    // Anything that is not of the kind FEEDBACK is treated as a request to answer, so a new kind
    // would end up here as well.
    const key = this.timeDisplayService.isOverDue(feedback.dueAt)
      ? 'mobile.perf.feedback.card.overdueRequest'
      : 'mobile.perf.feedback.card.request';
    return {
      ...card,
      title: this.fullNamePipe.transform(feedback.initiator) || this.translate.instant('mobile.perf.formerColleague'),
      personId: feedback.initiator?.id,
      content: this.translate.instant(key, { date: feedback.dueDate() }),
    };
  }

  private read<Data, Variables extends OperationVariables>(
    query: TypedDocumentNode<Data, Variables>,
    variables: Variables,
  ): Observable<Data> {
    // Apollo would otherwise be free to answer from its cache. The checks after a write depend on
    // this being a fresh answer.
    return this.client.query<Data>({ query, variables, fetchPolicy: 'no-cache' }).pipe(dataOf());
  }

  private write<Data, Variables extends OperationVariables>(
    mutation: TypedDocumentNode<Data, Variables>,
    variables: Variables,
  ): Observable<Data> {
    return this.client.mutate<Data>({ mutation, variables, fetchPolicy: 'no-cache' }).pipe(dataOf());
  }
}
