/*
 * Makes the requests of the time clock and deals with punches whose response gets lost. Both ways
 * to punch start from `createPunch` and pair it with the first page of the punches up to today, in
 * which the saved punch can be found. They differ in how they recognise it: `punchOnce` by an id
 * that wasn't listed, `transfer` by the chosen metrics.
 */
import { Injectable } from '@angular/core';
import type { Loadable } from '@frame/state/loadable';
import { orFound } from '@tovira/core/http/record-writes';
import { SecondTries } from '@tovira/core/http/second-tries';
import { injectPageSize } from '@tovira/core/page-size';
import { isoDay } from '@tovira/ui/formats/local-days';
import { map } from 'rxjs';
import { includesChosen } from '../../vaq/labor-metrics/labor-metric-cascade';
import { VaqApiServiceBase } from '../../vaq/vaq-api-service-base';
import { VaqTimeClockPath, type VaqNewPunch, type VaqPunch, type VaqTimeClockData } from './vaq-time-clock-api';

@Injectable({ providedIn: 'root' })
export class VaqTimeClockService extends VaqApiServiceBase {
  private readonly per_page = injectPageSize();
  /**
   * Belongs to the root service and not to the form, so it outlives the modal from which a
   * transfer was sent.
   */
  private readonly transfers = new SecondTries<VaqPunch[]>();

  /**
   * The default comes before the spread, so settings from the server replace it. If the group or
   * its settings are absent, readers still get an empty list.
   */
  getTimeClock(personaId: string) {
    return this.get<Partial<VaqTimeClockData>>('ta', VaqTimeClockPath.timeClock, { params: { personaId } }).pipe(
      map((data): VaqTimeClockData => ({
        ...data,
        timesheetConfigGroup: { laborMetricSettings: [], ...data.timesheetConfigGroup },
      })),
    );
  }

  getPunches(personaId: string, date: string, page: number, per_page: number) {
    return this.getList<VaqPunch>('ta', VaqTimeClockPath.punches, {
      params: { personaId },
      query: { date, page, per_page },
    });
  }

  createPunch(personaId: string, body: VaqNewPunch) {
    return this.send<VaqPunch>('ta', 'POST', VaqTimeClockPath.punches, { params: { personaId }, body });
  }

  /** If its response is lost, looks for a punch that wasn't listed before. */
  punchOnce(personaId: string, body: VaqNewPunch, listed: Loadable<VaqPunch[]>) {
    // If the list hadn't loaded, nothing counts as new, because an older punch of the same type
    // couldn't be told from this one. With 1 and 2 listed and 1, 2 and 3 returned, only 3 can
    // match, and only if its type does.
    const isNew = ({ id, type }: VaqPunch) =>
      listed.loaded && type === body.type && !listed.value.some(punch => punch.id === id);
    const latest$ = this.getPunches(personaId, isoDay(), 1, this.per_page);
    return orFound(this.createPunch(personaId, body), latest$.pipe(map(punches => punches.filter(isNew))));
  }

  /** Transfers once, even if a response is lost. A later transfer to the same job has another time. */
  transfer(personaId: string, body: VaqNewPunch) {
    return this.transfers.make(
      { personaId, body },
      this.createPunch(personaId, body),
      punches => punches.filter(({ type, lmMap = {} }) => type === body.type && includesChosen(lmMap, body.lmMap)),
      this.getPunches(personaId, isoDay(), 1, this.per_page),
    );
  }
}
