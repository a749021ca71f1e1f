import { Component, DestroyRef, ElementRef, computed, inject, output, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  ZuvAssistiveMessage,
  ZuvBanner,
  ZuvDialog,
  ZuvDialogText,
  ZuvInputContainer,
  ZuvLabel,
  ZuvTextarea,
} from '@bindings/generated/elements';
import { AuthActions } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import {
  PostShiftSwap,
  PostShiftSwapFail,
  PostShiftSwapSuccess,
  PtaDateHelperApi,
  PtaShiftSwapType,
  SWAP_NOTE_LENGTH,
  hasIssues,
  type PtaScheduleShift,
  type PtaShiftSwapRequest,
} from '@tovira/time';
import { PlaSharedModule } from '@tovira/ui';
import { map, take, takeUntil } from 'rxjs';
import { injectPresent, injectRendered, type DialogRef } from '../present';
import { PtaModalComponent } from '../pta-modal.component';
import { PtaScheduleDetailsDialogComponent } from '../pta-schedule-details-dialog.component';
import { PtaShiftPartComponent } from './pta-shift-part.component';
import {
  PtaShiftSwapSelectCoworkerComponent,
  type PtaSelectedCoworkerShift,
} from './pta-shift-swap-select-coworker.component';
import { ShiftPart } from './shift-part';
import { swapToast } from './swap-toast';

/** Asks to swap one of the user's shifts, or a part of it, for a co-worker's. It closes before the answer comes. */
@Component({
  selector: 'pta-shift-swap-request',
  imports: [
    PlaSharedModule,
    PtaModalComponent,
    PtaScheduleDetailsDialogComponent,
    PtaShiftPartComponent,
    PtaShiftSwapSelectCoworkerComponent,
    ZuvAssistiveMessage,
    ZuvBanner,
    ZuvDialog,
    ZuvDialogText,
    ZuvInputContainer,
    ZuvLabel,
    ZuvTextarea,
  ],
  templateUrl: './pta-shift-swap-request.component.html',
  styles: `
    h3 {
      margin: 0;
      font-size: 1rem;
      font-weight: 600;
    }

    pta-shift-part:not(:last-child) {
      margin-bottom: var(--pla-gap);
    }
  `,
})
export class PtaShiftSwapRequestComponent {
  private readonly store = inject(Store);
  private readonly actions = inject(Actions);
  private readonly translation = inject(TranslationService);
  private readonly dates = inject(PtaDateHelperApi);
  private readonly present = injectPresent();
  private readonly rendered = injectRendered();
  private readonly modal = viewChild(PtaModalComponent);
  private readonly submitDialog = viewChild<unknown, DialogRef>('submitDialog', { read: ElementRef });
  private submitted = false;
  private unanswered = 0;

  /** How a request has ended, in words. */
  readonly requestSuccess = output<string>();
  /** Whether the last message is good news. */
  wasAccepted = false;

  protected readonly noteLength = SWAP_NOTE_LENGTH;
  protected readonly shift = signal<PtaScheduleShift | undefined>(undefined);
  protected readonly selectShift = signal<PtaSelectedCoworkerShift | undefined>(undefined);
  protected readonly mine = new ShiftPart();
  protected readonly coWorker = new ShiftPart();
  protected readonly comments = signal('');
  /** Why the form has come back; the toast that says so lies behind it. */
  protected readonly refusal = signal('');
  protected readonly hasCoWorkerInputError = computed(
    () => !this.selectShift() || this.coWorker.hasError() || this.mine.hasError(),
  );

  /** Also tells which button was pressed. */
  protected get cancelLabel(): string {
    return this.translation.instant('pta.mob_cancel');
  }

  protected readonly handleButtons = (label?: string) => {
    if (label === this.cancelLabel || this.submitted) return;
    this.submitted = true;
    this.postShiftSwap();
  };

  constructor() {
    const outcomes$ = this.actions.pipe(
      ofType(PostShiftSwapSuccess, PostShiftSwapFail),
      map(({ payload }): [message: string, wasAccepted: boolean, isRefused?: boolean] => {
        if (!('response' in payload)) return [this.translation.instant('pta.schedule.shift_swap_fail'), false, true];
        const { response } = payload;
        if (hasIssues(response))
          return [response.messages.map(({ text }) => text).join(','), false, response.hasErrors];
        return [this.translation.instant('pta.schedule.shift_swap_success'), true];
      }),
    );
    outcomes$.pipe(takeUntilDestroyed()).subscribe(([message, wasAccepted, isRefused]) => {
      if (!this.unanswered) return;
      this.unanswered--;
      this.wasAccepted = wasAccepted;
      this.requestSuccess.emit(message);
      if (isRefused) this.comeBack(message);
    });
    // A user who has left the week in the meantime must still learn that the request was refused.
    inject(DestroyRef).onDestroy(() =>
      outcomes$
        .pipe(take(this.unanswered), takeUntil(this.actions.pipe(ofType(AuthActions.Logout))))
        .subscribe(([message, wasAccepted]) => this.store.dispatch(swapToast(message, wasAccepted))),
    );
  }

  async openModal(shift: PtaScheduleShift): Promise<void> {
    this.shift.set(shift);
    this.mine.resetTimes(shift);
    this.selectShift.set(undefined);
    this.comments.set('');
    this.refusal.set('');
    this.submitted = false;
    await this.rendered();
    await this.modal()?.present();
  }

  protected onSelectShiftChange(chosen: PtaSelectedCoworkerShift): void {
    this.selectShift.set(chosen);
    this.coWorker.resetTimes(chosen.shift);
  }

  protected async handleSubmit(): Promise<void> {
    if (!this.hasCoWorkerInputError()) await this.present(this.submitDialog);
  }

  protected dismissModal(): void {
    void this.modal()?.dismiss();
  }

  private postShiftSwap(): void {
    this.unanswered++;
    this.store.dispatch(PostShiftSwap({ shiftSwap: this.createShiftSwapDto() }));
    this.dismissModal();
  }

  /** Opens the form as it was sent, unless the user has begun another request since. */
  private comeBack(refusal: string): void {
    if (!this.submitted) return;
    this.submitted = false;
    this.refusal.set(refusal);
    void this.modal()?.present();
  }

  private createShiftSwapDto(): PtaShiftSwapRequest {
    const { empName, empId, fullName } = this.selectShift()!.coworker;
    return {
      type: PtaShiftSwapType.REQUEST,
      substitute: { name: empName, id: empId, fullname: fullName },
      myShift: this.mine.toTimeSpan(),
      otherShift: this.coWorker.toTimeSpan(),
      comments: this.comments() || undefined,
      clientDate: this.dates.toIsoDateTimeString(new Date(), 'minutes'),
    };
  }
}
