import { combineReducers, createReducer, on } from '@ngrx/store';
import { failed, loading } from '@tovira/core/state/loadable';
import { noPages, withPage, type Paged } from '@tovira/core/state/paged';
import { emptyTable, upsert, type Table } from '@tovira/core/state/table';
import * as Pay from './pay-statements.actions';
import type { PayStatement } from './pay-statements.service';

export interface PaySummaryState {
  loading: boolean;
  /** The statements themselves are in the collection. */
  summary: { nextPayDate: Date | null; payIds: string[] } | null;
  error: unknown;
}

/** All statements that are known, and the ids of those that have come page by page. */
interface Collection extends Table<PayStatement>, Paged<string> {
  /** By `payId`. */
  failedDetails: Record<string, boolean | undefined>;
}

type Pdfs = Record<string, { content?: ArrayBuffer; failed: boolean } | undefined>;

export interface PayStatementsState {
  paySummary: PaySummaryState;
  payStatementsPdf: Pdfs;
  payStatements: Collection;
}

export const payStatementsAdapter = {
  /** Keeps the newest first, and the details of a statement that comes again without them, unless it was corrected. */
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

const paySummary = createReducer<PaySummaryState>(
  { loading: true, summary: null, error: null },
  // A summary that is shown stays in place while the next one loads.
  on(Pay.LoadPaySummary, ({ summary }) => ({ summary, loading: !summary, error: null })),
  on(Pay.LoadPaySummarySuccess, (_, { nextPayDate, statements }) => ({
    summary: { nextPayDate, payIds: statements.map(({ payId }) => payId) },
    loading: false,
    error: null,
  })),
  on(Pay.LoadPaySummaryFail, (state, { error }) => ({ ...state, loading: false, error })),
);

const payStatementsPdf = createReducer<Pdfs>(
  {},
  on(Pay.LoadPayStatementPdf, (state, { payId }) => ({ ...state, [payId]: { failed: false } })),
  on(Pay.LoadPayStatementPdfSuccess, (state, { payId, content }) => ({
    ...state,
    [payId]: { content, failed: false },
  })),
  on(Pay.LoadPayStatementPdfFail, (state, { payId }) => ({ ...state, [payId]: { failed: true } })),
);

const markDetails = (state: Collection, payId: string, failed: boolean): Collection => ({
  ...state,
  failedDetails: { ...state.failedDetails, [payId]: failed },
});

const payStatements = createReducer<Collection>(
  { ...emptyTable(), ...noPages(), loading: true, next: 1, failedDetails: {} },
  on(Pay.LoadPayStatements, Pay.LoadMorePayStatements, Pay.RefreshPayStatements, state => loading(state)),
  on(Pay.LoadPayStatementsSuccess, (state, { page, statements, hasMore }) => {
    // The first page comes again on each return to the list, which must not get shorter then.
    const comesAgain = page === 1 && state.value.length > 0;
    const next = hasMore ? page + 1 : null;
    return withPage(
      payStatementsAdapter.upsertMany(statements, state),
      { rows: statements.map(({ payId }) => payId), next: comesAgain ? state.next : next, isFirst: false },
      payId => payId,
    );
  }),
  on(Pay.LoadPayStatementsFail, state => failed(state, true)),
  on(Pay.LoadPaySummarySuccess, (state, { statements }) => payStatementsAdapter.upsertMany(statements, state)),
  on(Pay.LoadPayStatementDetails, Pay.RefreshPayStatementDetails, (state, { payId }) =>
    markDetails(state, payId, false),
  ),
  on(Pay.LoadPayStatementDetailsSuccess, (state, { statement }) => payStatementsAdapter.upsertMany([statement], state)),
  on(Pay.LoadPayStatementDetailsFail, (state, { payId }) => markDetails(state, payId, true)),
);

export const payStatementsReducer = combineReducers<PayStatementsState>({
  paySummary,
  payStatementsPdf,
  payStatements,
});
