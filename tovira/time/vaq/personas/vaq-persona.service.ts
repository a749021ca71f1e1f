/*
 * Requests the personas of the signed-in user or that of one employee, and passes each answer
 * through `readAnswer`.
 */
import { Injectable, inject } from '@angular/core';
import { GatewayClient } from '@frame/http';
import { map } from 'rxjs';
import { readAnswer } from '../vaq-answers';
import { VaqPath, type VaqPersona } from '../vaq-api';

@Injectable({ providedIn: 'root' })
export class VaqPersonaService {
  private readonly gateway = inject(GatewayClient);

  getMyPersonas() {
    return this.gateway.getList<VaqPersona>(VaqPath.myPersonas).pipe(map(readAnswer));
  }

  /** Used when a manager opens an employee of their team. */
  getEmployeePersona(eeid: string, coid: string) {
    return this.gateway.get<VaqPersona>(VaqPath.employeePersona, { query: { eeid, coid } }).pipe(
      map(readAnswer),
      map(persona => {
        // Thrown inside `map`, this reaches the subscriber as an error of the stream.
        if (!persona.id) throw new Error('The employee has no persona.');
        // The requested ids only fill gaps, since the fields of `persona.employee` are spread
        // after them.
        return { ...persona, employee: { eeId: eeid, coId: coid, ...persona.employee } };
      }),
    );
  }
}
