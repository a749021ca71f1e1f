import { Injectable, inject } from '@angular/core';
import { AuthDataService } from '@tovira/core/session';
import { toDate } from '@tovira/ui/formats/local-days';
import { defer, of, switchMap, take, tap, type Observable } from 'rxjs';

/** By how much this device's clock may run ahead of the gateway's. */
const CLOCK_TOLERANCE = 60_000;

type IsNew = (record: { createdAt: string }) => boolean;

/**
 * A creation whose answer was lost may have arrived. Before the same is sent again, this looks for what it made, so
 * that a second try doesn't create a second record.
 */
@Injectable({ providedIn: 'root' })
export class CreationGuard {
  /** What was sent without an answer so far, and when first. */
  private readonly unanswered = new Map<string, number>();

  constructor() {
    inject(AuthDataService)
      .onLogoutOrTenantCleared()
      .subscribe(() => this.unanswered.clear());
  }

  /** `find` gives the record that equals the input and that `isNew`, if there is one. */
  create<Made>(
    input: object,
    creation$: Observable<Made>,
    find: (isNew: IsNew) => Observable<Made | undefined>,
  ): Observable<Made> {
    return defer(() => {
      const key = JSON.stringify(input);
      const firstSent = this.unanswered.get(key);
      if (!firstSent) this.unanswered.set(key, Date.now());
      const arrived$ = firstSent
        ? find(({ createdAt }) => toDate(createdAt).getTime() > firstSent - CLOCK_TOLERANCE)
        : of(undefined);
      return arrived$.pipe(
        take(1),
        switchMap(arrived => (arrived ? of(arrived) : creation$)),
        tap(() => this.unanswered.delete(key)),
      );
    });
  }
}
