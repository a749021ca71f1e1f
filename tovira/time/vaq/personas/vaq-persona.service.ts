import { Injectable, inject } from '@angular/core';
import { GatewayClient } from '@frame/http';
import { VaqPath, type VaqPersona } from '../vaq-api';

@Injectable({ providedIn: 'root' })
export class VaqPersonaService {
  private readonly gateway = inject(GatewayClient);

  getMyPersonas() {
    return this.gateway.getList<VaqPersona>(VaqPath.myPersonas);
  }

  /** Used when a manager opens an employee of their team. */
  getEmployeePersona(eeid: string, coid: string) {
    return this.gateway.get<VaqPersona>(VaqPath.employeePersona, { query: { eeid, coid } });
  }
}
