/*
 * Finds out the user's id, the other person's record and that person's permission for check-ins,
 * and publishes them together through one private signal. Until `load()` has succeeded, the
 * computed signals derived from it give undefined or false, so readers don't see half a pair. A
 * failure goes to `error` and leaves the pair unknown, which lets a later `load()` try again.
 * `loading$` starts as true and turns false when the subscription ends, be it by completion, error
 * or destruction.
 */
import { DestroyRef, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { isNotFound } from '@frame/http/problem-detail';
import { TranslationService } from '@frame/language';
import { BehaviorSubject, catchError, forkJoin, of, switchMap, throwError } from 'rxjs';
import {
  CHECK_IN_PERMISSION,
  PerformancePermissionService,
  PerformanceUserService,
  type PerformanceUser,
} from '../core';
import { injectCheckinsUserId } from './checkins-access';

/** For a page about the user and one other person, whom the route names: who the two are. Create it in a field. */
export class MeetingPair {
  private readonly userService = inject(PerformanceUserService);
  private readonly performancePermissionService = inject(PerformancePermissionService);
  private readonly translation = inject(TranslationService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly known = signal<{ me: string; other: PerformanceUser; mayTakePart: boolean } | null>(null);

  /**
   * Read once at creation, so a later change of the route's parameter isn't followed.
   */
  readonly participantId = String(inject(ActivatedRoute).snapshot.params['participantId']);
  readonly currentPersonId$ = injectCheckinsUserId();
  readonly currentPersonId = computed(() => this.known()?.me);
  readonly participant = computed(() => this.known()?.other);
  readonly participantHasPermissions = computed(() => !!this.known()?.mayTakePart);
  readonly loading$ = new BehaviorSubject(true);
  readonly error = signal<unknown>(null);

  /** Meetings and action items with somebody who has left stay readable. */
  private formerColleague(): PerformanceUser {
    return { id: this.participantId, name: { firstName: this.translation.instant('mobile.perf.formerColleague') } };
  }

  /** Does nothing once the two are known. */
  load(): void {
    if (this.known()) return;
    this.loading$.next(true);
    this.error.set(null);
    // `forkJoin` emits once, when its three sources have completed; `[me]` counts as a source with
    // one value. A not-found answer for the person becomes the placeholder, while other errors,
    // also from the permission request, end the stream.
    this.currentPersonId$
      .pipe(
        switchMap(me =>
          forkJoin({
            me: [me],
            other: this.userService
              .getPersonById(this.participantId)
              .pipe(
                catchError((error: unknown) =>
                  isNotFound(error) ? of(this.formerColleague()) : throwError(() => error),
                ),
              ),
            mayTakePart: this.performancePermissionService.personHasPermission(this.participantId, CHECK_IN_PERMISSION),
          }),
        ),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe({ next: known => this.known.set(known), error: error => this.error.set(error) })
      .add(() => this.loading$.next(false));
  }
}
