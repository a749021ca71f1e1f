import { Injectable, inject } from '@angular/core';
import { FeatureFlagsService } from '@frame/feature-flags';
import { NavigationDataService } from '@frame/navigation';
import { MyselfDataService, extractIds, type EmployeeId } from '@tovira/core/people';
import type { AppBarAction } from '@tovira/ui';
import {
  catchError,
  combineLatest,
  distinctUntilChanged,
  map,
  of,
  shareReplay,
  switchMap,
  type Observable,
} from 'rxjs';
import { PerformanceUserService } from '../core/performance-user.service';

/** Offers a new meeting on another person's hub. */
@Injectable({ providedIn: 'root' })
export class CheckinPersonActionsProvider {
  private readonly flags = inject(FeatureFlagsService);
  private readonly myself = inject(MyselfDataService);
  private readonly userService = inject(PerformanceUserService);
  private readonly nav = inject(NavigationDataService);

  getActions(employeeId: EmployeeId): Observable<AppBarAction[]> {
    return combineLatest([this.isMyself(employeeId), this.flags.isOn('PERFORMANCE_CHECKINS')]).pipe(
      map(([isMyself, isOn]) => isOn && !isMyself),
      distinctUntilChanged(),
      switchMap(isOffered => (isOffered ? this.lookUp(employeeId) : of(undefined))),
      distinctUntilChanged(),
      map(participantId => (participantId ? [this.newMeetingWith(participantId)] : [])),
      shareReplay({ bufferSize: 1, refCount: true }),
    );
  }

  isMyself(employeeId: EmployeeId): Observable<boolean> {
    return this.myself.isMyself(employeeId);
  }

  private lookUp(employeeId: EmployeeId): Observable<string | undefined> {
    const { eeid, coid } = extractIds(employeeId);
    return this.userService.getUserByEeidAndCoid(eeid, coid).pipe(
      map(answer => answer.userByEeidAndCoid?.id),
      // Without the person's id, the hub just doesn't offer a meeting.
      catchError(() => of(undefined)),
    );
  }

  private newMeetingWith(participantId: string): AppBarAction {
    return {
      label: { translationKey: 'mobile.perf.checkins.newMeetingButton' },
      icon: 'document-text-sharp',
      handler: () =>
        this.nav.forward('MyMeetingsWithPersonPage', { params: { participantId }, queryParams: { a: 'add' } }),
    };
  }
}
