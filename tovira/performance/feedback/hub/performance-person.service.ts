/*
 * Reads, creates and patches one person's settings. All three methods hand their GraphQL answer to
 * firstSettings, which picks the record out, replaces a missing one with an empty object and
 * completes after one value. Callers therefore check `id` to learn whether a record came back.
 */
import { Injectable, inject } from '@angular/core';
import { answersOf } from '@frame/graphql';
import { map, shareReplay, take, type Observable } from 'rxjs';
import { PerformanceGraphQlClient, safeGet } from '../../core';
import type { PersonSettings } from '../feedback-api';
import {
  createPerformancePersonSettingById,
  getPerformancePersonSettingById,
  patchPerformancePersonSettingById,
  type SettingsInput,
} from '../feedback.documents';

/** A person's settings at the performance gateway. Where there are none, the record has no `id`. */
@Injectable({ providedIn: 'root' })
export class PerformancePersonService {
  private readonly client = inject(PerformanceGraphQlClient);

  getPersonFeedbackSettingsById(id: string): Observable<PersonSettings> {
    // With the error policy "all", GraphQL errors arrive as part of an answer rather than ending
    // the stream, so they too can end up as an empty record.
    const query = this.client.watchQuery({
      query: getPerformancePersonSettingById,
      variables: { id },
      fetchPolicy: 'no-cache',
      errorPolicy: 'all',
    });
    return firstSettings(answersOf(query), ({ data }) => data.getPerformancePersonSettingById);
  }

  createPersonSettingsById(id: string, settings: SettingsInput): Observable<PersonSettings> {
    return firstSettings(
      this.client.mutate({
        mutation: createPerformancePersonSettingById,
        variables: { id, settings },
        fetchPolicy: 'no-cache',
      }),
      ({ data }) => data?.createPerformancePersonSettingById,
    );
  }

  patchPersonSettingsById(id: string, settings: SettingsInput): Observable<PersonSettings> {
    return firstSettings(
      this.client.mutate({
        mutation: patchPerformancePersonSettingById,
        variables: { id, settings },
        fetchPolicy: 'no-cache',
      }),
      ({ data }) => data?.patchPerformancePersonSettingById,
    );
  }
}

/** Shared, because each subscription would send the mutation again. */
function firstSettings<Answer>(
  answers$: Observable<Answer>,
  read: (answer: Answer) => PersonSettings | null | undefined,
): Observable<PersonSettings> {
  // take(1) ends the watched query, which would otherwise stay open after its first answer. The
  // replay then gives later subscribers that same record without another request.
  return answers$.pipe(
    take(1),
    map(answer => safeGet(() => read(answer)) ?? {}),
    shareReplay(1),
  );
}
