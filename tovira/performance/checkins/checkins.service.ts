import { Injectable, inject } from '@angular/core';
import { answersOf } from '@frame/graphql';
import { isNotFound } from '@frame/http/problem-detail';
import { unlessDone } from '@tovira/core/http/record-writes';
import { catchError, map, of, type Observable } from 'rxjs';
import { PerformanceGraphQlClient, dataOf } from '../core';
import type {
  Checkin,
  CheckinInput,
  CheckinList,
  CheckinLock,
  CheckinSaveResult,
  CheckinsViewType,
  EmbeddedCheckins,
} from './checkins-api';
import * as Documents from './checkins.documents';

const MEETING_LISTS = ['checkIns', 'myCheckIns'];

/** One-on-one meetings and their edit locks. Each subscription to a write sends it again. */
@Injectable({ providedIn: 'root' })
export class CheckinsService {
  private readonly client = inject(PerformanceGraphQlClient);

  watchCheckins(variables: Documents.CheckinsVariables): Observable<CheckinList> {
    return answersOf(
      this.client.watchQuery({ query: Documents.checkIns, variables, fetchPolicy: 'network-only' }),
    ).pipe(map(({ data }) => data.checkIns ?? {}));
  }

  watchMyCheckins(view: CheckinsViewType, page: number, size: number): Observable<CheckinList> {
    const variables = { view, page, size };
    return answersOf(
      this.client.watchQuery({ query: Documents.myCheckIns, variables, fetchPolicy: 'network-only' }),
    ).pipe(map(({ data }) => data.myCheckIns ?? {}));
  }

  getCheckinsWithParticipant(participant: string): Observable<EmbeddedCheckins | null> {
    return this.watchCheckins({ participant }).pipe(map(list => list._embedded ?? null));
  }

  getCheckin(id: string): Observable<{ checkIn: Checkin }> {
    return this.client.query({ query: Documents.checkIn, variables: { id }, fetchPolicy: 'no-cache' }).pipe(dataOf());
  }

  createCheckin(variables: CheckinInput, refetch = true): Observable<{ createCheckInV2: CheckinSaveResult }> {
    return this.client
      .mutate({ mutation: Documents.createCheckInV2, variables, refetchQueries: refetch ? MEETING_LISTS : [] })
      .pipe(dataOf());
  }

  updateCheckin(variables: CheckinInput, refetch = true): Observable<{ updateCheckInV2: CheckinSaveResult }> {
    return this.client
      .mutate({ mutation: Documents.updateCheckInV2, variables, refetchQueries: refetch ? MEETING_LISTS : [] })
      .pipe(dataOf());
  }

  deleteCheckin(id: string): Observable<unknown> {
    const delete$ = this.client
      .mutate({ mutation: Documents.deleteCheckIn, variables: { id }, refetchQueries: MEETING_LISTS })
      .pipe(dataOf());
    const isGone$ = this.getCheckin(id).pipe(
      map(() => false),
      catchError((error: unknown) => of(isNotFound(error))),
    );
    return unlessDone(delete$, isGone$);
  }

  getLockMetaDataForCheckin(checkinId: string): Observable<{ getCheckinLock?: CheckinLock | null }> {
    return this.client
      .query({ query: Documents.getCheckinLock, variables: { checkinId }, fetchPolicy: 'no-cache' })
      .pipe(dataOf());
  }

  /** `available` is false in the response if the other person was faster. */
  obtainLockForCheckin(checkinId: string): Observable<CheckinLock | undefined> {
    return this.client
      .mutate({ mutation: Documents.updateCheckinLock, variables: { checkinId } })
      .pipe(map(({ data }) => data?.updateCheckinLock));
  }

  releaseLockForCheckin(checkinId: string): Observable<string | undefined> {
    return this.client
      .mutate({ mutation: Documents.deleteCheckinLock, variables: { checkinId } })
      .pipe(map(({ data }) => data?.deleteCheckinLock?.id));
  }
}
