/*
 * Asks the gateway which words of a text are flagged, and spares it the request when there is no
 * text; the answer form also passes an empty string when both levels are off.
 */
import { HttpContext } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { LoggerService } from '@frame/contracts';
import { CHANGES_NOTHING } from '@frame/http/not-sent';
import { map, of, type Observable } from 'rxjs';
import { PerformanceGraphQlClient, dataOf } from '../../core';
import type { FlaggedWords } from '../feedback-api';
import { getToxicWordsFromInput } from '../feedback.documents';

/** The lists of unacceptable words stay at the gateway, which tells those that it finds in a text. */
@Injectable({ providedIn: 'root' })
export class ToxicWordsService {
  private readonly logger = inject(LoggerService);
  private readonly client = inject(PerformanceGraphQlClient);

  getToxicWords(input: string | null | undefined): Observable<FlaggedWords> {
    if (!input) {
      this.logger.debug('Skipping fetching of toxic words due to empty input');
      return of({ flaggedBlockWords: [], flaggedWarnWords: [] });
    }
    // The lookup is a mutation in GraphQL terms, so the flag goes along to tell that it changes
    // nothing.
    const context = { httpContext: new HttpContext().set(CHANGES_NOTHING, true) };
    // A missing result becomes an empty object, so either list can be undefined for the caller.
    return this.client
      .mutate({ mutation: getToxicWordsFromInput, variables: { input }, fetchPolicy: 'no-cache', context })
      .pipe(
        dataOf(),
        map(data => data.getToxicWordsFromInput ?? {}),
      );
  }
}
