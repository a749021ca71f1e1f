import { Injectable, inject } from '@angular/core';
import { GatewayClient } from '@frame/http';
import { map } from 'rxjs';
import type { PtaPageAnswer } from '../pta/pta-api';
import { ptaPageFrom } from '../pta/pta-page';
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
    return this.gateway
      .get<PtaPageAnswer<PtaStaffEmployee>>(PtaMyStaffPath.employees, { query: { status, index, max } })
      .pipe(map(ptaPageFrom(index, max)));
  }

  getEmployeeLastClock(empName: string) {
    return this.gateway.get<PtaLastClock>(PtaMyStaffPath.lastClock, { params: { empName } });
  }

  getImmediateSchedules(empName: string) {
    return this.gateway.get<{ entities: PtaComingShift[] }>(PtaMyStaffPath.schedules, { params: { empName } });
  }
}
