/*
 * Shows the time-off balances of one employee as a paged list in a modal. Opening it selects that
 * employee's list from the store and dispatches the load, and the template follows the signal.
 * Reloading and loading more dispatch actions with the same `empName`, so they concern the list on
 * screen.
 */
import { Component, Input, inject, type OnInit } from '@angular/core';
import { Store } from '@ngrx/store';
import { injectPageSize } from '@tovira/core/page-size';
import { FormComponent, PlaSharedModule } from '@tovira/ui';
import { PtaTimeOffBalanceItemComponent } from './pta-time-off-balances';
import * as Pta from './pta-time-off.slice';

/** An employee's balances, for the manager who decides on a request. Created anew each time it opens. */
@Component({
  selector: 'pta-time-off-balances-modal',
  imports: [FormComponent, PlaSharedModule, PtaTimeOffBalanceItemComponent],
  template: `
    @let list = balances();
    <pla-form hideSubmitButton [title]="'pta.mob_balance_plural' | translate">
      <pla-infinite-list
        lines="full"
        lblEmptyToken="mobile.core.pto.noPlans"
        lblErrorToken="pta.pto.error_balance_for_types_load"
        emptyIcon="airplane-sharp"
        [state]="list"
        [hasMore]="list.next !== null"
        (loadMore)="loadMore()"
        (reload)="reloadBalances()">
        @for (balance of list.value; track balance.name) {
          <pta-time-off-balance-item [balance]="balance" [showYearEnd]="!!list.canViewYearEnd" />
        }
      </pla-infinite-list>
    </pla-form>
  `,
})
export class PtaTimeOffBalancesModalComponent implements OnInit {
  private readonly store = inject(Store);

  private readonly pageSize = injectPageSize();

  @Input() empName?: string;

  /**
   * The input is not set yet when fields are initialised, so this starts with the list without a
   * name. `ngOnInit` replaces the signal before the template reads it.
   */
  protected balances = this.store.selectSignal(Pta.selectPtaBalances({}));

  ngOnInit(): void {
    const { empName } = this;
    this.balances = this.store.selectSignal(Pta.selectPtaBalances({ empName }));
    this.store.dispatch(Pta.LoadPtaTimeOffBalances({ empName }));
  }

  protected reloadBalances(): void {
    // Starts again at the first page, whereas `loadMore` passes no position.
    this.store.dispatch(
      Pta.ReloadPtaTimeOffBalances({ empName: this.empName, parameters: { index: 0, max: this.pageSize } }),
    );
  }

  protected loadMore(): void {
    this.store.dispatch(Pta.LoadMorePtaTimeOffBalances({ empName: this.empName }));
  }
}
