/*
 * Asks the gateway for employees' lookups and for the identities behind their ids, and turns a
 * failure into a null value. The streams therefore complete without an error, and
 * `PtaEmployeesEffects` chooses its fail actions by that null.
 */
import { Injectable, inject } from '@angular/core';
import { GatewayClient } from '@frame/http';
import { catchError, of } from 'rxjs';
import { PtaPath, type PtaEmployeeIdentities, type PtaEmployeeLookup } from '../pta-api';

/** A failed request returns null: every screen also works without names and pictures. */
@Injectable({ providedIn: 'root' })
export class PtaEmployeesApi {
  private readonly gateway = inject(GatewayClient);

  getEmployeeLookup(empName: string) {
    return this.gateway
      .get<Record<string, PtaEmployeeLookup>>(PtaPath.employeeLookup, { query: { empName } })
      .pipe(catchError(() => of(null)));
  }

  getEeidCoidForEmpIds(ids: readonly number[]) {
    return this.gateway
      .get<PtaEmployeeIdentities>(PtaPath.employeeIdentities, { query: { id: ids } })
      .pipe(catchError(() => of(null)));
  }
}
