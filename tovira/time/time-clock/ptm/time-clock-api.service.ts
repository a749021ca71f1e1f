import { Injectable, inject } from '@angular/core';
import { GatewayClient } from '@frame/http';
import { map, type Observable } from 'rxjs';
import type { PtmAnswer } from '../../ptm/ptm-api';
import {
  PtmTimeClockPath,
  type PtmActiveEmployee,
  type PtmEmployeeSchedule,
  type PtmPunchRequest,
  type PtmRecentActivity,
  type PtmSetupSummary,
} from './ptm-time-clock-api';

const opened = <T>(answer: Observable<PtmAnswer<T>>) => answer.pipe(map(({ responses }) => responses));

@Injectable({ providedIn: 'root' })
export class TimeClockApiService {
  private readonly gateway = inject(GatewayClient);

  getActiveEmployee() {
    return opened<PtmActiveEmployee>(this.gateway.get(PtmTimeClockPath.activeEmployee));
  }

  getEmployeeSchedule() {
    return opened<PtmEmployeeSchedule | null>(this.gateway.get(PtmTimeClockPath.schedule));
  }

  getSetupSummary() {
    return opened<PtmSetupSummary>(this.gateway.get(PtmTimeClockPath.setupSummary));
  }

  /** A punch has no `id` while it is being processed. */
  getRecentActivity() {
    return opened<(Omit<PtmRecentActivity, 'id'> & { id?: number })[]>(
      this.gateway.get(PtmTimeClockPath.recentActivity),
    );
  }

  punch(request: PtmPunchRequest) {
    return opened<PtmRecentActivity>(this.gateway.post(PtmTimeClockPath.punch, request));
  }
}
