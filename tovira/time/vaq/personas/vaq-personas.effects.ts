/*
 * Requests the user's personas on the action that loads the companies, so loading those again also
 * renews these, and reports the outcome as an action.
 */
import { Injectable, inject } from '@angular/core';
import { injectLoadOn } from '@frame/state/settle';
import { LoadVaqComponentCompanies } from '../companies/vaq-component-companies.slice';
import { VaqPersonaService } from './vaq-persona.service';
import { LoadVaqPersonasFail, VaqPersonasLoaded } from './vaq-personas.slice';

@Injectable()
export class VaqPersonasEffects {
  private readonly personas = inject(VaqPersonaService);
  private readonly loadOn = injectLoadOn();

  /**
   * Calls `loadOn` while the class is being constructed, so that field must stay above this one.
   */
  readonly loadPersonas$ = this.loadOn(
    LoadVaqComponentCompanies,
    () => this.personas.getMyPersonas(),
    personas => VaqPersonasLoaded({ personas }),
    error => LoadVaqPersonasFail({ error }),
    'Unable to load vaq personas',
  );
}
