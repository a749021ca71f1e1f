import { Injectable, inject } from '@angular/core';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { tap } from 'rxjs';
import { AlternatePhoneNumbersService, TappedEditAlternatePhoneNumbers } from './alternate-phone-numbers.service';

@Injectable()
export class AlternatePhoneNumbersEffects {
  private readonly actions = inject(Actions);
  private readonly phones = inject(AlternatePhoneNumbersService);

  readonly edit$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(TappedEditAlternatePhoneNumbers),
        tap(({ payload }) => this.phones.openForm(payload.employeeId, payload.phone)),
      ),
    { dispatch: false },
  );
}
