/*
 * Lists a persona's balance transactions, as a short summary and as a full page with a filter and
 * headings by year. Both lists take their state from the same selector and differ in the actions
 * they dispatch to load it. Their rows are the same item component, which opens the detail in a
 * modal. Managers also get an action to add a manual transaction, and its place depends on whether
 * there are rows.
 */
import { Component, computed, inject, input } from '@angular/core';
import { FormOpener, PlaSharedModule, type AppBarAction } from '@tovira/ui';
import { PageLoads } from '../../pages/page-loads';
import { TimeOffPageBase } from '../pages/time-off-page-base';
import { SUMMARY_ROWS } from '../view-all';
import {
  VaqBalanceTransactionLineComponent,
  openManualTransactionForm,
} from './vaq-balance-transaction-line.component';
import { injectBalances } from './vaq-balances';
import { VaqBalanceTransactionsFilter } from './vaq-filters';
import type { VaqBalanceTransaction } from './vaq-toa-api';
import {
  VaqTimeOffContextComponent,
  groupedBy,
  injectIsManager,
  injectPersonaList,
  viewAllOfPersona,
} from './vaq-toa-context';
import * as Toa from './vaq-toa.actions';
import { selectVaqTransactions } from './vaq-toa.selectors';

/**
 * Must be called where inject() is allowed, such as in a field initializer. Returns a signal with
 * the one action for a manager and with an empty list for others, so templates can bind it
 * directly or test its length.
 */
function injectAddAction() {
  const isManager = injectIsManager();
  const forms = inject(FormOpener);
  const add: AppBarAction = {
    label: { translationKey: 'vaq.toa.controls.form.action.add' },
    isPrimary: true,
    daKey: 'add-transaction',
    // Passes no transaction, which makes the form start a new one.
    handler: () => openManualTransactionForm(forms),
  };
  return computed(() => (isManager() ? [add] : []));
}

@Component({
  selector: 'vaq-time-off-balance-transactions-list-item',
  imports: [PlaSharedModule, VaqBalanceTransactionLineComponent],
  template: `
    <zuv-list-item (zuvListItemClicked)="open()">
      <vaq-balance-transaction-line [balanceTransaction]="transaction()" />
      <p class="zuv-line-tertiary">{{ transaction().policy.name }} · {{ transaction().effectiveDate | plaDate }}</p>
      <zuv-icon slot="right" name="menu-caret-right" flipRtl />
    </zuv-list-item>
  `,
  styles: ':host { display: block; }',
})
export class VaqBalanceTransactionsListItemComponent {
  private readonly forms = inject(FormOpener);
  private readonly isManager = injectIsManager();

  readonly transaction = input.required<VaqBalanceTransaction>();

  /**
   * Works out the right to edit at the moment of the tap. It takes a manager, a MANUAL transaction
   * and an id, because the detail's deletion asserts that the id exists. An ACCRUAL row therefore
   * opens read-only even for a manager.
   */
  protected open(): void {
    const transaction = this.transaction();
    void this.forms.open(
      () =>
        import('./vaq-balance-transaction-detail.component').then(file => file.VaqBalanceTransactionDetailComponent),
      { transaction, canEdit: this.isManager() && transaction.type === 'MANUAL' && !!transaction.id },
    );
  }
}

