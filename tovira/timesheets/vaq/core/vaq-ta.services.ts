/*
 * Reads company-level time data from the 'ta' API: shifts, pay groups, preferences and teams. The
 * services keep no state of their own; a method picks a path and its options and passes them to
 * get or getList of the shared base class. Only the pay group answer is reshaped on the way back.
 */
import { Injectable } from '@angular/core';
import {
  VaqApiServiceBase,
  VaqTimesheetPath,
  type VaqPayGroupInfo,
  type VaqTaCompanyPreferences,
  type VaqTaShift,
  type VaqTaTeam,
} from '@tovira/time/vaq';
import { map, type Observable } from 'rxjs';

// What a whole company shares. The company is that of `personaId`, by default the current one.

@Injectable({ providedIn: 'root' })
export class VaqTaShiftService extends VaqApiServiceBase {
  getAllShifts(personaId?: string) {
    return this.getList<VaqTaShift>('ta', VaqTimesheetPath.shifts, { personaId });
  }
}

@Injectable({ providedIn: 'root' })
export class VaqPayGroupService extends VaqApiServiceBase {
  /**
   * The answer may be empty for teams without groups.
   * @param teamUuids joined by ","
   */
  getPayGroupInfoForTeams(date: string, teamUuids: string, isAdminTeam: boolean): Observable<VaqPayGroupInfo> {
    // The null in the type and mayBeEmpty belong together. A null answer becomes an object with
    // two empty lists, so callers can read both without a null check.
    return this.get<VaqPayGroupInfo | null>('ta', VaqTimesheetPath.payGroups, {
      query: { date, teamUuids, isAdminTeam },
      mayBeEmpty: true,
    }).pipe(map(groups => groups ?? { payGroups: [], configGroups: [] }));
  }
}

@Injectable({ providedIn: 'root' })
export class VaqTaCompanyPreferencesService extends VaqApiServiceBase {
  getCompanyPreferences(personaId?: string) {
    return this.get<VaqTaCompanyPreferences>('ta', VaqTimesheetPath.preferences, { personaId });
  }
}

@Injectable({ providedIn: 'root' })
export class VaqTeamsService extends VaqApiServiceBase {
  getAllTeams(includeDelegateTeam = false) {
    return this.getList<VaqTaTeam>('ta', VaqTimesheetPath.teams, { query: { includeDelegateTeam } });
  }
}
