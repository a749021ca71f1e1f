/*
 * Lists the co-workers found by the current search and reports the one the user taps. Items,
 * loading, error and paging state come from the store; the component itself only dispatches.
 * Reloading and loading more both send the parent's `payload`, so a page fetched later belongs to
 * the same search as the first one, provided that the parent reloads whenever the search changes.
 */
import { Component, inject, input, output } from '@angular/core';
import { ZuvDivider } from '@bindings/generated/elements';
import { Store } from '@ngrx/store';
import {
  LoadMoreSubstituteEmployees,
  PtaSharedModule,
  ReloadSubstituteEmployees,
  selectSubstituteEmployees,
  selectSubstituteEmployeesError,
  selectSubstituteEmployeesHasMore,
  selectSubstituteEmployeesLoading,
  type PtaSubstituteEmployee,
  type PtaSubstituteSearch,
} from '@tovira/time/pta';
import { PlaSharedModule } from '@tovira/ui';
import { map } from 'rxjs';
import { errorTokenOf } from '../schedule-entries';

/** The co-workers with whom a shift can be swapped. Its parent starts the first load. */
@Component({
  selector: 'pta-shift-swap-coworker-list',
  imports: [PlaSharedModule, PtaSharedModule, ZuvDivider],
  template: `
    @let employees = substituteEmployees$ | async;
    <pla-infinite-list
      lblEmptyToken="pta.mob_no_records_found"
      [items]="employees"
      [wrapInCard]="false"
      [hasMore]="substituteEmployeesHasMore$ | async"
      [loading]="substituteEmployeesLoading$ | async"
      [error]="substituteEmployeesError$ | async"
      [lblErrorToken]="errorToken$ | async"
      (refreshData)="reloadSubstituteEmployees()"
      (loadMore)="loadMoreSubstituteEmployees()">
      <div class="pla-surface pla-divided" role="list">
        @for (employee of employees; track employee.empName) {
          <zuv-list-item (zuvListItemClicked)="selectCoworker(employee)">
            <pta-employee-avatar slot="left" aria-hidden="true" [empName]="employee.empName" />
            <p class="zuv-line-primary">{{ employee.fullName }}</p>
            <zuv-divider slot="right" direction="vertical" [darker]="true" />
            <zuv-icon slot="right" name="schedule" />
          </zuv-list-item>
        }
      </div>
    </pla-infinite-list>
  `,
  styles: 'zuv-divider { height: 2rem; }',
})
export class PtaShiftSwapCoworkerListComponent {
  private readonly store = inject(Store);

  /**
   * Read when an action is dispatched, so a reload uses the filters set at that moment. A new
   * value alone loads nothing.
   */
  readonly payload = input.required<PtaSubstituteSearch>();
  readonly selectedCoWorker = output<PtaSubstituteEmployee>();

  protected readonly substituteEmployees$ = this.store.select(selectSubstituteEmployees);
  protected readonly substituteEmployeesLoading$ = this.store.select(selectSubstituteEmployeesLoading);
  protected readonly substituteEmployeesHasMore$ = this.store.select(selectSubstituteEmployeesHasMore);
  protected readonly substituteEmployeesError$ = this.store.select(selectSubstituteEmployeesError);
  /**
   * `errorTokenOf` gives the token of an unknown error even for null, so this has a text while
   * nothing is wrong. Whether a load has failed shows only in `substituteEmployeesError$`.
   */
  protected readonly errorToken$ = this.substituteEmployeesError$.pipe(map(errorTokenOf));

  protected reloadSubstituteEmployees(): void {
    this.store.dispatch(ReloadSubstituteEmployees(this.payload()));
  }

  protected loadMoreSubstituteEmployees(): void {
    this.store.dispatch(LoadMoreSubstituteEmployees(this.payload()));
  }

  /**
   * Leaves the list open: the parent compares the schedules next, and the user may come back to
   * choose someone else.
   */
  protected selectCoworker(employee: PtaSubstituteEmployee): void {
    this.selectedCoWorker.emit(employee);
  }
}
