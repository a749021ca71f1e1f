import { failed, isAwaited, loaded, loading, notLoaded, type Loadable } from '@frame/state/loadable';
import { combineReducers, createReducer, createSelector, on } from '@ngrx/store';
import { withEntry, type ByKey } from '@tovira/core/state/by-key';
import { pageAfter } from '@tovira/core/state/next-page';
import { noPages, withPage, type Paged } from '@tovira/core/state/paged';
import { emptyTable, rowsOf, upsert, type Table } from '@tovira/core/state/table';
import { groupByYear, type YearGroup } from '../shared/year-groups';
import { getPayFeatureState } from '../store/pay-state';
import * as Pay from './pay-statements.actions';
import { keyOf, type PayStatement, type PayStatementId } from './pay-statements.service';

/** The statements themselves are in the collection. */
type PaySummary = { nextPayDate: Date | null; keys: string[] };
type Pdf = Loadable<ArrayBuffer | null>;

/** All statements that are known, and the keys of those that have come page by page (`keyOf`). */
interface Collection extends Table<PayStatement>, Paged<string> {
  /** By `keyOf`. */
  failedDetails: ByKey<unknown>;
}

export interface PayStatementsState {
  paySummary: Loadable<PaySummary | null>;
  /** By `pdfKeyOf`. */
  payStatementsPdf: ByKey<Pdf>;
  payStatements: Collection;
}

export const payStatementsAdapter = {
  /**
   * Sorts the newest first. A statement that comes again without details keeps the old ones, unless it was corrected.
   */
  upsertMany(statements: PayStatement[], state: Collection): Collection {
    const merged = statements.map(one => {
      const held = state.entities[keyOf(one)];
      return { ...one, details: one.details ?? (held?.netPay === one.netPay ? held.details : undefined) };
    });
    const next = upsert<PayStatement, string, Collection>(state, merged, keyOf);
    const timeOf = (key: string) => next.entities[key]!.payDate.getTime();
    return { ...next, ids: [...next.ids].sort((first, second) => timeOf(second) - timeOf(first)) };
  },
};

const paySummary = createReducer<PayStatementsState['paySummary']>(
  notLoaded(null),
  on(Pay.LoadPaySummary, state => loading(state)),
  on(Pay.LoadPaySummarySuccess, (_, { nextPayDate, statements }) =>
    loaded({ nextPayDate, keys: statements.map(keyOf) }),
  ),
  on(Pay.LoadPaySummaryFail, (state, { error }) => failed(state, error)),
);

const NO_PDF: Pdf = notLoaded(null);
const pdfKeyOf = ({ coid, payId, netPay }: Pay.PayStatementPdfId) => JSON.stringify([coid, payId, netPay]);

const payStatementsPdf = createReducer<PayStatementsState['payStatementsPdf']>(
  {},
  // A PDF that is asked for again couldn't be shown, so it goes at once.
  on(Pay.LoadPayStatementPdf, (state, id) => withEntry(state, pdfKeyOf(id), NO_PDF, () => loading(NO_PDF))),
  on(Pay.LoadPayStatementPdfSuccess, (state, { content, ...id }) =>
    withEntry(state, pdfKeyOf(id), NO_PDF, () => loaded(content)),
  ),
  on(Pay.LoadPayStatementPdfFail, (state, { error, ...id }) =>
    withEntry(state, pdfKeyOf(id), NO_PDF, pdf => failed(pdf, error)),
  ),
);

const markDetails = (state: Collection, id: PayStatementId, error: unknown): Collection => ({
  ...state,
  failedDetails: { ...state.failedDetails, [keyOf(id)]: error },
});

/**
 * The listed statements that still exist after the first page was loaded again: a voided one is no longer among those of
 * its time.
 */
function withoutVoided({ value, entities }: Collection, firstPage: readonly PayStatement[], isLast: boolean): string[] {
  const keys = firstPage.map(keyOf);
  const oldest = firstPage.at(-1)?.payDate;
  return value.filter(key => keys.includes(key) || (!isLast && !!oldest && entities[key]!.payDate <= oldest));
}

const payStatements = createReducer<Collection>(
  { ...emptyTable(), ...noPages(), loading: true, next: 1, failedDetails: {} },
  on(Pay.LoadPayStatements, Pay.LoadMorePayStatements, Pay.RefreshPayStatements, state => loading(state)),
  on(Pay.LoadPayStatementsSuccess, (state, { page, statements, hasMore }) => {
    // The first page is loaded again whenever the user returns to the list, which must not get shorter then.
    const comesAgain = page === 1 && state.value.length > 0;
    const rows = statements.map(keyOf);
    const next = pageAfter({ page, rows, hasMore }, state.value, key => key);
    const listed = page === 1 ? { ...state, value: withoutVoided(state, statements, next === null) } : state;
    return withPage(
      payStatementsAdapter.upsertMany(statements, listed),
      { rows, next: comesAgain && next !== null ? state.next : next, isFirst: false },
      key => key,
    );
  }),
  on(Pay.LoadPayStatementsFail, (state, { error }) => failed(state, error)),
  on(Pay.LoadPaySummarySuccess, (state, { statements }) => payStatementsAdapter.upsertMany(statements, state)),
  on(Pay.LoadPayStatementDetails, Pay.RefreshPayStatementDetails, (state, id) => markDetails(state, id, null)),
  on(Pay.LoadPayStatementDetailsSuccess, (state, { statement }) => payStatementsAdapter.upsertMany([statement], state)),
  on(Pay.LoadPayStatementDetailsFail, (state, { error, ...id }) => markDetails(state, id, error)),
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
  rowsOf(collection).filter(statement => value?.keys.includes(keyOf(statement))),
);
export const getSummaryStatementsLoading = createSelector(
  getPaySummary,
  getSummaryStatements,
  getFailedDetails,
  (summary, statements, failed) =>
    isAwaited(summary) || statements.some(statement => !statement.details && !failed[keyOf(statement)]),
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
  groupByYear(rowsOf(collection).filter(statement => collection.value.includes(keyOf(statement)))),
);

export const getPayStatement = (id: PayStatementId) =>
  createSelector(getCollection, ({ entities }) => entities[keyOf(id)]);
export const getPayStatementPdf = (id: Pay.PayStatementPdfId) =>
  createSelector(getSlice, ({ payStatementsPdf }) => payStatementsPdf[pdfKeyOf(id)] ?? NO_PDF);
