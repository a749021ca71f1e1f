/*
 * When a time-off approval is opened in the inbox, its employee is stored as a lookup. That also
 * makes `PtaEmployeesEffects` request the employee's identity if it is missing, since it watches
 * the lookups' ids.
 */
import { Injectable, inject } from '@angular/core';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { NavigatedToInboxItemDetail, PTA_TIME_OFF_SOURCE } from '@tovira/communication';
import { filter, map } from 'rxjs';
import type { PtaEmployeeLookup } from '../pta-api';
import { AddPtaEmployeeLookup } from './pta-employees.slice';

/** An approval in the inbox contains its employee, so its page needs no lookup. */
@Injectable()
export class PtaInboxDetailEffects {
  private readonly actions = inject(Actions);

  /**
   * Items of other sources are dropped before `employeeLookup` is read, and so is an approval that
   * has none.
   */
  readonly navigatedToItemDetail$ = createEffect(() =>
    this.actions.pipe(
      ofType(NavigatedToInboxItemDetail),
      filter(({ payload: { item } }) => item.source === PTA_TIME_OFF_SOURCE),
      map(({ payload: { item } }) => item.payload?.['employeeLookup'] as PtaEmployeeLookup | undefined),
      filter(Boolean),
      map(employeeLookup => AddPtaEmployeeLookup({ employeeLookup })),
    ),
  );
}
