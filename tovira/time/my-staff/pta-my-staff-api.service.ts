/*
 * Requests what managers see of their staff: the totals, the employees by status in pages, and the
 * details of one employee. The two requests for details are sent per employee, accept an empty
 * answer and leave retrying to the caller.
 */
import { Injectable, inject } from '@angular/core';
import { GatewayClient } from '@frame/http';
import { map } from 'rxjs';
import { getPtaPage } from '../pta/pta-page';
import {
  PtaMyStaffPath,
  type PtaAttendanceSummary,
  type PtaComingShift,
  type PtaLastClock,
  type PtaStaffEmployee,
  type PtaStaffStatus,
} from './pta-my-staff-api';

@Injectable({ providedIn: 'root' })
export class PtaMyStaffApi {
  private readonly gateway = inject(GatewayClient);

  getAttendanceSummary() {
    return this.gateway.get<PtaAttendanceSummary>(PtaMyStaffPath.summary);
  }

  getEmployees(status: PtaStaffStatus, index: number, max: number) {
    return getPtaPage<PtaStaffEmployee>(this.gateway, PtaMyStaffPath.employees, { status, index, max });
  }

  getEmployeeLastClock(empName: string) {
    return this.gateway.get<PtaLastClock | null>(PtaMyStaffPath.lastClock, {
      params: { empName },
      mayBeEmpty: true,
      // Each employee's row tries again by itself.
      retry: false,
    });
  }

  getImmediateSchedules(empName: string) {
    // An empty answer and one without `entities` both become an empty list, so callers needn't
    // tell null from no shifts.
    return this.gateway
      .get<{ entities?: PtaComingShift[] | null } | null>(PtaMyStaffPath.schedules, {
        params: { empName },
        mayBeEmpty: true,
        retry: false,
      })
      .pipe(map(answer => answer?.entities ?? []));
  }
}
