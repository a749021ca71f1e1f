/*
 * Turns navigation and load actions into gateway requests and reports their outcome as success or
 * failure actions. On the hub the summary comes first, and its success starts a request for the
 * details of those statements that still lack them. The list asks for pages, with the next page
 * number kept in the store, and the details page loads the statement named in its route.
 */
import { inject, Injectable } from '@angular/core';
import { FeatureFlagsService } from '@frame/feature-flags';
import { navigatedToPage } from '@frame/navigation';
import { injectLoadOn, injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { map, mergeMap, of, switchMap, take, withLatestFrom } from 'rxjs';
import { injectHubLoads } from '../store/hub-loads';
import { PayHubRefreshed, RefreshPayHub } from '../store/pay-hub.actions';
import * as Pay from './pay-statements.actions';
import { PayStatementsService, type PayStatementId } from './pay-statements.service';
import { getNextPayStatementsPage, getSummaryStatements } from './pay-statements.slice';

/**
 * Guards both the loading of the summary and the wait for its end. The two must use the same flag,
 * or a refresh could wait for a summary that isn't requested.
 */
const DETAILS_FLAG = 'CORE_MYSELF_PAY_DETAILS_VIEW';

@Injectable()
export class PayStatementsEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly service = inject(PayStatementsService);
  private readonly flags = inject(FeatureFlagsService);
  private readonly settle = injectSettle();
  /**
   * Lets PDFs of different statements load side by side.
   */
  private readonly loadEachOn = injectLoadOn(run => mergeMap(run));
  private readonly loadOn = injectLoadOn();
  private readonly hubLoads$ = injectHubLoads(DETAILS_FLAG);

  readonly loadPaySummaryOnPayHub$ = createEffect(() => this.hubLoads$.pipe(map(() => Pay.LoadPaySummary())));

  readonly loadPaySummary$ = this.loadOn(
    Pay.LoadPaySummary,
    () => this.service.getSummary(),
    Pay.LoadPaySummarySuccess,
    error => Pay.LoadPaySummaryFail({ error }),
  );

  /**
   * Ends a hub refresh on the first outcome of the summary, be it success or failure, so a failing
   * server can't leave it running. Without the flag there is nothing to wait for and it ends at
   * once.
   */
  readonly endHubRefresh$ = createEffect(() =>
    this.actions.pipe(
      ofType(RefreshPayHub),
      withLatestFrom(this.flags.isOn(DETAILS_FLAG)),
      switchMap(([, hasSummary]) =>
        hasSummary ? this.actions.pipe(ofType(Pay.LoadPaySummarySuccess, Pay.LoadPaySummaryFail), take(1)) : of(null),
      ),
      map(() => PayHubRefreshed()),
    ),
  );

  /**
   * Reads the statements from the store and not from the action: reducers run before effects, so
   * details held from earlier are already merged in. Of three statements with one complete, two
   * are requested. `take(1)` keeps later store changes from starting the loads again.
   */
  readonly eagerLoadingStatementDetails$ = createEffect(() =>
    this.actions.pipe(
      ofType(Pay.LoadPaySummarySuccess),
      switchMap(() => this.store.select(getSummaryStatements).pipe(take(1))),
      mergeMap(statements => statements.filter(({ details }) => !details)),
      map(({ coid, payId }) => Pay.LoadPayStatementDetails({ coid, payId })),
    ),
  );

  readonly loadPayStatementsOnPayStatementsPage$ = createEffect(() =>
    this.actions.pipe(
      navigatedToPage('PayStatementsPage'),
      map(() => Pay.LoadPayStatements()),
    ),
  );

  /**
   * Loading more takes the page from the store; a first load and a refresh take page 1.
   * `switchMap` drops the answer to an older request, so a late page can't follow a refresh into
   * the list.
   */
  readonly loadPayStatements$ = createEffect(() =>
    this.actions.pipe(
      ofType(Pay.LoadPayStatements, Pay.LoadMorePayStatements, Pay.RefreshPayStatements),
      switchMap(({ type }) =>
        type === Pay.LoadMorePayStatements.type ? this.store.select(getNextPayStatementsPage).pipe(take(1)) : of(1),
      ),
      switchMap(page =>
        this.settle(
          this.service.getPage(page),
          answer => Pay.LoadPayStatementsSuccess({ page, ...answer }),
          error => Pay.LoadPayStatementsFail({ error }),
        ),
      ),
    ),
  );

  readonly loadPayStatementDetailsOnPayDetailsPage$ = createEffect(() =>
    this.actions.pipe(
      navigatedToPage('PayStatementDetailsPage'),
      map(({ params }) => Pay.LoadPayStatementDetails({ coid: params['coid'], payId: params['id'] })),
    ),
  );

  /**
   * `mergeMap` matters here: the summary may ask for several statements in a row, and `switchMap`
   * would cancel all but the last.
   */
  readonly loadPayStatementDetails$ = createEffect(() =>
    this.actions.pipe(
      ofType(Pay.LoadPayStatementDetails),
      mergeMap(id => this.fetchDetails(id)),
    ),
  );

  readonly refreshPayStatementDetails$ = createEffect(() =>
    this.actions.pipe(
      ofType(Pay.RefreshPayStatementDetails),
      mergeMap(id => this.fetchDetails(id)),
    ),
  );

  /**
   * The gateway needs just the two IDs, but `netPay` is handed through because it is part of the
   * key under which the reducer keeps the PDF.
   */
  readonly loadPayStatementPdf$ = this.loadEachOn(
    Pay.LoadPayStatementPdf,
    ({ coid, payId }) => this.service.getPdf({ coid, payId }),
    (content, { coid, payId, netPay }) => Pay.LoadPayStatementPdfSuccess({ coid, payId, netPay, content }),
    (error, { coid, payId, netPay }) => Pay.LoadPayStatementPdfFail({ coid, payId, netPay, error }),
  );

  private fetchDetails({ coid, payId }: PayStatementId) {
    return this.settle(
      this.service.getWithDetails({ coid, payId }),
      statement => Pay.LoadPayStatementDetailsSuccess({ statement }),
      error => Pay.LoadPayStatementDetailsFail({ coid, payId, error }),
    );
  }
}
