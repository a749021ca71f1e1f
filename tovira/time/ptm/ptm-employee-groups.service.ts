import { Injectable, inject } from '@angular/core';
import { GatewayClient } from '@frame/http';
import { map, type Observable } from 'rxjs';
import { PtmPath, type PtmAnswer, type PtmEmployeeGroup, type PtmEmployeeGroupsRequest } from './ptm-api';

@Injectable({ providedIn: 'root' })
export class PtmEmployeeGroupsService {
  private readonly gateway = inject(GatewayClient);

  getEmployeeGroups(request: PtmEmployeeGroupsRequest): Observable<PtmEmployeeGroup[]> {
    return this.gateway
      .post<PtmAnswer<PtmEmployeeGroup[]>>(PtmPath.employeeGroups, request, {
        headers: { 'Content-Type': 'application/json' },
        retry: true,
      })
      .pipe(map(({ responses }) => responses));
  }
}
