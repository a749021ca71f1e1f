/*
 * Fetches pay statements through the gateway and brings the answers into the form that the store
 * keeps. Lists, summary and single statements all pass through `toStatement`, so dates, IDs and
 * details look the same whichever request brought them. Answers that lack a requested statement or
 * its breakdown become errors, which lets the caller offer another try.
 */
import { inject, Injectable } from '@angular/core';
import { GatewayClient, isNotFound, withoutNulls } from '@frame/http';
import { localDay } from '@tovira/ui/formats/local-days';
import { catchError, map, of, throwError, type Observable } from 'rxjs';
import { withDays } from '@tovira/ui/formats/with-days';
import {
  PayStatementsPath,
  type PayStatementAnswer,
  type PayStatementDetails,
  type PayStatementsPageAnswer,
  type PaySummaryAnswer,
} from './pay-statements-api';

export interface PayStatement extends Omit<PayStatementAnswer, 'payDate' | 'hours' | 'details'> {
  /** The start of the day on this device. */
  payDate: Date;
  /**
   * Absent unless the server sent a number, so an unknown value isn't mistaken for zero hours.
   */
  hours?: number;
  details?: PayStatementDetails;
}

export interface PayStatementId {
  coid: string;
  payId: string;
}

/** A `payId` may exist in several companies. */
export const keyOf = ({ coid, payId }: PayStatementId): string => JSON.stringify([coid, payId]);

/**
 * Missing parts of the details become empty lists or an empty summary, so views can filter them
 * without checks. If the answer has no details at all, the key stays absent, which is how the
 * store tells that they are still to be loaded. IDs become strings because they are compared with
 * route parameters: 17 becomes '17'.
 */
function toStatement(given: PayStatementAnswer): PayStatement {
  const { details, hours, ...answer } = withoutNulls(given);
  return {
    ...withDays(answer, 'beginPayPeriod', 'endPayPeriod'),
    ...(typeof hours === 'number' && { hours }),
    payId: String(answer.payId),
    coid: String(answer.coid),
    payDate: localDay(answer.payDate),
    ...(details && {
      details: {
        summary: {},
        earnings: [],
        deductions: [],
        taxes: [],
        directDeposit: [],
        paidTimeOff: [],
        insights: [],
        ...(details as Partial<PayStatementDetails>),
      },
    }),
  };
}

/**
 * Whether the answer tells what the pay consists of. If all lists are empty, that doesn't mean that no taxes were deducted.
 * A pay may do nothing but refund a deduction.
 */
const hasDetails = ({ netPay, details }: PayStatement): boolean =>
  !!details &&
  (!netPay ||
    [details.earnings, details.deductions, details.taxes].some(list => list.length > 0) ||
    !!details.summary.GROSS_PAY?.amount);

@Injectable({ providedIn: 'root' })
export class PayStatementsService {
  private readonly gateway = inject(GatewayClient);

  /**
   * An empty answer and a 404 both give no date and no statements. Other errors are passed on.
   */
  getSummary(): Observable<{ nextPayDate: Date | null; statements: PayStatement[] }> {
    return this.gateway.get<PaySummaryAnswer | null>(PayStatementsPath.summary, { mayBeEmpty: true }).pipe(
      // New hires have no pay yet, for which some servers answer 404.
      catchError((error: unknown) => (isNotFound(error) ? of(null) : throwError(() => error))),
      map(answer => ({
        nextPayDate: answer?.nextPayDate ? localDay(answer.nextPayDate) : null,
        statements: (answer?.statements ?? []).map(toStatement),
      })),
    );
  }

  /**
   * `hasMore` stays undefined if the server doesn't tell, which differs from false; the reducer
   * works out the next page from that.
   */
  getPage(page: number): Observable<{ statements: PayStatement[]; hasMore?: boolean }> {
    return this.gateway
      .get<PayStatementsPageAnswer | null>(PayStatementsPath.list, { query: { page }, mayBeEmpty: true })
      .pipe(map(answer => ({ statements: (answer?.statements ?? []).map(toStatement), hasMore: answer?.hasMore })));
  }

  getWithDetails({ coid, payId }: PayStatementId): Observable<PayStatement> {
    return this.gateway.get<PayStatementAnswer>(PayStatementsPath.one, { params: { coid, payId } }).pipe(
      map(answer => {
        const statement = toStatement(answer);
        // Without this check, an answer with a net pay of 900 and empty lists would be stored as
        // complete, and the page would state that no taxes were deducted.
        if (statement.payId !== payId || !hasDetails(statement))
          throw new Error('The gateway answered without the statement.');
        return statement;
      }),
    );
  }

  getPdf({ coid, payId }: PayStatementId): Observable<ArrayBuffer> {
    return this.gateway
      .request<ArrayBuffer>('GET', PayStatementsPath.pdf, { params: { coid, payId }, responseType: 'arraybuffer' })
      .pipe(map(({ body }) => body!));
  }
}
