/*
 * Defines the messages by which pages, effects and reducers for pay statements talk to each other.
 * A load action starts a request and marks the state as loading, and its success or failure action
 * brings the outcome back to the reducers. Outcomes that belong to one statement or PDF carry its
 * identity, since several such requests may run at once.
 */
import { createAction, props } from '@ngrx/store';
import type { PayStatement, PayStatementId } from './pay-statements.service';

export const LoadPaySummary = createAction('[Pay Statements] Load Summary');
/**
 * Two reducers take this: one keeps the date and the keys, the other merges the statements into
 * the shared collection. It also triggers loading of missing details.
 */
export const LoadPaySummarySuccess = createAction(
  '[Pay Statements] Load Summary Success',
  props<{ nextPayDate: Date | null; statements: PayStatement[] }>(),
);
export const LoadPaySummaryFail = createAction('[Pay Statements] Load Summary Fail', props<{ error: unknown }>());

export const LoadPayStatements = createAction('[Pay Statements] Load');
export const LoadMorePayStatements = createAction('[Pay Statements] Load More');
export const RefreshPayStatements = createAction('[Pay Statements] Refresh');
/**
 * `page` repeats the requested number, because the reducer merges page 1 differently from later
 * pages.
 */
export const LoadPayStatementsSuccess = createAction(
  '[Pay Statements] Load Success',
  props<{ page: number; statements: PayStatement[]; hasMore?: boolean }>(),
);
export const LoadPayStatementsFail = createAction('[Pay Statements] Load Fail', props<{ error: unknown }>());

export const LoadPayStatementDetails = createAction('[Pay Statements] Load Details', props<PayStatementId>());
export const RefreshPayStatementDetails = createAction('[Pay Statements] Refresh Details', props<PayStatementId>());
export const LoadPayStatementDetailsSuccess = createAction(
  '[Pay Statements] Load Details Success',
  props<{ statement: PayStatement }>(),
);
/**
 * Carries the ID so that the failure is noted for this statement and others aren't affected.
 */
export const LoadPayStatementDetailsFail = createAction(
  '[Pay Statements] Load Details Fail',
  props<PayStatementId & { error: unknown }>(),
);

/** A corrected statement, which has another net pay, has a new PDF. */
export type PayStatementPdfId = PayStatementId & { netPay?: number };

export const LoadPayStatementPdf = createAction('[Pay Statements] Load PDF', props<PayStatementPdfId>());
export const LoadPayStatementPdfSuccess = createAction(
  '[Pay Statements] Load PDF Success',
  props<PayStatementPdfId & { content: ArrayBuffer }>(),
);
export const LoadPayStatementPdfFail = createAction(
  '[Pay Statements] Load PDF Fail',
  props<PayStatementPdfId & { error: unknown }>(),
);
