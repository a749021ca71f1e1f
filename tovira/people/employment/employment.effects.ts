/*
 * Turns navigation into load actions for employment data and the manager. Ids from a route may be
 * incomplete, so they are resolved to complete ones before a load action is dispatched.
 */
import { Injectable, inject } from '@angular/core';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import {
  EmployeeApiLoadManager,
  NavigatedToEmployment,
  NavigatedToPersonHub,
  PLEmployeeService,
} from '@tovira/core/people';
import { map, merge, switchMap } from 'rxjs';
import { employmentRecords } from '../people.slice';

@Injectable()
export class EmploymentEffects {
  private readonly actions = inject(Actions);
  private readonly employees = inject(PLEmployeeService);

  /**
   * `switchMap` drops a lookup that is still running when the user moves on to another employee.
   * The action sent here also sets off `loadManager$`.
   */
  readonly loadEmploymentInfoOnNavigation$ = createEffect(() =>
    this.actions.pipe(
      ofType(NavigatedToEmployment),
      switchMap(({ payload }) => this.employees.getCompleteEmployeeId(payload.id)),
      map(eeid => employmentRecords.load({ eeid })),
    ),
  );

  /**
   * Listening to the load action as well covers a refresh of the employment page, where no
   * navigation takes place.
   */
  readonly loadManager$ = createEffect(() =>
    merge(
      this.actions.pipe(
        ofType(NavigatedToPersonHub),
        map(({ payload }) => payload.id),
      ),
      this.actions.pipe(
        ofType(employmentRecords.load),
        map(({ payload }) => payload.eeid),
      ),
    ).pipe(
      switchMap(id => this.employees.getCompleteEmployeeId(id)),
      map(id => EmployeeApiLoadManager({ id, page: 1, filterOrgChartExclusions: false })),
    ),
  );
}
