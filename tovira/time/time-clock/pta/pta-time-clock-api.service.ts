/*
 * Sends and reads the clocks of pta through the gateway, and fills the gaps in a status answer so
 * that callers get a complete `PtaClockState`.
 */
import { Injectable, inject } from '@angular/core';
import { GatewayClient } from '@frame/http';
import type { ValidationAnswer } from '@tovira/ui/forms/validation-issues';
import { map } from 'rxjs';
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
    // The order of the properties matters: `time` is a default that the answer may replace, while
    // `timeZone` and `status` come after the spread to replace what the answer holds. An empty
    // answer gives a null time, the device's time zone and 'OFF'; a status of 'on' becomes 'ON'.
    return this.gateway.get<Partial<PtaClockState> | null>(PtaTimeClockPath.status, { mayBeEmpty: true }).pipe(
      map((answer): PtaClockState => ({
        time: null,
        ...answer,
        timeZone: answer?.timeZone || new Intl.DateTimeFormat().resolvedOptions().timeZone,
        // Nobody who has never clocked is clocked on.
        status: answer?.status?.toUpperCase() || 'OFF',
      })),
    );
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
