/*
 * Reads and writes time off through the gateway and evens out the answers before they reach the
 * store. Missing summary fields become 0 or an empty list, and plan types are matched to the enum
 * regardless of case. Paged reads share one helper. A new request is posted together with a way to
 * recognise it among the newest saved requests.
 */
import { Injectable, inject } from '@angular/core';
import { GatewayClient, type GatewayPath } from '@frame/http';
import { isSame } from '@tovira/core/http/is-same';
import { SecondTries } from '@tovira/core/http/second-tries';
import { isoDay } from '@tovira/ui/formats/local-days';
import { map } from 'rxjs';
import { itemPageFrom, type ItemPage, type ItemPageAnswer } from '../../item-page';
import {
  CorePlanType,
  CoreTimeOffPath,
  TIME_ZONE_HEADER,
  type CorePtoSummary,
  type CoreTimeOffAccrual,
  type CoreTimeOffPlan,
  type CoreTimeOffQuery,
  type CoreTimeOffRequest,
  type CoreTimeOffRequestRecord,
} from './core-time-off-api';

/** Some servers write the types in another case. */
const plansFrom = (plans: CoreTimeOffPlan[] | null | undefined): CoreTimeOffPlan[] =>
  (plans ?? []).map(plan => ({
    ...plan,
    type: Object.values(CorePlanType).find(type => type.toLowerCase() === plan.type?.toLowerCase()) ?? plan.type,
  }));

@Injectable({ providedIn: 'root' })
export class CorePtoService {
  private readonly gateway = inject(GatewayClient);
  /**
   * The service is provided in root, so this object is shared by all callers and outlives the
   * pages.
   */
  private readonly tries = new SecondTries<ItemPage<CoreTimeOffRequestRecord>>();

  getSummary(noCache: boolean) {
    // The body may be empty or lack either field: a null answer gives 0 pending requests and no
    // plans.
    return this.gateway
      .get<Partial<CorePtoSummary> | null>(CoreTimeOffPath.summary, { query: { noCache }, mayBeEmpty: true })
      .pipe(map(answer => ({ pendingRequests: answer?.pendingRequests ?? 0, plans: plansFrom(answer?.plans) })));
  }

  getRequestablePlans() {
    return this.gateway.getList<CoreTimeOffPlan>(CoreTimeOffPath.requestablePlans).pipe(map(plansFrom));
  }

  getRequests(query: CoreTimeOffQuery) {
    return this.getPage<CoreTimeOffRequestRecord>(CoreTimeOffPath.requests, query);
  }

  getAccruals(query: CoreTimeOffQuery) {
    return this.getPage<CoreTimeOffAccrual>(CoreTimeOffPath.accruals, query);
  }

  /**
   * The requested page size goes along with the answer, since itemPageFrom builds the page from
   * both. Row is only the caller's claim about the data; nothing here checks it.
   */
  private getPage<Row>(path: GatewayPath, query: CoreTimeOffQuery) {
    return this.gateway
      .get<ItemPageAnswer<Row> | null>(path, { query: { ...query }, mayBeEmpty: true })
      .pipe(map(answer => itemPageFrom(answer, query.pageSize)));
  }

  createRequest(request: CoreTimeOffRequest) {
    // The dates are instants in the device's time zone: in the company's zone they may be another day.
    const headers = { [TIME_ZONE_HEADER]: Intl.DateTimeFormat().resolvedOptions().timeZone };
    // These fields are compared exactly with a saved record. The company is left out because
    // records do not carry one.
    const { planCode, hoursRequested, notes } = request;
    // Records hold days as text while the request holds instants, so both ends are converted
    // before they are compared. Because the server may shorten the range, a saved one needs only
    // to lie within it: a request from Saturday to Tuesday still matches a record from Monday to
    // Tuesday.
    const [start, end] = [request.startDate, request.endDate].map(date => isoDay(date));
    return this.tries.make(
      request,
      this.gateway.post(CoreTimeOffPath.requests, request, { headers }),
      ({ items }) =>
        items.filter(
          one =>
            // The server leaves out days on which nobody works.
            one.startDate >= start && one.endDate <= end && isSame({ planCode, hoursRequested, notes }, one),
        ),
      this.getRequests({ page: 1, pageSize: 30 }),
    );
  }
}
