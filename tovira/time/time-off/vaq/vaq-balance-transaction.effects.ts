/*
 * Turns the store actions for balance transactions into requests and answers them with success or
 * failure actions. Setting a filter, refreshing, loading more and a successful write all lead to
 * one load action, which a single effect sends to the service. The filter in use is read from the
 * store per persona, so those actions needn't carry it. Writes take a separate way through the
 * write queue, and their success actions lead back to a reload.
 */
import { Injectable, inject } from '@angular/core';
import { LoggerService } from '@frame/contracts';
import { injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { injectPageSize } from '@tovira/core/page-size';
import { injectWriteQueue } from '@tovira/core/state/write-queue';
import { groupBy, map, mergeMap, switchMap, take } from 'rxjs';
import type { VaqTransactionsFilter } from './vaq-toa-api';
import * as Toa from './vaq-toa.actions';
import { selectVaqTransactionsFilterOf, selectVaqTransactionsOf } from './vaq-toa.selectors';
import { VaqBalanceTransactionService } from './vaq-toa.services';

/**
 * Combines the filter in the store with a newly given one and returns a new object. While the
 * store's filter has no keys, the given one is taken as a whole.
 */
export function mergeFilters(current: VaqTransactionsFilter, given: VaqTransactionsFilter): VaqTransactionsFilter {
  // The copy matters: the assignments below would otherwise write into the object that came from
  // the store.
  const merged = { ...(Object.keys(current).length ? current : given) };
  if (merged.policyIds && given.policyIds) merged.policyIds = given.policyIds;
  if (merged.transactionTypes && given.transactionTypes) merged.transactionTypes = given.transactionTypes;
  // Tests for the key and not for a value, because null is a real choice here: it removes the
  // year. With 2024 in the store, { year: null } gives null, while a filter without the key keeps
  // 2024.
  if ('year' in given) merged.year = given.year;
  return merged;
}

@Injectable()
export class VaqBalanceTransactionEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly transactions = inject(VaqBalanceTransactionService);
  private readonly per_page = injectPageSize();
  private readonly logger = inject(LoggerService);
  private readonly settle = injectSettle();
  private readonly queueWrites = injectWriteQueue();

  readonly applyFilter$ = createEffect(() =>
    this.actions.pipe(
      ofType(Toa.SetVaqBalanceTransactionsFilter),
      map(({ payload: { personaId, filter } }) => this.load(personaId, mergeFilters(this.filterOf(personaId), filter))),
    ),
  );

  /**
   * A manual change alters the amounts as well as the list, so both are loaded again. The list
   * restarts at page 1 with the persona's current filter.
   */
  readonly reloadAfterChange$ = createEffect(() =>
    this.actions.pipe(
      ofType(Toa.AddVaqManualChangeSuccess, Toa.UpdateVaqManualChangeSuccess, Toa.DeleteVaqManualChangeSuccess),
      mergeMap(({ payload: { personaId } }) => [
        this.load(personaId, this.filterOf(personaId)),
        Toa.LoadVaqPersonaBalances({ personaId }),
      ]),
    ),
  );

  /**
   * Loads are grouped by persona before switchMap, so a newer load replaces a running one of the
   * same persona, for example after a quick filter change. Loads for different personas run side
   * by side; a plain switchMap would drop the first persona's request when the second one's
   * starts.
   */
  readonly loadBalanceTransactions$ = createEffect(() =>
    this.actions.pipe(
      ofType(Toa.LoadVaqBalanceTransactions),
      groupBy(({ payload }) => payload.personaId),
      mergeMap(
        switchMap(action => {
          const { personaId, page, per_page, filter } = action.payload;
          return this.settle(
            this.transactions.getBalanceTransactions(personaId, page, per_page, filter),
            balanceTransactions =>
              Toa.LoadVaqBalanceTransactionsSuccess({ personaId, page, per_page, balanceTransactions }),
            error => {
              this.logger.info('Unable to load the balance transactions for the requested persona', {
                error,
                context: { action },
              });
              // The failure becomes an action with the persona's id, so it can be assigned to the
              // right list.
              return Toa.LoadVaqBalanceTransactionsFail({ personaId, error });
            },
          );
        }),
      ),
    ),
  );

  readonly refreshBalanceTransactions$ = createEffect(() =>
    this.actions.pipe(
      ofType(Toa.RefreshVaqBalanceTransactions),
      map(({ payload }) => this.load(payload.personaId, this.filterOf(payload.personaId))),
    ),
  );

  /**
   * Continues at the page that the stored list names as next. Without a list or a next page it
   * emits nothing. The take(1) is essential: the load changes the list, and a lasting subscription
   * would answer that change with yet another load.
   */
  readonly loadMoreBalanceTransactions$ = createEffect(() =>
    this.actions.pipe(
      ofType(Toa.LoadMoreVaqBalanceTransactions),
      switchMap(({ payload: { personaId } }) =>
        this.store.select(selectVaqTransactionsOf(personaId)).pipe(
          take(1),
          mergeMap(list => (list?.next ? [this.load(personaId, this.filterOf(personaId), list.next)] : [])),
        ),
      ),
    ),
  );

  /**
   * The three kinds of write share one queue. Each result action carries its write, so that a
   * sender can tell the answer to its own write from others.
   */
  readonly saveManualChange$ = createEffect(() =>
    this.actions.pipe(
      ofType(Toa.AddVaqManualChange, Toa.UpdateVaqManualChange, Toa.DeleteVaqManualChange),
      this.queueWrites(write => {
        const service = this.transactions;
        const { personaId } = write.payload;
        const fail = (error: unknown) => Toa.VaqManualChangeFail({ write, personaId, error });
        switch (write.type) {
          case Toa.AddVaqManualChange.type:
            return this.settle(
              service.add(personaId, write.payload.change),
              () => Toa.AddVaqManualChangeSuccess({ write, personaId }),
              fail,
            );
          case Toa.UpdateVaqManualChange.type:
            return this.settle(
              service.change(personaId, write.payload.id, write.payload.change, write.payload.shown),
              () => Toa.UpdateVaqManualChangeSuccess({ write, personaId }),
              fail,
            );
          // Handles the deletion. Another action type added to the list above needs its own case,
          // or it would end up here.
          default:
            return this.settle(
              service.delete(personaId, write.payload.id),
              () => Toa.DeleteVaqManualChangeSuccess({ write, personaId }),
              fail,
            );
        }
      }),
    ),
  );

  /**
   * Reads the value at the moment of the call and doesn't stay subscribed.
   */
  private filterOf(personaId: string): VaqTransactionsFilter {
    return this.store.selectSignal(selectVaqTransactionsFilterOf(personaId))();
  }

  /**
   * Page 1 is the default, so callers that leave it out start the list anew;
   * loadMoreBalanceTransactions$ passes the next page.
   */
  private load(personaId: string, filter: VaqTransactionsFilter, page = 1) {
    return Toa.LoadVaqBalanceTransactions({ personaId, page, per_page: this.per_page, filter });
  }
}
