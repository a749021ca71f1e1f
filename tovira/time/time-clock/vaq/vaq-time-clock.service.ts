import { Injectable } from '@angular/core';
import { SecondTries } from '@tovira/core/http/second-tries';
import { isoDay } from '@tovira/ui/formats/local-days';
import { includesChosen } from '../../vaq/labor-metrics/labor-metric-cascade';
import { VaqApiServiceBase } from '../../vaq/vaq-api-service-base';
import {
  VaqTimeClockPath,
  type VaqNewPunch,
  type VaqPunch,
  type VaqPunchesPage,
  type VaqTimeClockData,
} from './vaq-time-clock-api';

@Injectable({ providedIn: 'root' })
export class VaqTimeClockService extends VaqApiServiceBase {
  private readonly transfers = new SecondTries<VaqPunchesPage>();

  getTimeClock(personaId: string) {
    return this.get<VaqTimeClockData>('ta', VaqTimeClockPath.timeClock, { params: { personaId } });
  }

  getPunches(personaId: string, date: string, page: number) {
    return this.get<VaqPunchesPage>('ta', VaqTimeClockPath.punches, { params: { personaId }, query: { date, page } });
  }

  createPunch(personaId: string, body: VaqNewPunch) {
    return this.send<VaqPunch>('ta', 'POST', VaqTimeClockPath.punches, { params: { personaId }, body });
  }

  /** Transfers once, even if a response is lost. A later transfer to the same job has another time. */
  transfer(personaId: string, body: VaqNewPunch) {
    return this.transfers.make(
      { personaId, body },
      this.createPunch(personaId, body),
      ({ punches }) => punches.filter(({ type, lmMap }) => type === body.type && includesChosen(lmMap, body.lmMap)),
      this.getPunches(personaId, isoDay(), 1),
    );
  }
}
