import { Injectable, inject } from '@angular/core';
import { AuthActions, LoggerService } from '@frame/contracts';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { catchError, map, of, switchMap, takeUntil } from 'rxjs';
import { LoadVaqComponentCompaniesSuccess } from '../companies/vaq-component-companies.slice';
import { VaqPersonaService } from './vaq-persona.service';
import { LoadVaqPersonasFail, VaqPersonasLoaded } from './vaq-personas.slice';

@Injectable()
export class VaqPersonasEffects {
  private readonly actions = inject(Actions);
  private readonly personas = inject(VaqPersonaService);
  private readonly logger = inject(LoggerService);

  readonly loadPersonas$ = createEffect(() =>
    this.actions.pipe(
      ofType(LoadVaqComponentCompaniesSuccess),
      switchMap(() =>
        this.personas.getMyPersonas().pipe(
          map(personas => VaqPersonasLoaded({ personas })),
          catchError((error: unknown) => {
            this.logger.info('Unable to load vaq personas', { error });
            return of(LoadVaqPersonasFail({ error }));
          }),
          takeUntil(this.actions.pipe(ofType(AuthActions.Logout))),
        ),
      ),
    ),
  );
}
