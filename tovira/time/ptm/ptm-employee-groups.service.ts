/*
 * Fetches the labor groups of an employee, with the options to choose from, and evens out gaps in
 * the answer so that callers can loop over groups and options without checking for null.
 */
import { Injectable, inject } from '@angular/core';
import { GatewayClient, type MaybeEmpty } from '@frame/http';
import { map, type Observable } from 'rxjs';
import { PtmPath, type PtmAnswer, type PtmEmployeeGroup, type PtmEmployeeGroupsRequest } from './ptm-api';

@Injectable({ providedIn: 'root' })
export class PtmEmployeeGroupsService {
  private readonly gateway = inject(GatewayClient);

  getEmployeeGroups(request: PtmEmployeeGroupsRequest): Observable<PtmEmployeeGroup[]> {
    // An empty answer becomes an empty list, and a group without options gets an empty array.
    return this.gateway
      .post<MaybeEmpty<PtmAnswer<PtmEmployeeGroup[]>> | null>(PtmPath.employeeGroups, request, {
        headers: { 'Content-Type': 'application/json' },
        retry: true,
        mayBeEmpty: true,
      })
      .pipe(map(answer => (answer?.responses ?? []).map(group => ({ ...group, options: group.options ?? [] }))));
  }
}
