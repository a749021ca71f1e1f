import { Injectable, inject } from '@angular/core';
import { GatewayClient } from '@frame/http';
import type { MomentInput } from 'moment';
import { DateHelper } from '../formats/pta-date-helper';
import { PtaPath, PtaService, ptaPath, type PtaNamedRecord, type PtaPage, type PtaTransactionType } from '../pta-api';

/** The client of the product's timesheet service. */
@Injectable({ providedIn: 'root' })
export class PtaTimesheetsApiService {
  private readonly gateway = inject(GatewayClient);
  private readonly dateHelper = inject(DateHelper);

  getTransactionTypes() {
    return this.gateway.get<PtaTransactionType[]>(PtaPath.transactionTypes);
  }

  /** One page of a lookup list; `path` is one of `PtaLookupPath`. */
  getLookupData(
    fieldName: string,
    path: string,
    empName: string | null | undefined,
    date: MomentInput,
    empId: number | null | undefined,
    wrksId: number | null | undefined,
    index: number,
    max: number,
    searchTerm: string | null = null,
  ) {
    return this.gateway.get<PtaPage<PtaNamedRecord>>(ptaPath(PtaService.TIMESHEET, path), {
      query: {
        empName,
        date: this.dateHelper.toApiDateFormat(date),
        workDate: this.dateHelper.toDateParamFormat(date),
        empId,
        wrksId,
        fieldName,
        index,
        max,
        searchTerm: searchTerm || null,
      },
    });
  }
}
