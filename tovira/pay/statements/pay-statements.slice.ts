import { failed, isAwaited, loaded, loading, notLoaded, type Loadable } from '@frame/state/loadable';
import { combineReducers, createReducer, createSelector, on } from '@ngrx/store';
import { withEntry, type ByKey } from '@tovira/core/state/by-key';
import { pageAfter } from '@tovira/core/state/next-page';
import { noPages, withPage, type Paged } from '@tovira/core/state/paged';
import { emptyTable, rowsOf, upsert, type Table } from '@tovira/core/state/table';
import { groupByYear, type YearGroup } from '../shared/year-groups';
import { getPayFeatureState } from '../store/pay-state';
import * as Pay from './pay-statements.actions';
import type { PayStatement, PayStatementId } from './pay-statements.service';

/** The statements themselves are in the collection. */
type PaySummary = { nextPayDate: Date | null; payIds: string[] };
type Pdf = Loadable<ArrayBuffer | null>;

/** All statements that are known, and the ids of those that have come page by page. */
interface Collection extends Table<PayStatement>, Paged<string> {
  /** By `payId`. */
  failedDetails: ByKey<unknown>;
}

export interface PayStatementsState {
  paySummary: Loadable<PaySummary | null>;
  /** By `payId`. */
  payStatementsPdf: ByKey<Pdf>;
  payStatements: Collection;
}

export const payStatementsAdapter = {
  /**
   * Sorts the newest first. A statement that comes again without details keeps the old ones, unless it was corrected.
   */
  upsertMany(statements: PayStatement[], state: Collection): Collection {
    const merged = statements.map(one => {
      const held = state.entities[one.payId];
      return { ...one, details: one.details ?? (held?.netPay === one.netPay ? held.details : undefined) };
    });
    const next = upsert<PayStatement, string, Collection>(state, merged, ({ payId }) => payId);
    const timeOf = (payId: string) => next.entities[payId]!.payDate.getTime();
    return { ...next, ids: [...next.ids].sort((first, second) => timeOf(second) - timeOf(first)) };
  },
};

const paySummary = createReducer<PayStatementsState['paySummary']>(
  notLoaded(null),
  on(Pay.LoadPaySummary, state => loading(state)),
  on(Pay.LoadPaySummarySuccess, (_, { nextPayDate, statements }) =>
    loaded({ nextPayDate, payIds: statements.map(({ payId }) => payId) }),
  ),
  on(Pay.LoadPaySummaryFail, (state, { error }) => failed(state, error)),
);

const NO_PDF: Pdf = notLoaded(null);

const payStatementsPdf = createReducer<PayStatementsState['payStatementsPdf']>(
  {},
  // A PDF that is asked for again couldn't be shown, so it goes at once.
  on(Pay.LoadPayStatementPdf, (state, { payId }) => withEntry(state, payId, NO_PDF, () => loading(NO_PDF))),
  on(Pay.LoadPayStatementPdfSuccess, (state, { payId, content }) =>
    withEntry(state, payId, NO_PDF, () => loaded(content)),
  ),
  on(Pay.LoadPayStatementPdfFail, (state, { payId, error }) =>
    withEntry(state, payId, NO_PDF, pdf => failed(pdf, error)),
  ),
);

const markDetails = (state: Collection, payId: string, error: unknown): Collection => ({
  ...state,
  failedDetails: { ...state.failedDetails, [payId]: error },
});

const payStatements = createReducer<Collection>(
  { ...emptyTable(), ...noPages(), loading: true, next: 1, failedDetails: {} },
  on(Pay.LoadPayStatements, Pay.LoadMorePayStatements, Pay.RefreshPayStatements, state => loading(state)),
  on(Pay.LoadPayStatementsSuccess, (state, { page, statements, hasMore }) => {
    // The first page is loaded again whenever the user returns to the list, which must not get shorter then.
    const comesAgain = page === 1 && state.value.length > 0;
    const rows = statements.map(({ payId }) => payId);
    const next = pageAfter({ page, rows, hasMore }, state.value, payId => payId);
    return withPage(
      payStatementsAdapter.upsertMany(statements, state),
      { rows, next: comesAgain ? state.next : next, isFirst: false },
      payId => payId,
    );
  }),
  on(Pay.LoadPayStatementsFail, (state, { error }) => failed(state, error)),
  on(Pay.LoadPaySummarySuccess, (state, { statements }) => payStatementsAdapter.upsertMany(statements, state)),
  on(Pay.LoadPayStatementDetails, Pay.RefreshPayStatementDetails, (state, { payId }) =>
    markDetails(state, payId, null),
  ),
  on(Pay.LoadPayStatementDetailsSuccess, (state, { statement }) => payStatementsAdapter.upsertMany([statement], state)),
  on(Pay.LoadPayStatementDetailsFail, (state, { payId, error }) => markDetails(state, payId, error)),
);

export const payStatementsReducer = combineReducers<PayStatementsState>({
  paySummary,
  payStatementsPdf,
  payStatements,
});

export type PayStatementsYearGroup = YearGroup<PayStatement>;

const getSlice = createSelector(getPayFeatureState, ({ payStatements }) => payStatements);
export const getPaySummary = createSelector(getSlice, ({ paySummary }) => paySummary);
const getCollection = createSelector(getSlice, ({ payStatements }) => payStatements);

export const getNextPayDate = createSelector(getPaySummary, ({ value }) => value?.nextPayDate);
export const getFailedDetails = createSelector(getCollection, ({ failedDetails }) => failedDetails);
export const getSummaryStatements = createSelector(getPaySummary, getCollection, ({ value }, collection) =>
  rowsOf(collection).filter(({ payId }) => value?.payIds.includes(payId)),
);
export const getSummaryStatementsLoading = createSelector(
  getPaySummary,
  getSummaryStatements,
  getFailedDetails,
  (summary, statements, failed) =>
    isAwaited(summary) || statements.some(({ payId, details }) => !details && !failed[payId]),
);
/**
 * The latest statement of each company, for the top of the pay page. Of two on one day, such as salary and bonus, it is
 * the one that was loaded first.
 */
export const getLatestStatements = createSelector(getSummaryStatements, statements =>
  statements.filter(statement => statements.find(({ coid }) => coid === statement.coid) === statement),
);

export const getPayStatementsLoading = createSelector(getCollection, ({ loading }) => loading);
export const getPayStatementsHasMore = createSelector(getCollection, ({ next }) => next !== null);
export const getPayStatementsError = createSelector(getCollection, ({ error }) => error);
export const getNextPayStatementsPage = createSelector(getCollection, ({ next }) => next ?? 1);
/** Only statements that came page by page: an older one that was opened by its URL would leave a gap. */
export const getPayStatementsGroupedByYear = createSelector(getCollection, (collection): PayStatementsYearGroup[] =>
  groupByYear(rowsOf(collection).filter(({ payId }) => collection.value.includes(payId))),
);

export const getPayStatement = ({ coid, payId }: PayStatementId) =>
  createSelector(getCollection, ({ entities }) => (entities[payId]?.coid === coid ? entities[payId] : undefined));
export const getPayStatementPdf = (payId: string) =>
  createSelector(getSlice, ({ payStatementsPdf }) => payStatementsPdf[payId] ?? NO_PDF);
