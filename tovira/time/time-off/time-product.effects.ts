/*
 * Lets the user switch the product that the hub shows. When the selector is opened, the effect
 * offers the products of TimeOffService and dispatches the chosen one as TimeProductSelected.
 */
import { Injectable, inject } from '@angular/core';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Observable, map, switchMap } from 'rxjs';
import { injectChooseOne } from '../pages/choose-one';
import { OpenTimeProductSelector, TimeProductSelected, type TimeProduct } from '../store/shared.slice';
import { PRODUCT_NAMES, TimeOffService } from './time-off.service';

@Injectable()
export class TimeProductEffects {
  private readonly actions = inject(Actions);
  private readonly timeOff = inject(TimeOffService);
  private readonly chooseOne = injectChooseOne();

  readonly chooseProduct$ = createEffect(() =>
    this.actions.pipe(
      ofType(OpenTimeProductSelector),
      switchMap(() => this.choice()),
      map(product => TimeProductSelected({ product })),
    ),
  );

  private choice(): Observable<TimeProduct> {
    // Read once for each opening, so a list that is already open doesn't follow later changes of
    // the flags.
    const options = this.timeOff.products().map(value => ({ value, label: { translationKey: PRODUCT_NAMES[value] } }));
    // Emits when the user chooses and doesn't complete by itself. Opening the selector again makes
    // switchMap drop the earlier one, whose late answer is then ignored.
    return new Observable(user => {
      this.chooseOne('mobile.time.timeoff.switchProduct', options, this.timeOff.product(), product =>
        user.next(product),
      );
    });
  }
}