/** The latest transactions, without the filter of their page. */
@Component({
  selector: 'vaq-time-off-balance-transactions-list-summary',
  imports: [PlaSharedModule, VaqBalanceTransactionsListItemComponent],
  template: `
    @let state = list.state();
    <pla-section-heading
      [label]="'vaq.toa.domain.transactions' | translate"
      [actions]="state.items.length ? viewAll : add()" />
    <pla-infinite-list
      messageWrapInCard
      lines="full"
      lblEmptyToken="vaq.toa.domain.transactions.empty"
      [items]="state.items"
      [state]="state"
      (reload)="list.load()">
      @for (transaction of state.items.slice(0, rows); track transaction.id ?? $index) {
        <vaq-time-off-balance-transactions-list-item [transaction]="transaction" />
      }
    </pla-infinite-list>
  `,
})
export class VaqBalanceTransactionsListSummaryComponent {
  protected readonly list = injectPersonaList(selectVaqTransactions, ({ personaId }) =>
    Toa.SetVaqBalanceTransactionsFilter({ personaId, filter: {} }),
  );
  /**
   * Shown in the heading as soon as there are transactions. While there are none, the template
   * offers the add action in its place.
   */
  protected readonly viewAll = viewAllOfPersona('BalanceTransactionsPage');
  protected readonly add = injectAddAction();
  /**
   * Cuts the rows in the template only; the state may hold more.
   */
  protected readonly rows = SUMMARY_ROWS;
}

@Component({
  selector: 'vaq-time-off-balance-transactions-list',
  imports: [PlaSharedModule, VaqBalanceTransactionsListItemComponent],
  template: `
    @let state = list.state();
    <pla-filter-bar [filterGroup]="filter" />
    @if (add().length && !state.items.length && !state.loading) {
      <pla-content-area
        ><pla-section-heading [label]="'vaq.toa.domain.transactions' | translate" [actions]="add()"
      /></pla-content-area>
    }
    <pla-infinite-list
      lblEmptyToken="vaq.toa.domain.transactions.empty"
      emptyIcon="airplane-sharp"
      [wrapInCard]="false"
      [items]="state.items"
      [state]="state"
      [hasMore]="state.hasMore"
      (loadMore)="list.loadMore()"
      (refreshData)="list.load()">
      @for (year of years(); track year.key) {
        <pla-section-heading [label]="year.key" [actions]="add()" />
        <div class="pla-surface pla-divided" role="list">
          @for (transaction of year.rows; track transaction.id ?? $index) {
            <vaq-time-off-balance-transactions-list-item [transaction]="transaction" />
          }
        </div>
      }
    </pla-infinite-list>
  `,
})
export class VaqBalanceTransactionsListComponent {
  /**
   * Page 1 stands for a fresh start and reloads with the stored filter. For later pages the number
   * isn't passed on: the effect takes the next page from the stored list, so that list decides
   * where to continue.
   */
  protected readonly list = injectPersonaList(selectVaqTransactions, ({ personaId, page }) =>
    page === 1 ? Toa.RefreshVaqBalanceTransactions({ personaId }) : Toa.LoadMoreVaqBalanceTransactions({ personaId }),
  );
  /**
   * Groups by the first four characters of the date, so '2024-03-15' goes under '2024'. This
   * relies on dates that begin with the year. The key also serves as the heading's label.
   */
  protected readonly years = computed(() =>
    groupedBy(this.list.state().items, ({ effectiveDate }) => effectiveDate.slice(0, 4)),
  );
  /**
   * One shared instance for the whole app. It reads its values from the store and writes them back
   * there, so the choice outlives this component.
   */
  protected readonly filter = inject(VaqBalanceTransactionsFilter);
  /**
   * Appears in the headings of the years. With no rows there are no such headings, so the template
   * then adds one of its own, but not during loading, when it would flash up and vanish.
   */
  protected readonly add = injectAddAction();

  constructor() {
    // The filter and the form offer the policies of the balances.
    injectBalances();
  }
}

/**
 * Providing PageLoads here gives this page and its children an instance of their own, which ends
 * with the page.
 */
@Component({
  selector: 'vaq-balance-transactions-page',
  imports: [PlaSharedModule, VaqBalanceTransactionsListComponent, VaqTimeOffContextComponent],
  providers: [PageLoads],
  template: `
    <ion-header>
      <pla-app-bar
        defaultHref="/time-off"
        [pageTitle]="'vaq.toa.domain.transactions' | translate"
        [employeeId]="employeeId()" />
      <vaq-time-off-context />
    </ion-header>
    <ion-content><vaq-time-off-balance-transactions-list /></ion-content>
  `,
})
export class BalanceTransactionsPage extends TimeOffPageBase {}
