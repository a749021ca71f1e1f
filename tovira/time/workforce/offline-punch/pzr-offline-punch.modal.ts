/*
 * Lets the user save a punch without a network, with an optional transfer, and gives the template
 * the punches that still wait for upload. The form reports its creation to the store and keeps the
 * create action that it dispatches. It closes itself only when a success arrives that answers this
 * very action; after a failure it stays open and the error comes from the store.
 */
import { Component, ElementRef, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup } from '@angular/forms';
import { ZuvInputContainer, ZuvSelect, ZuvSelectOption } from '@bindings/generated/elements';
import { isOutcomeOf } from '@frame/contracts';
import { Actions, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { PlaDateTimePipe, PlaForms, PlaSharedModule } from '@tovira/ui';
import { filter } from 'rxjs';
import * as Punch from './offline-punch.slice';
import { isAppOffline$ } from './offline-punch.service';

/**
 * The value of the select when no transfer is chosen. It is turned into null before the punch is
 * sent.
 */
const NO_TRANSFER = 'zuv-no-value';

@Component({
  selector: 'pzr-offline-punch-modal',
  imports: [PlaForms, PlaSharedModule, ZuvInputContainer, ZuvSelect, ZuvSelectOption],
  templateUrl: './pzr-offline-punch.modal.html',
})
export class PzrOfflinePunchModal {
  private readonly store = inject(Store);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly moments = inject(PlaDateTimePipe);

  /** The punch that this form has sent last. */
  private punch?: Action;

  /**
   * Unlike in the effects, this isn't optional: without a provider, the form can't be created.
   */
  readonly isAppOffline$ = inject(isAppOffline$);
  readonly lastUserPunch$ = this.store.select(Punch.selectLastUserPunch);
  readonly unsyncedPunches$ = this.store.select(Punch.selectUnsyncedPunches);
  readonly createPunchisLoading$ = this.store.select(Punch.selectCreatePunchIsLoading);
  readonly createPunchError$ = this.store.select(Punch.selectCreatePunchError);

  protected readonly NO_TRANSFER = NO_TRANSFER;
  protected readonly person = this.store.selectSignal(Punch.selectOfflinePerson);
  protected readonly failure = {
    mode: 'error' as const,
    messageTranslations: [{ id: 'mobile.time.offlinePunch.createError' }],
  };
  protected readonly form = new FormGroup({
    transfer: new FormControl(NO_TRANSFER, { nonNullable: true }),
    cancelDeduct: new FormControl(false, { nonNullable: true }),
  });

  constructor() {
    this.store.dispatch(Punch.OfflinePunchModalOpened());
    // An earlier form's punch may succeed while this form is open. Without the comparison, that
    // success would close this form too.
    inject(Actions)
      .pipe(
        ofType(Punch.CreateOfflinePunchSuccess),
        filter(outcome => !!this.punch && isOutcomeOf(this.punch, outcome)),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.dismissModal());
  }

  doOfflinePunch(): void {
    const { cancelDeduct, transfer } = this.form.getRawValue();
    this.punch = Punch.CreateOfflinePunch({
      cancelDeduct,
      transfer: transfer && transfer !== NO_TRANSFER ? transfer : null,
    });
    // The field is set before the dispatch, so that the form already knows its action when an
    // outcome arrives.
    this.store.dispatch(this.punch);
  }

  dismissModal(): void {
    this.store.dispatch(Punch.OfflinePunchModalDismissed());
    void this.host.closest('ion-modal')?.dismiss();
  }

  protected timeOf({ punchTime }: Punch.UnsyncedPunch): string {
    return this.moments.transform(punchTime);
  }

  protected transferOf({ transfer }: Punch.UnsyncedPunch): string | undefined {
    // Falls back to the raw value if the transfer isn't among the recent ones: 'NORTH' without an
    // entry is shown as 'NORTH'.
    return this.person()?.offlineData.mruTransfers.find(({ value }) => value === transfer)?.label ?? transfer;
  }
}
