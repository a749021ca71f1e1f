import { Injectable, inject } from '@angular/core';
import { AuthActions, LoggerService } from '@frame/contracts';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { injectSettle } from '@tovira/core/state/settle';
import {
  concatMap,
  exhaustMap,
  map,
  mergeMap,
  switchMap,
  take,
  takeUntil,
  withLatestFrom,
  combineLatest,
  type Observable,
} from 'rxjs';
import { selectSelectedVaqPersonaId } from '../../vaq/personas/vaq-personas.slice';
import { injectPageSize } from './page-size';
import type { VaqTransactionsFilter } from './vaq-toa-api';
import * as Toa from './vaq-toa.actions';
import { selectVaqTransactionsFilter, selectVaqTransactionsOf } from './vaq-toa.selectors';
import { VaqBalanceTransactionService } from './vaq-toa.services';

/** What the effects read from the store; a caller may give its own. */
interface StoreReads {
  selectVaqBalanceTransactionsFilter: () => Observable<VaqTransactionsFilter>;
  selectSeletedToaPersonalId: () => Observable<string | undefined>;
  selectVaqBalanceTransactionsNextPageByPersonalId: (personaId: string) => Observable<number | null | undefined>;
  selectVaqBalanceTransactionsCurrentFilterByPersonalId: (
    personaId: string,
  ) => Observable<VaqTransactionsFilter | undefined>;
}

export function mergeFilters(current: VaqTransactionsFilter, given: VaqTransactionsFilter): VaqTransactionsFilter {
  const merged = { ...(Object.keys(current).length ? current : given) };
  if (merged.policyIds && given.policyIds) merged.policyIds = given.policyIds;
  if (merged.transactionTypes && given.transactionTypes) merged.transactionTypes = given.transactionTypes;
  if ('year' in given) merged.year = given.year;
  return merged;
}

@Injectable()
export class VaqBalanceTransactionEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly vaqBalanceTransactionService = inject(VaqBalanceTransactionService);
  private readonly logger = inject(LoggerService);
  private readonly per_page = injectPageSize();
  private readonly settle = injectSettle();

  readonly updateBalanceTransactionFilters$ = createEffect(() => (given?: Partial<StoreReads>) => {
    const reads = this.reads(given);
    return this.actions.pipe(
      ofType(Toa.SetVaqBalanceTransactionsFilter),
      withLatestFrom(reads.selectVaqBalanceTransactionsFilter(), reads.selectSeletedToaPersonalId()),
      mergeMap(([{ payload }, current, personaId]) =>
        payload.filter && current && personaId ? [this.load(personaId, mergeFilters(current, payload.filter))] : [],
      ),
    );
  });

  readonly vaqTriggerLoadBalanceUponSuccess$ = createEffect(() => (given?: Partial<StoreReads>) => {
    const reads = this.reads(given);
    return this.actions.pipe(
      ofType(Toa.AddVaqManualChangeSuccess, Toa.UpdateVaqManualChangeSuccess, Toa.DeleteVaqManualChangeSuccess),
      withLatestFrom(reads.selectVaqBalanceTransactionsFilter(), reads.selectSeletedToaPersonalId()),
      mergeMap(([, filter, personaId]) =>
        filter && personaId ? [this.load(personaId, filter), Toa.LoadVaqPersonaBalances({ personaId })] : [],
      ),
    );
  });

  /** Always with the store's filter, whose change repeats the last load. */
  readonly loadBalanceTransactions$ = createEffect(
    () => (given?: Partial<StoreReads>) =>
      this.actions.pipe(
        ofType(Toa.LoadVaqBalanceTransactions),
        switchMap(action =>
          this.reads(given)
            .selectVaqBalanceTransactionsFilter()
            .pipe(
              map(filter => ({ action, filter })),
              takeUntil(this.actions.pipe(ofType(AuthActions.Logout))),
            ),
        ),
        concatMap(({ action, filter }) => {
          const { personaId, page, per_page } = action.payload;
          return this.settle(
            this.vaqBalanceTransactionService.getBalanceTransactions(personaId, page, per_page, filter),
            balanceTransactions =>
              Toa.LoadVaqBalanceTransactionsSuccess({ personaId, page, per_page, balanceTransactions }),
            error => {
              this.logger.info('Unable to load the balance transactions for the requested persona', {
                error,
                context: { action },
              });
              return Toa.LoadVaqBalanceTransactionsFail({ personaId, error });
            },
          );
        }),
      ),
  );

  readonly refreshBalanceTransactions$ = createEffect(
    () => (given?: Partial<StoreReads>) =>
      this.actions.pipe(
        ofType(Toa.RefreshVaqBalanceTransactions),
        withLatestFrom(this.reads(given).selectVaqBalanceTransactionsFilter()),
        map(([{ payload }, filter]) => this.load(payload.personaId, filter)),
      ),
  );

  readonly loadMoreBalanceTransactions$ = createEffect(() => (given?: Partial<StoreReads>) => {
    const reads = this.reads(given);
    return this.actions.pipe(
      ofType(Toa.LoadMoreVaqBalanceTransactions),
      switchMap(({ payload: { personaId } }) =>
        combineLatest([
          reads.selectVaqBalanceTransactionsCurrentFilterByPersonalId(personaId),
          reads.selectVaqBalanceTransactionsNextPageByPersonalId(personaId),
        ]).pipe(
          take(1),
          mergeMap(([filter, page]) => (filter && page ? [this.load(personaId, filter, page)] : [])),
        ),
      ),
    );
  });

  readonly saveManualChange$ = createEffect(() =>
    this.actions.pipe(
      ofType(Toa.AddVaqManualChange, Toa.UpdateVaqManualChange, Toa.DeleteVaqManualChange),
      exhaustMap(({ type, payload }) => {
        const service = this.vaqBalanceTransactionService;
        const fail = (error: unknown) => Toa.VaqManualChangeFail({ error });
        switch (type) {
          case Toa.AddVaqManualChange.type:
            return this.settle(
              service.add(payload.personaId, payload.change),
              () => Toa.AddVaqManualChangeSuccess(),
              fail,
            );
          case Toa.UpdateVaqManualChange.type:
            return this.settle(
              service.change(payload.personaId, payload.id, payload.change),
              () => Toa.UpdateVaqManualChangeSuccess(),
              fail,
            );
          default:
            return this.settle(
              service.delete(payload.personaId, payload.id),
              () => Toa.DeleteVaqManualChangeSuccess(),
              fail,
            );
        }
      }),
    ),
  );

  private load(personaId: string, filter: VaqTransactionsFilter, page = 1) {
    return Toa.LoadVaqBalanceTransactions({ personaId, page, per_page: this.per_page, filter });
  }

  private reads(given?: Partial<StoreReads>): StoreReads {
    const listOf = (personaId: string) => this.store.select(selectVaqTransactionsOf(personaId));
    return {
      selectVaqBalanceTransactionsFilter: () => this.store.select(selectVaqTransactionsFilter),
      selectSeletedToaPersonalId: () => this.store.select(selectSelectedVaqPersonaId),
      selectVaqBalanceTransactionsNextPageByPersonalId: id => listOf(id).pipe(map(list => list?.next)),
      selectVaqBalanceTransactionsCurrentFilterByPersonalId: id => listOf(id).pipe(map(list => list?.currentFilter)),
      ...given,
    };
  }
}
