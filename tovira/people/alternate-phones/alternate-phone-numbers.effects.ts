import { Injectable, inject } from '@angular/core';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { tap } from 'rxjs';
import { AlternatePhoneFormService } from './alternate-phone-form.service';
import { TappedEditAlternatePhoneNumbers } from './alternate-phone-numbers.service';

@Injectable()
export class AlternatePhoneNumbersEffects {
  private readonly actions = inject(Actions);
  private readonly phoneForm = inject(AlternatePhoneFormService);

  readonly edit$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(TappedEditAlternatePhoneNumbers),
        tap(({ payload }) => this.phoneForm.open(payload.employeeId, payload.phone)),
      ),
    { dispatch: false },
  );
}
