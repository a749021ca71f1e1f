/*
 * Fetches the answer to each kind of request from the gateway and converts it to the form in which
 * the store keeps it.
 */
import { inject, Injectable } from '@angular/core';
import { GatewayClient } from '@frame/http';
import { localDay } from '@tovira/ui/formats/local-days';
import { map, type Observable } from 'rxjs';
import { withDays } from '@tovira/ui/formats/with-days';
import { ThirdPartyPayPath, type ThirdPartyPayAnswer, type YearSummary } from './third-party-pay-api';
import type { ThirdPartyPayAnswers, ThirdPartyPayRequest } from './third-party-pay.slice';

/**
 * The converted fields must follow the spread, or the raw ones would replace them. Ids become
 * strings to match those taken from routes.
 */
const toStatement = (answer: ThirdPartyPayAnswer) => ({
  ...withDays(answer, 'beginPayPeriod', 'endPayPeriod'),
  coid: String(answer.coid),
  payId: String(answer.payId),
  payDate: localDay(answer.payDate),
});

@Injectable({ providedIn: 'root' })
export class ThirdPartyPayService {
  private readonly gateway = inject(GatewayClient);

  /**
   * The kind picks the path, and the other fields go along as parameters named like the path's
   * placeholders.
   */
  get({ kind, ...params }: ThirdPartyPayRequest): Observable<ThirdPartyPayAnswers[keyof ThirdPartyPayAnswers]> {
    const path = ThirdPartyPayPath[kind];
    switch (kind) {
      case 'recent':
      case 'history':
        // Newest first, which viewAll in the history section relies on. The sort works on the new
        // array made by map.
        return this.gateway
          .getList<ThirdPartyPayAnswer>(path, { params })
          .pipe(map(answers => answers.map(toStatement).sort((one, other) => +other.payDate - +one.payDate)));
      case 'yearSummary':
        // Entries without a summary are dropped, as the conversion to a statement reads its
        // fields.
        return this.gateway
          .getList<YearSummary>(path, { params })
          .pipe(map(summaries => summaries.filter(({ summary }) => summary)));
      case 'one':
        return this.gateway.get<ThirdPartyPayAnswer>(path, { params }).pipe(map(toStatement));
      case 'pdf':
        return this.gateway
          .request<ArrayBuffer>('GET', path, { params, responseType: 'arraybuffer' })
          .pipe(map(({ body }) => body!));
    }
  }
}
