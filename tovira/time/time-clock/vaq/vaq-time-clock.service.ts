import { Injectable } from '@angular/core';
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
  getTimeClock(personaId: string) {
    return this.get<VaqTimeClockData>('ta', VaqTimeClockPath.timeClock, { params: { personaId } });
  }

  getPunches(personaId: string, date: string, page: number) {
    return this.get<VaqPunchesPage>('ta', VaqTimeClockPath.punches, { params: { personaId }, query: { date, page } });
  }

  createPunch(personaId: string, body: VaqNewPunch) {
    return this.send<VaqPunch>('ta', 'POST', VaqTimeClockPath.punches, { params: { personaId }, body });
  }
}
