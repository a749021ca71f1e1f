/*
 * Shows the signed-in user's time-off balances, as a full list or as a short section of a hub, and
 * supplies the row that both share with the manager's modal. The list dispatches the loads and the
 * store holds the result, so the section heading and the list inside it read the same balances.
 * What appears depends on the permissions in the store: the balances, a retry after a failed load,
 * or nothing while the answer is open.
 */
import { Component, booleanAttribute, computed, inject, input } from '@angular/core';
import { Store } from '@ngrx/store';
import { PlaSharedModule } from '@tovira/ui';
import { loadWithPage } from '../../pages/page-loads';
import { PtaFormName, PtaTimeOffPageEntered, selectPtaAccessibleElements, selectPtaFailedForms } from '../../pta';
import { SUMMARY_ROWS, viewAll } from '../view-all';
import { PtaTimeOffElement, type PtaBalance } from './pta-time-off-api';
import * as Pta from './pta-time-off.slice';

@Component({
  selector: 'pta-time-off-balance-item',
  imports: [PlaSharedModule],
  template: `
    <zuv-list-item tabindex="-1">
      <p class="zuv-line-primary">{{ balance().locName }}</p>
      @if (showYearEnd() && balance().yearEndValue; as value) {
        <p class="zuv-line-tertiary">
          {{ 'pta.pto.year_end_balance' | translate: { value, unit: balance().balTypeName ?? '' } }}
        </p>
      }
      <span slot="right">{{ balance().empbalValue }} {{ balance().balTypeName }}</span>
    </zuv-list-item>
  `,
  styles: ':host { display: block; }',
})
export class PtaTimeOffBalanceItemComponent {
  readonly balance = input.required<PtaBalance>();
  /**
   * The year-end line needs this flag and a non-empty value. A balance of "0" is a non-empty
   * string, so it is still shown.
   */
  readonly showYearEnd = input(false);
}

/** Whether the user may see balances. Undefined until that is known. */
function injectMayView() {
  const forms = inject(Store).selectSignal(selectPtaAccessibleElements);
  return computed(() => {
    const elements = forms()[PtaFormName.TIME_OFF_CALENDAR];
    // The result has three states: undefined while the form's elements are missing, then true or
    // false. Templates must compare with `=== false` before they report a missing permission, or
    // the message would flash up during loading. The test is for the key, whatever its value.
    return elements && PtaTimeOffElement.BALANCES in elements;
  });
}

/** Without the permissions, nobody knows what the user may see or do. */
export function injectPermissionsFailed() {
  const failedForms = inject(Store).selectSignal(selectPtaFailedForms);
  // A failure does not hide a permission that is already known, because the templates ask
  // `mayView` first.
  return computed(() => failedForms().includes(PtaFormName.TIME_OFF_CALENDAR));
}

/** The user's own balances, on a page that can be pulled to refresh. */
@Component({
  selector: 'pta-time-off-balances-list',
  imports: [PlaSharedModule, PtaTimeOffBalanceItemComponent],
  template: `
    @let list = balances();
    @if (mayView()) {
      <pla-infinite-list
        messageWrapInCard
        lines="full"
        lblEmptyToken="mobile.core.pto.noPlans"
        lblErrorToken="pta.pto.error_balance_for_types_load"
        [state]="list"
        [hasMore]="list.next !== null && !summary()"
        (loadMore)="loadMore()"
        (reload)="load()">
        @for (balance of summary() ? list.value.slice(0, SUMMARY_ROWS) : list.value; track balance.name) {
          <pta-time-off-balance-item [balance]="balance" [showYearEnd]="!!list.canViewYearEnd" />
        }
      </pla-infinite-list>
    } @else if (hasFailed()) {
      <pla-list-placeholder showRetry (retry)="load()">{{ 'mobile.core.error' | translate }}</pla-list-placeholder>
    } @else if (mayView() === false) {
      <pla-list-placeholder icon="airplane-sharp">{{ 'mobile.http.noPermission' | translate }}</pla-list-placeholder>
    }
  `,
})
export class PtaTimeOffBalancesListComponent {
  private readonly store = inject(Store);

  /** Only the first rows, for a hub. */
  readonly summary = input(false, { transform: booleanAttribute });

  protected readonly mayView = injectMayView();
  protected readonly hasFailed = injectPermissionsFailed();
  protected readonly balances = this.store.selectSignal(Pta.selectPtaBalances({}));
  protected readonly SUMMARY_ROWS = SUMMARY_ROWS;

  constructor() {
    // The second argument tells the page whether a load is still running.
    loadWithPage(
      () => this.load(),
      computed(() => this.balances().loading),
    );
  }

  protected load(): void {
    // Entering the page requests the permissions, and without them the template shows no list.
    // Both actions go out together, so the retry after failed permissions also fetches the
    // balances.
    this.store.dispatch(PtaTimeOffPageEntered());
    this.store.dispatch(Pta.LoadPtaTimeOffBalances({}));
  }

  protected loadMore(): void {
    this.store.dispatch(Pta.LoadMorePtaTimeOffBalances({}));
  }
}

/**
 * Dispatches nothing when it is created, so it stays blank until the permissions have arrived or
 * failed. Once viewing is allowed, it creates the list, which then loads the balances.
 */
@Component({
  selector: 'pta-time-off-balances-list-summary',
  imports: [PlaSharedModule, PtaTimeOffBalancesListComponent],
  template: `
    @if (mayView()) {
      <pla-section-heading
        [label]="'pta.mob_balance_plural' | translate"
        [actions]="balances().value.length ? viewAll : []" />
      <pta-time-off-balances-list summary />
    } @else if (hasFailed()) {
      <!-- Not the list: it loads the permissions when it is created, so it would come and go without end. -->
      <pla-section-heading [label]="'pta.mob_balance_plural' | translate" />
      <div class="pla-surface">
        <pla-list-placeholder showRetry (retry)="loadPermissions()">{{
          'mobile.core.error' | translate
        }}</pla-list-placeholder>
      </div>
    }
  `,
})
export class PtaTimeOffBalancesListSummaryComponent {
  private readonly store = inject(Store);

  protected readonly mayView = injectMayView();
  protected readonly hasFailed = injectPermissionsFailed();
  protected readonly balances = this.store.selectSignal(Pta.selectPtaBalances({}));
  protected readonly viewAll = viewAll('BalancesPage');
  /**
   * Requests the permissions alone. If they arrive, `mayView` turns true and the list that is then
   * created loads the balances itself.
   */
  protected readonly loadPermissions = () => this.store.dispatch(PtaTimeOffPageEntered());
}
