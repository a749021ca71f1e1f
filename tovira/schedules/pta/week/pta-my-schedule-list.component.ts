/*
 * Turns the days it is given into rows and offers a menu for each, built from the row's entry, the
 * day's open shifts and the user's permissions. The days come in as an input, while the
 * permissions and the loaded state come from the store. Choosing from the menu opens a form whose
 * code is loaded only then.
 */
import { Component, inject, input, output } from '@angular/core';
import { TranslationService } from '@frame/language';
import { Store } from '@ngrx/store';
import { injectToday } from '@tovira/time';
import {
  PtaFormName,
  PtaScheduleElement,
  selectPtaPermission,
  selectPtaWeekSchedule,
  type PtaScheduleDay,
  type PtaScheduleShift,
} from '@tovira/time/pta';
import { ActionMenuService, FormOpener, PlaDatePipe, PlaSharedModule, isoDay } from '@tovira/ui';
import type { Observable } from 'rxjs';
import { scrollToToday } from '../../scroll-to-today';
import { injectNoSwapNotice } from '../no-swap-notice';
import { PtaShiftLinesComponent } from '../pta-shift-lines.component';
import { hasBegun, isEmpty, isOffShift } from '../schedule-entries';
import { injectShowDetails } from '../show-details';

/** Undefined for the row of a day without entries. */
type Entry = PtaScheduleShift | undefined;

/** The user's week, day by day. A row's menu starts a swap or shows the day's open shifts. */
@Component({
  selector: 'pta-my-schedule-list',
  imports: [PlaSharedModule, PtaShiftLinesComponent],
  templateUrl: './pta-my-schedule-list.component.html',
  styleUrl: './pta-my-schedule-list.component.css',
})
export class PtaMyScheduleListComponent {
  private readonly store = inject(Store);
  private readonly forms = inject(FormOpener);
  private readonly menus = inject(ActionMenuService);
  private readonly tellNoSwap = injectNoSwapNotice();
  private readonly translation = inject(TranslationService);
  private readonly dayNames = inject(PlaDatePipe);
  /**
   * Has to stay above `maySwap` and `mayClaim`, as `store` does: fields are initialised in order,
   * and `mayAct` reads both.
   */
  private readonly formName = PtaFormName.SCHEDULE;
  private readonly maySwap = this.mayAct(PtaScheduleElement.SWAP);
  private readonly mayClaim = this.mayAct(PtaScheduleElement.BILLBOARD);

  readonly schedule$ = input.required<Observable<PtaScheduleDay[]>>();
  readonly hasMore$ = input<Observable<boolean>>();
  readonly error$ = input<Observable<unknown>>();
  readonly loading = input(false);
  readonly errorToken = input<string>();
  readonly reload = output();

  protected readonly isoDay = isoDay;
  protected readonly today = injectToday();
  protected readonly showDetails = injectShowDetails();

  constructor() {
    const week = this.store.selectSignal(selectPtaWeekSchedule);
    // Passed as a function, so that the loaded state can be read again once the week has arrived.
    scrollToToday(() => week().loaded);
  }

  protected rowsOf({ schedules }: PtaScheduleDay): Entry[] {
    // A day without entries still gives one row, from which its open shifts can be reached.
    return isEmpty(schedules) ? [undefined] : schedules;
  }

  protected scheduleTrackBy(entry: Entry): string | undefined {
    // Both times are part of the key, so that two entries with the same start but different ends
    // stay apart.
    return entry && `${entry.startTime} ${entry.endTime}`;
  }

  protected hasHoliday({ holiday }: PtaScheduleDay): boolean {
    return !!holiday;
  }

  protected hasOpenShift({ billboardShifts }: PtaScheduleDay): boolean {
    // Reads a signal, so the answer follows the permission if that arrives after the list is
    // drawn.
    return this.mayClaim() && !isEmpty(billboardShifts);
  }

  protected canSwap(entry: Entry): boolean {
    // Rules out empty rows and days off, but not a shift that has begun: `openSwap` deals with
    // that.
    return this.maySwap() && !!entry && !isOffShift(entry);
  }

  protected async presentMenu(entry: Entry, day: PtaScheduleDay): Promise<void> {
    // Each choice carries the function that opens its form. `entry!` relies on `canSwap`, which
    // has just ruled out undefined.
    const choices = [
      ...(this.canSwap(entry) ? [{ title: 'pta.schedule.shift_swap_coworker', uid: () => this.openSwap(entry!) }] : []),
      ...(this.hasOpenShift(day)
        ? [{ title: 'pta.schedule.shift_billboard_view', uid: () => this.openBillboard(day) }]
        : []),
    ];
    // The menu gives back the `uid` of the chosen option, here a function. If nothing was chosen
    // there is none to call, hence `open?.()`.
    const open = await this.menus.show({
      title: this.dayNames.transform(isoDay(day.workDate), 'materialDate'),
      menuOptions: choices.map(({ title, uid }) => ({ title: this.translation.instant(title), uid })),
    });
    open?.();
  }

  private openBillboard({ billboardShifts }: PtaScheduleDay): void {
    const load = () => import('./pta-billboard-shifts.modal').then(file => file.PtaBillboardShiftsModal);
    // The menu offers this only for a day with open shifts, and the modal depends on that, since
    // it reads the first one for its subtitle.
    void this.forms.open(load, { billboardShifts: billboardShifts ?? [] });
  }

  private openSwap(shift: PtaScheduleShift): void {
    // Checked at the moment of choosing, because the shift may have begun since the list was
    // drawn.
    if (hasBegun(shift)) return this.tellNoSwap();
    const load = () =>
      import('../swap/pta-shift-swap-request.component').then(file => file.PtaShiftSwapRequestComponent);
    void this.forms.open(load, { shift });
  }

  /**
   * Asks for 'IS_ACT', so the permission to view isn't enough to swap or claim.
   */
  private mayAct(element: string) {
    return this.store.selectSignal(selectPtaPermission(this.formName, element, 'IS_ACT'));
  }
}
