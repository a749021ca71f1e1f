/*
 * Fetches what the pay model needs through the gateway client and hands it on as observables. The
 * last pay, the choices and the calculation first pass through the readers that fill in missing
 * lists; the other answers go on as the client gives them. The service keeps no answers itself.
 */
import type { HttpErrorResponse } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { GatewayClient, type MaybeEmpty } from '@frame/http';
import { catchError, map, of, throwError, type Observable } from 'rxjs';
import { TaxCalculationApi } from '../contracts';
import {
  ModelMyPayPath,
  type AddressTaxes,
  type CalculatedPayStatement,
  type FilingStatus,
  type LastRegularPaySetting,
  type ModelChoices,
  type ModelledPayStatement,
} from '../model-my-pay-api';
import { readCalculated, readChoices, readLastRegularPay } from './read-answers';

@Injectable()
export class TaxCalculationService extends TaxCalculationApi {
  private readonly gateway = inject(GatewayClient);

  /**
   * Emits null for an empty answer as well as for a 404, so callers have a single case for no last
   * pay. The reader would fail on null, hence the check before it. Other errors, including one
   * thrown by the reader, are passed on unchanged.
   */
  getLastRegularPay(companyId: string): Observable<LastRegularPaySetting | null> {
    // The company is a path parameter, as the path contains `:companyId`; the other GET requests
    // here use the query.
    return this.gateway
      .get<LastRegularPaySetting | null>(ModelMyPayPath.lastRegularPay, { params: { companyId }, mayBeEmpty: true })
      .pipe(
        map(setting => setting && readLastRegularPay(setting)),
        // New hires have no last pay, for which some servers answer 404.
        catchError((error: HttpErrorResponse) => (error.status === 404 ? of(null) : throwError(() => error))),
      );
  }

  /**
   * Needs no check for an empty answer, since `readChoices` takes null itself.
   */
  getChoices(language: string | null): Observable<ModelChoices> {
    return this.gateway
      .get<MaybeEmpty<ModelChoices> | null>(ModelMyPayPath.choices, { query: { language }, mayBeEmpty: true })
      .pipe(map(readChoices));
  }

  getStateFilingStatuses(stateAbbreviation: string): Observable<FilingStatus[]> {
    return this.gateway.getList(ModelMyPayPath.stateFilingStatuses, { query: { stateAbbreviation } });
  }

  getCountiesWithLocalTaxes(stateAbbreviation: string): Observable<string[]> {
    return this.gateway.getList(ModelMyPayPath.countiesWithLocalTaxes, { query: { stateAbbreviation } });
  }

  searchAddresses(stateAbbreviation: string, search: string): Observable<string[]> {
    return this.gateway.getList(ModelMyPayPath.addresses, { query: { stateAbbreviation, search } });
  }

  getAddressTaxes(address: string): Observable<AddressTaxes> {
    return this.gateway.get(ModelMyPayPath.addressTaxes, { query: { address } });
  }

  calculate(payStatement: ModelledPayStatement): Observable<CalculatedPayStatement> {
    return this.gateway
      .post<MaybeEmpty<CalculatedPayStatement>>(ModelMyPayPath.calculate, payStatement, { retry: true })
      .pipe(map(readCalculated));
  }
}
