/*
 * Derives what the pay pages show from the pay feature state. Statements live once in a
 * collection, while the summary and the loaded pages hold pay IDs that pick rows from it, so newly
 * loaded details show in both views.
 */
import { createSelector } from '@ngrx/store';
import { rowsOf } from '@tovira/core/state/table';
import { groupByYear, type YearGroup } from '../shared/year-groups';
import { getPayFeatureState } from '../store/pay.selectors';
import type { PayStatement, PayStatementId } from './pay-statements.service';

export type PayStatementsYearGroup = YearGroup<PayStatement>;

/**
 * The name occurs twice: the feature has a `payStatements` slice, and that slice has a
 * `payStatements` collection.
 */
const getSlice = createSelector(getPayFeatureState, ({ payStatements }) => payStatements);
const getPaySummary = createSelector(getSlice, ({ paySummary }) => paySummary);
const getCollection = createSelector(getSlice, ({ payStatements }) => payStatements);

export const getPaySummaryLoading = createSelector(getPaySummary, ({ loading }) => loading);
export const getPaySummaryError = createSelector(getPaySummary, ({ error }) => error);
export const getNextPayDate = createSelector(getPaySummary, ({ summary }) => summary?.nextPayDate);
export const getFailedDetails = createSelector(getCollection, ({ failedDetails }) => failedDetails);
/**
 * Empty as long as there is no summary, since the optional chain then yields undefined for each
 * row.
 */
export const getSummaryStatements = createSelector(getPaySummary, getCollection, ({ summary }, collection) =>
  rowsOf(collection).filter(({ payId }) => summary?.payIds.includes(payId)),
);
/**
 * A failed statement counts as finished. With one statement complete and one failed the result is
 * false; otherwise a single refusal would keep the hub loading.
 */
export const getSummaryStatementsLoading = createSelector(
  getPaySummaryLoading,
  getSummaryStatements,
  getFailedDetails,
  (loading, statements, failed) => loading || statements.some(({ payId, details }) => !details && !failed[payId]),
);
/** The latest statement of each company in the summary. */
export const getLatestStatements = createSelector(getSummaryStatements, statements =>
  statements.filter(statement => statements.find(({ coid }) => coid === statement.coid) === statement),
);

export const getPayStatementsLoading = createSelector(getCollection, ({ loading }) => loading);
/**
 * `null` means that the last page has come; a number is the page to ask for next.
 */
export const getPayStatementsHasMore = createSelector(getCollection, ({ next }) => next !== null);
export const getPayStatementsError = createSelector(getCollection, ({ error }) => error);
export const getNextPayStatementsPage = createSelector(getCollection, ({ next }) => next ?? 1);
/** Only what has come page by page: an older statement that was opened by its address would leave a gap. */
export const getPayStatementsGroupedByYear = createSelector(getCollection, (collection): PayStatementsYearGroup[] =>
  groupByYear(rowsOf(collection).filter(({ payId }) => collection.value.includes(payId))),
);

/**
 * Looks up by pay ID, then yields undefined if the entry belongs to another company.
 */
export const getPayStatement = ({ coid, payId }: PayStatementId) =>
  createSelector(getCollection, ({ entities }) => (entities[payId]?.coid === coid ? entities[payId] : undefined));
/**
 * Creates a new selector per call, so keep the result if its memoization should help.
 */
export const getPayStatementPdf = (payId: string) =>
  createSelector(getSlice, ({ payStatementsPdf }) => payStatementsPdf[payId] ?? { content: undefined, failed: false });
