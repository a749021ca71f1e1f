/*
 * Builds the paged query for context summaries and turns its answers into plain pages. The two
 * steps are separate: a caller first gets the query, keeps it, and then passes it back in to read
 * from it until stop$ emits.
 */
import { Injectable, inject } from '@angular/core';
import { answersOf } from '@frame/graphql';
import type { QueryRef } from 'apollo-angular';
import { map, shareReplay, takeUntil, type Observable } from 'rxjs';
import { PerformanceGraphQlClient, safeGet } from '../../core';
import type { ContextSummary, Paged } from '../feedback-api';
import type { FeedbackSubjectType } from '../feedback-enums';
import {
  topicContextSummariesBySubjectId,
  type ContextSummariesAnswer,
  type ContextSummariesVariables,
} from '../feedback.documents';

type ContextSummariesQuery = QueryRef<ContextSummariesAnswer, ContextSummariesVariables>;

/** The skills or projects on which somebody has asked for feedback. */
@Injectable({ providedIn: 'root' })
export class TopicContextSummariesService {
  private readonly client = inject(PerformanceGraphQlClient);

  /**
   * Page and size are strings, and pages count from '0'. The defaults ask for the first 25
   * summaries with no search text.
   */
  getTopicContextSummariesQuery(
    subjectId: string,
    subjectType: FeedbackSubjectType,
    topicId: string,
    page = '0',
    size = '25',
    searchContext = '',
    exactContextMatch = false,
  ): ContextSummariesQuery {
    return this.client.watchQuery({
      query: topicContextSummariesBySubjectId,
      variables: { subjectId, subjectType, topicId, page, size, searchContext, exactContextMatch },
      fetchPolicy: 'no-cache',
      errorPolicy: 'all',
    });
  }

  /** Emits an empty record if the response can't be read. */
  getTopicContextSummaries(
    query: ContextSummariesQuery,
    stop$: Observable<unknown>,
  ): Observable<Partial<Paged<ContextSummary>>> {
    // An empty record has no items at all, unlike a page with an empty list, so a caller can tell
    // a refused answer from no results.
    return answersOf(query).pipe(
      map(({ data }) => safeGet(() => data.topicContextSummariesBySubjectId) ?? {}),
      takeUntil(stop$),
      shareReplay({ bufferSize: 1, refCount: true }),
    );
  }
}
