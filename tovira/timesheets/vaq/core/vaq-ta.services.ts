import { Injectable } from '@angular/core';
import {
  VaqCompanyScopedService,
  VaqTimesheetPath,
  type VaqPayGroupInfo,
  type VaqTaCompanyPreferences,
  type VaqTaShift,
  type VaqTaTeam,
} from '@tovira/time/vaq';

@Injectable({ providedIn: 'root' })
export class VaqTaShiftService extends VaqCompanyScopedService {
  getAllShifts() {
    return this.getOfCompany<VaqTaShift[]>(VaqTimesheetPath.shifts);
  }
}

@Injectable({ providedIn: 'root' })
export class VaqPayGroupService extends VaqCompanyScopedService {
  /** @param teamUuids joined by "," */
  getPayGroupInfoForTeams(date: string, teamUuids: string, isAdminTeam: boolean) {
    return this.getOfCompany<VaqPayGroupInfo>(VaqTimesheetPath.payGroups, { date, teamUuids, isAdminTeam });
  }
}

@Injectable({ providedIn: 'root' })
export class VaqTaCompanyPreferencesService extends VaqCompanyScopedService {
  getCompanyPreferences() {
    return this.getOfCompany<VaqTaCompanyPreferences>(VaqTimesheetPath.preferences);
  }
}

@Injectable({ providedIn: 'root' })
export class VaqTeamsService extends VaqCompanyScopedService {
  getAllTeams(includeDelegateTeam = false) {
    return this.getOfCompany<VaqTaTeam[]>(VaqTimesheetPath.teams, { includeDelegateTeam });
  }
}
