import { Injectable, inject } from '@angular/core';
import { GatewayClient, type MaybeEmpty } from '@frame/http';
import { isCurrent, type Loadable } from '@frame/state/loadable';
import { orFound } from '@tovira/core/http/record-writes';
import { SecondTries } from '@tovira/core/http/second-tries';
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

/** A punch has no `id` while it is being processed. */
type ListedPunch = Omit<PtmRecentActivity, 'id' | 'laborMetrics'> & {
  id?: number;
  laborMetrics?: PtmRecentActivity['laborMetrics'] | null;
};

/** Punches without an id get their position in the list, counted from 1. */
export const withIds = (punches: ListedPunch[]): PtmRecentActivity[] =>
  punches.map((punch, position) => ({ id: position + 1, ...punch, laborMetrics: punch.laborMetrics ?? [] }));

/** Identifies a punch by its time, because its id may change when it has been processed. */
const identified = (punch: PtmRecentActivity | null) => ({ id: punch && Date.parse(punch.punchTime), punch });

@Injectable({ providedIn: 'root' })
export class TimeClockApiService {
  private readonly gateway = inject(GatewayClient);
  private readonly transfers = new SecondTries<ListedPunch[]>();

  getActiveEmployee() {
    return opened<PtmActiveEmployee>(this.gateway.get(PtmTimeClockPath.activeEmployee));
  }

  getEmployeeSchedule() {
    return this.gateway
      .get<MaybeEmpty<PtmAnswer<PtmEmployeeSchedule>> | null>(PtmTimeClockPath.schedule, { mayBeEmpty: true })
      .pipe(map(answer => (answer?.responses?.startTime ? answer.responses : null)));
  }

  getSetupSummary() {
    return opened<PtmSetupSummary>(this.gateway.get(PtmTimeClockPath.setupSummary));
  }

  getRecentActivity() {
    return this.gateway
      .get<MaybeEmpty<PtmAnswer<ListedPunch[]>> | null>(PtmTimeClockPath.recentActivity, { mayBeEmpty: true })
      .pipe(map(answer => answer?.responses ?? []));
  }

  /** Returns the punch if the server does. */
  punch(request: PtmPunchRequest = {}): Observable<PtmRecentActivity | null> {
    return this.gateway
      .post<Partial<PtmAnswer<ListedPunch | null>> | null>(PtmTimeClockPath.punch, request)
      .pipe(map(answer => (answer?.responses?.punchTime ? withIds([answer.responses])[0] : null)));
  }

  /** If its response is lost, looks for a punch that wasn't listed before. */
  punchOnce(listed: Loadable<PtmRecentActivity[]>): Observable<PtmRecentActivity | null> {
    const isNew = ({ punchTime }: PtmRecentActivity) =>
      listed.loaded && isCurrent(listed) && !listed.value.some(other => other.punchTime === punchTime);
    return orFound(this.punch(), this.getRecentActivity().pipe(map(punches => withIds(punches).filter(isNew))));
  }

  /**
   * Transfers once, even if a response is lost. The list has the names of what the user has chosen, but not the ids, so
   * any new transfer in it counts as this one.
   */
  transfer(transfer: PtmPunchRequest['transfer'], madeAt?: string) {
    const transfersIn = (punches: ListedPunch[]) => withIds(punches).filter(({ isTransfer }) => isTransfer !== false);
    return this.transfers
      .make(
        { transfer, madeAt },
        this.punch({ transfer }).pipe(map(identified)),
        punches => transfersIn(punches).map(identified),
        this.getRecentActivity(),
      )
      .pipe(map(({ punch }) => punch));
  }
}
