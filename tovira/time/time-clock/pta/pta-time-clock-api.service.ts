import { Injectable, inject } from '@angular/core';
import { GatewayClient } from '@frame/http';
import type { ValidationAnswer } from '@tovira/ui/forms/validation-issues';
import {
  PtaTimeClockPath,
  type PtaClockRequest,
  type PtaClockState,
  type PtaClockTransaction,
} from './pta-time-clock-api';

@Injectable({ providedIn: 'root' })
export class PtaTimeClockApi {
  private readonly gateway = inject(GatewayClient);

  getStatus() {
    return this.gateway.get<PtaClockState>(PtaTimeClockPath.status);
  }

  getClocks(pending: boolean) {
    return this.gateway.getList<PtaClockTransaction>(
      pending ? PtaTimeClockPath.pendingClocks : PtaTimeClockPath.clocks,
    );
  }

  sendClock(request: PtaClockRequest) {
    return this.gateway.post<ValidationAnswer>(PtaTimeClockPath.clocks, request);
  }
}
