import { inject, Injectable } from '@angular/core';
import { GatewayClient } from '@frame/http';
import { localDay } from '@tovira/ui/formats/local-days';
import { map, type Observable } from 'rxjs';
import {
  PayStatementsPath,
  type PayStatementAnswer,
  type PayStatementDetails,
  type PayStatementsPageAnswer,
  type PaySummaryAnswer,
} from './pay-statements-api';

export interface PayStatement extends Omit<PayStatementAnswer, 'payDate' | 'details'> {
  /** The start of the day on this device. */
  payDate: Date;
  details?: PayStatementDetails;
}

export interface PayStatementId {
  coid: string;
  payId: string;
}

const toStatement = ({ details, ...answer }: PayStatementAnswer): PayStatement => ({
  ...answer,
  payId: String(answer.payId),
  coid: String(answer.coid),
  payDate: localDay(answer.payDate),
  ...(details && {
    details: {
      summary: details.summary ?? {},
      earnings: details.earnings ?? [],
      deductions: details.deductions ?? [],
      taxes: details.taxes ?? [],
      directDeposit: details.directDeposit ?? [],
      paidTimeOff: details.paidTimeOff ?? [],
      insights: details.insights ?? [],
    },
  }),
});

/**
 * Whether the answer tells what the pay consists of. Without any earnings, its empty lists don't mean that no taxes were
 * deducted.
 */
const hasDetails = ({ netPay, details }: PayStatement): boolean =>
  !!details && (!netPay || details.earnings.length > 0 || !!details.summary.GROSS_PAY?.amount);

@Injectable({ providedIn: 'root' })
export class PayStatementsService {
  private readonly gateway = inject(GatewayClient);

  getSummary(): Observable<{ nextPayDate: Date | null; statements: PayStatement[] }> {
    return this.gateway.get<PaySummaryAnswer>(PayStatementsPath.summary).pipe(
      map(({ nextPayDate, statements }) => ({
        nextPayDate: nextPayDate ? localDay(nextPayDate) : null,
        statements: (statements ?? []).map(toStatement),
      })),
    );
  }

  getPage(page: number): Observable<{ statements: PayStatement[]; hasMore?: boolean }> {
    return this.gateway
      .get<PayStatementsPageAnswer>(PayStatementsPath.list, { query: { page } })
      .pipe(map(({ statements, hasMore }) => ({ statements: (statements ?? []).map(toStatement), hasMore })));
  }

  getWithDetails({ coid, payId }: PayStatementId): Observable<PayStatement> {
    return this.gateway.get<PayStatementAnswer>(PayStatementsPath.one, { params: { coid, payId } }).pipe(
      map(answer => {
        const statement = toStatement(answer);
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
