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

  createRequest(request: CoreTimeOffRequest) {
    // The dates are instants in the device's time zone: in the company's zone they may be another day.
    const headers = { [TIME_ZONE_HEADER]: Intl.DateTimeFormat().resolvedOptions().timeZone };
    const [start, end] = [request.startDate, request.endDate].map(date => isoDay(date));
    return this.tries.make(
      request,
      this.gateway.post(CoreTimeOffPath.requests, request, { headers }),
      ({ items }) =>
        items.filter(
          one =>
            one.planCode === request.planCode &&
            // The server leaves out days on which nobody works.
            one.startDate >= start &&
            one.endDate <= end &&
            one.hoursRequested === request.hoursRequested &&
            (one.notes ?? '') === (request.notes ?? ''),
        ),
      this.getRequests({ page: 1, pageSize: 30 }),
    );
  }
}
