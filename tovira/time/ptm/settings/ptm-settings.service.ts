/*
 * Fetches the user's PTM settings through the gateway as cold observables that unwrap the server's
 * answers. Nothing is cached here; the settings slice has the actions and state for the results.
 */
import { Injectable, inject } from '@angular/core';
import { GatewayClient } from '@frame/http';
import { map, throwError, type Observable } from 'rxjs';
import { PtmPath, type PtmAnswer, type PtmGroupLinkageSettings, type PtmManagerAccess } from '../ptm-api';

@Injectable({ providedIn: 'root' })
export class PtmSettingsService {
  private readonly gateway = inject(GatewayClient);

  getManagerAccessSettings(): Observable<PtmManagerAccess | undefined> {
    return this.gateway
      .get<Partial<PtmAnswer<PtmManagerAccess>>>(PtmPath.managerAccess)
      .pipe(map(({ responses }) => responses));
  }

  /** The employee number in this product of "<eeid>|<coid>". */
  getEmpIdByEeid(employeeId: string): Observable<number> {
    const parts = employeeId.split('|');
    // "E100|C1" gives eeid E100 and coid C1, while "a|b|c" has three parts. The error comes
    // through the observable, so subscribers handle it like a failed request.
    if (parts.length !== 2) return throwError(() => new Error('An employee id has the form "<eeid>|<coid>".'));
    const [eeid, coid] = parts;
    return this.gateway
      .get<{ empId: number | string }>(PtmPath.empIdByEeid, { query: { eeid, coid } })
      .pipe(map(({ empId }) => Number(empId)));
  }

  getGroupLinkageSettings(): Observable<PtmGroupLinkageSettings> {
    return this.gateway
      .get<PtmAnswer<PtmGroupLinkageSettings>>(PtmPath.groupLinkage)
      .pipe(map(({ responses }) => responses));
  }
}
