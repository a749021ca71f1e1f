import { Injectable, inject } from '@angular/core';
import { GatewayClient } from '@frame/http';
import { SecondTries } from '@tovira/core/http/second-tries';
import { isoDay } from '@tovira/ui/formats/local-days';
import {
  CoreTimeOffPath,
  TIME_ZONE_HEADER,
  type CorePtoSummary,
  type CoreTimeOffAccrual,
  type CoreTimeOffPage,
  type CoreTimeOffPlan,
  type CoreTimeOffQuery,
  type CoreTimeOffRequest,
  type CoreTimeOffRequestRecord,
} from './core-time-off-api';

@Injectable({ providedIn: 'root' })
export class CorePtoService {
  private readonly gateway = inject(GatewayClient);
  private readonly tries = new SecondTries<CoreTimeOffPage<CoreTimeOffRequestRecord>>();

  getSummary(noCache: boolean) {
    return this.gateway.get<CorePtoSummary>(CoreTimeOffPath.summary, { query: { noCache } });
  }

  getRequestablePlans() {
    return this.gateway.getList<CoreTimeOffPlan>(CoreTimeOffPath.requestablePlans);
  }

  getRequests(query: CoreTimeOffQuery) {
    return this.gateway.get<CoreTimeOffPage<CoreTimeOffRequestRecord>>(CoreTimeOffPath.requests, {
      query: { ...query },
    });
  }

  getAccruals(query: CoreTimeOffQuery) {
    return this.gateway.get<CoreTimeOffPage<CoreTimeOffAccrual>>(CoreTimeOffPath.accruals, { query: { ...query } });
  }

  /** Called when the form for a new request opens, which `createRequest` then sends. */
  beginRequest(): void {
    this.tries.begin(this.getRequests({ page: 1, pageSize: 30 }));
  }

  createRequest(request: CoreTimeOffRequest) {
    // The dates are instants in the device's time zone: in the company's zone they may be another day.
    const headers = { [TIME_ZONE_HEADER]: Intl.DateTimeFormat().resolvedOptions().timeZone };
    const startDate = isoDay(request.startDate);
    return this.tries.make(request, this.gateway.post(CoreTimeOffPath.requests, request, { headers }), ({ items }) =>
      items.filter(
        one =>
          one.planCode === request.planCode &&
          one.startDate === startDate &&
          one.hoursRequested === request.hoursRequested,
      ),
    );
  }
}
