import { Component, ElementRef, inject, input, output, signal, viewChild } from '@angular/core';
import { ZuvDivider, ZuvMenu, ZuvMenuItem } from '@bindings/generated/elements';
import { Store } from '@ngrx/store';
import {
  PtaFormName,
  PtaScheduleElement,
  selectPtaPermission,
  type PtaScheduleDay,
  type PtaScheduleShift,
} from '@tovira/time';
import { PlaSharedModule, isoDay } from '@tovira/ui';
import type { Observable } from 'rxjs';
import { injectLater, injectPresent } from '../present';
import { PtaShiftLinesComponent } from '../pta-shift-lines.component';
import { hasBegun, isEmpty, isOffShift } from '../schedule-entries';
import { swapToast } from '../swap/swap-toast';

/** None for the one row of a day without entries. */
type Entry = PtaScheduleShift | undefined;

/** The user's week, day by day. A row's menu starts a swap or shows the day's open shifts. */
@Component({
  selector: 'pta-my-schedule-list',
  imports: [PlaSharedModule, PtaShiftLinesComponent, ZuvDivider, ZuvMenu, ZuvMenuItem],
  templateUrl: './pta-my-schedule-list.component.html',
  styleUrl: './pta-my-schedule-list.component.css',
})
export class PtaMyScheduleListComponent {
  private readonly store = inject(Store);
  private readonly present = injectPresent();
  private readonly formName = PtaFormName.SCHEDULE;
  private readonly maySwap = this.mayAct(PtaScheduleElement.SWAP);
  private readonly mayClaim = this.mayAct(PtaScheduleElement.BILLBOARD);
  private readonly menu = viewChild<unknown, ElementRef<HTMLZuvMenuElement>>('menu', { read: ElementRef });
  private readonly detailsDialog = injectLater(() =>
    import('../pta-schedule-details-dialog.component').then(file => file.PtaScheduleDetailsDialogComponent),
  );
  private readonly noSwapDialog = injectLater(() =>
    import('../pta-no-swap-dialog.component').then(file => file.PtaNoSwapDialogComponent),
  );
  private readonly bbShiftModal = injectLater(() =>
    import('./pta-billboard-shifts.modal').then(file => file.PtaBillboardShiftsModal),
  );
  private readonly requestModal = injectLater(
    () => import('../swap/pta-shift-swap-request.component').then(file => file.PtaShiftSwapRequestComponent),
    request => request.requestSuccess.subscribe(message => this.showMessage(message, request.wasAccepted)),
  );

  readonly schedule$ = input.required<Observable<PtaScheduleDay[]>>();
  readonly hasMore$ = input<Observable<boolean>>();
  readonly error$ = input<Observable<unknown>>();
  readonly loading = input(false);
  readonly errorToken = input<string>();
  readonly reload = output();

  protected readonly dayOf = isoDay;
  protected readonly menuFor = signal<{ entry: Entry; day: PtaScheduleDay } | undefined>(undefined);

  protected get today(): string {
    return isoDay();
  }

  protected rowsOf({ schedules }: PtaScheduleDay): Entry[] {
    return isEmpty(schedules) ? [undefined] : schedules;
  }

  protected scheduleTrackBy(entry: Entry): number | undefined {
    return entry?.id;
  }

  protected hasHoliday({ holiday }: PtaScheduleDay): boolean {
    return !!holiday;
  }

  protected hasOpenShift({ billboardShifts }: PtaScheduleDay): boolean {
    return this.mayClaim() && !isEmpty(billboardShifts);
  }

  protected canSwap(entry: Entry): boolean {
    return this.maySwap() && !!entry && !isOffShift(entry);
  }

  protected async showDetails(entry: PtaScheduleShift): Promise<void> {
    await (await this.detailsDialog()).openDialog(entry);
  }

  protected presentMenu(event: Event, entry: Entry, day: PtaScheduleDay): Promise<void> {
    this.menuFor.set({ entry, day });
    return this.present(this.menu, event);
  }

  protected async choose(action: 'Swap' | 'Open'): Promise<void> {
    const { entry, day } = this.menuFor()!;
    // First, so that the focus is back on the row's button, to which the next overlay returns it.
    await this.menu()?.nativeElement.dismiss();
    if (action === 'Open') await (await this.bbShiftModal()).openModal(day.billboardShifts);
    else if (entry && !hasBegun(entry)) await (await this.requestModal()).openModal(entry);
    else await (await this.noSwapDialog()).openDialog();
  }

  protected showMessage(message: string, wasAccepted: boolean): void {
    this.store.dispatch(swapToast(message, wasAccepted));
  }

  private mayAct(element: string) {
    return this.store.selectSignal(selectPtaPermission(this.formName, element, 'IS_ACT'));
  }
}
