import { Injectable, inject } from '@angular/core';
import { injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { switchMap } from 'rxjs';
import { LoadVaqComponentCompanies } from '../companies/vaq-component-companies.slice';
import { VaqPersonaService } from './vaq-persona.service';
import { LoadVaqPersonasFail, VaqPersonasLoaded } from './vaq-personas.slice';

@Injectable()
export class VaqPersonasEffects {
  private readonly actions = inject(Actions);
  private readonly personas = inject(VaqPersonaService);
  private readonly settle = injectSettle();

  readonly loadPersonas$ = createEffect(() =>
    this.actions.pipe(
      ofType(LoadVaqComponentCompanies),
      switchMap(() =>
        this.settle(
          this.personas.getMyPersonas(),
          personas => VaqPersonasLoaded({ personas }),
          error => LoadVaqPersonasFail({ error }),
          'Unable to load vaq personas',
        ),
      ),
    ),
  );
}
