import { EventEmitter, Injectable, inject } from '@angular/core';
import { environment } from '@frame/contracts';
import { VaqPath, type VaqPayRuleConfiguration, type VaqRole, type VaqTeam } from './vaq-api';
import { VaqApiServiceBase } from './vaq-api-service-base';

/** The teams whose time off the user manages. */
@Injectable({ providedIn: 'root' })
export class TeamService extends VaqApiServiceBase {
  private readonly pageSize = inject(environment).defaultPageSize;

  getTeams(date: string, page = 1, per_page = this.pageSize, include_delegate_team = true) {
    return this.getList<VaqTeam>('toa', VaqPath.timeOffTeams, {
      query: { date, page, per_page, include_delegate_team },
    });
  }
}

/** Reads which pay rules apply to an employee. @public */
@Injectable({ providedIn: 'root' })
export class VaqPayRuleGroupService extends VaqApiServiceBase {
  readonly actions = new EventEmitter<unknown>();

  /** The pay rules that apply to an employee. @public */
  getAssignedActivePayRuleConfigurations(
    personaId: string,
    startDate?: string,
    endDate?: string,
    payRuleTypes?: readonly string[],
  ) {
    return this.getList<VaqPayRuleConfiguration>('ta', VaqPath.payRules, {
      params: { personaId },
      query: { startDate, endDate, payRuleTypes },
    });
  }
}

/** Reads the user's roles in vaq. @public */
@Injectable({ providedIn: 'root' })
export class VaqTaRolesService extends VaqApiServiceBase {
  readonly baseUrl = VaqPath.roles;

  getAll() {
    return this.getList<VaqRole>('ta', `${this.baseUrl}/getAll`);
  }
}
