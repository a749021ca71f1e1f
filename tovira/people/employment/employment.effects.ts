import { Injectable, inject } from '@angular/core';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import {
  EmployeeApiLoadManager,
  NavigatedToEmployment,
  NavigatedToPersonHub,
  PLEmployeeService,
} from '@tovira/core/people';
import { injectSettle } from '@tovira/core/state/settle';
import { groupBy, map, mergeMap, switchMap } from 'rxjs';
import { LoadEmploymentInfo, LoadEmploymentInfoFail, LoadEmploymentInfoSuccess } from './employment.store';

@Injectable()
export class EmploymentEffects {
  private readonly actions = inject(Actions);
  private readonly employees = inject(PLEmployeeService);
  private readonly settle = injectSettle();

  readonly loadEmploymentInfoOnNavigation$ = createEffect(() =>
    this.actions.pipe(
      ofType(NavigatedToEmployment),
      switchMap(({ payload }) => this.employees.getCompleteEmployeeId(payload.id)),
      map(id => LoadEmploymentInfo({ id })),
    ),
  );

  readonly loadManager$ = createEffect(() =>
    this.actions.pipe(
      ofType(NavigatedToPersonHub, LoadEmploymentInfo),
      switchMap(({ payload }) => this.employees.getCompleteEmployeeId(payload.id)),
      map(id => EmployeeApiLoadManager({ id, page: 1, filterOrgChartExclusions: false })),
    ),
  );

  readonly load$ = createEffect(() =>
    this.actions.pipe(
      ofType(LoadEmploymentInfo),
      groupBy(({ payload }) => payload.id),
      mergeMap(loads =>
        loads.pipe(
          switchMap(({ payload: { id } }) =>
            this.settle(
              this.employees.getEmploymentInfo(id),
              info => LoadEmploymentInfoSuccess({ id, ...info }),
              error => LoadEmploymentInfoFail({ id, error }),
            ),
          ),
        ),
      ),
    ),
  );
}
