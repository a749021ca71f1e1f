/*
 * Shows, for one day at a time, which co-workers have shifts and which have none. On start the
 * component turns its date range into a list of days, picks the one to show and requests the
 * schedule of the whole range. The answer arrives through the store as the days signal, while
 * focus holds the position of the shown day. The two sections of the template are worked out from
 * these signals, so moving between days needs no further request.
 */
import { Component, Input, computed, inject, signal, type OnInit } from '@angular/core';
import { Store } from '@ngrx/store';
import {
  LoadCoworkerSchedule,
  VaqPersonAvatarComponent,
  VaqWeekStripComponent,
  type VaqCoworker,
} from '@tovira/time/vaq';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { isoDay } from '@tovira/ui/formats/local-days';
import { datesFrom, dayInZone } from '../core/schedule-dates';
import { VaqShiftTexts } from '../shared/shift-texts';
import { selectCoworkerDays, selectLmDisplayType } from './employee-schedule.selectors';

/** Shows which members of a team work on a day and which don't. */
@Component({
  selector: 'vaq-coworker-schedule',
  imports: [PlaForms, PlaSharedModule, VaqPersonAvatarComponent, VaqWeekStripComponent],
  template: `
    @let date = selectedDay().date;
    <pla-form
      hideSubmitButton
      [title]="'vaq.sched.page.schedule.title.coWorkerSchedule' | translate"
      [subtitle]="teamName">
      <vaq-week-strip
        below-bar
        [dates]="dates"
        [disablePreviousArrow]="focus() === 0"
        [disableNextArrow]="focus() === dates.length - 1"
        [(focus)]="focus"
        (moveBack)="focus.set(focus() - 1)"
        (moveForward)="focus.set(focus() + 1)" />
      <pla-infinite-list [wrapInCard]="false" [items]="days().loaded" [state]="days()" (reload)="load()">
        <pla-section-heading [label]="texts.getDateText(date)" />
        <div class="pla-surface pla-divided">
          @for (coworker of getCoworkerShiftOnDay(date); track coworker) {
            <div *plaInSteps="coworker.personaDetails.employee.preferredName" class="pla-row person">
              <vaq-person-avatar aria-hidden="true" [employee]="coworker.personaDetails.employee" />
              <div>
                <p>{{ coworker.personaDetails.employee.preferredName }}</p>
                @for (shift of coworker.shifts; track shift.id) {
                  <small>{{ texts.getTimeText(shift.startTime, shift.endTime, date, timezone) }}</small>
                  <small>{{ texts.getLaborMetrics(shift.lmMap, lmDisplayType()) }}</small>
                }
              </div>
            </div>
          } @empty {
            <p class="pla-note">{{ 'vaq.sched.controls.table.empty' | translate }}</p>
          }
        </div>
        <pla-section-heading [label]="'vaq.sched.page.schedule.filters.scheduleStates.unscheduled' | translate" />
        <div class="pla-surface pla-divided">
          @for (coworker of getCoworkerWithNoShiftOnDay(date); track coworker) {
            <div *plaInSteps="coworker.personaDetails.employee.preferredName" class="pla-row person">
              <vaq-person-avatar aria-hidden="true" [employee]="coworker.personaDetails.employee" />
              <p>{{ coworker.personaDetails.employee.preferredName }}</p>
            </div>
          } @empty {
            <p class="pla-note">{{ 'vaq.sched.controls.table.empty' | translate }}</p>
          }
        </div>
      </pla-infinite-list>
    </pla-form>
  `,
  styleUrl: '../shared/person-row.css',
})
export class VaqCoworkerScheduleComponent implements OnInit {
  private readonly store = inject(Store);

  /**
   * The range includes both ends: 2024-05-06 to 2024-05-12 gives seven days.
   */
  @Input({ required: true }) start!: string;
  @Input({ required: true }) end!: string;
  @Input({ required: true }) scheduleTeamId!: string;
  /**
   * Decides which date is today and is also used for the times of the shifts.
   */
  @Input({ required: true }) timezone!: string;
  @Input() teamName?: string;
  /** The day to show first; today, if it isn't given. */
  @Input() initialDate?: string;

  protected readonly texts = inject(VaqShiftTexts);
  protected readonly days = this.store.selectSignal(selectCoworkerDays);
  protected readonly lmDisplayType = this.store.selectSignal(selectLmDisplayType);
  /**
   * A plain field, not a signal, so a later assignment wouldn't update selectedDay. It is filled
   * in ngOnInit, before the template first reads that value.
   */
  protected dates: Date[] = [];
  /**
   * An index into dates. The arrows are disabled at the first and last day, which keeps their
   * steps within the list.
   */
  protected readonly focus = signal(0);
  protected readonly selectedDay = computed(() => ({ date: isoDay(this.dates[this.focus()]) }));

  ngOnInit(): void {
    this.dates = datesFrom(this.start, this.end);
    // Today is taken in the given zone, not the device's: at 03:00 UTC on 2024-05-07 it is still
    // 2024-05-06 in New York.
    const day = this.initialDate ?? dayInZone(Date.now(), this.timezone);
    // A day outside the range gives -1, which becomes 0, so the first day is shown.
    this.focus.set(
      Math.max(
        0,
        this.dates.findIndex(date => isoDay(date) === day),
      ),
    );
    this.load();
  }

  /**
   * Also runs when the list asks for a reload.
   */
  protected load(): void {
    this.store.dispatch(
      LoadCoworkerSchedule({ scheduleTeamId: this.scheduleTeamId, startDate: this.start, endDate: this.end }),
    );
  }

  protected getCoworkerShiftOnDay(date: string): VaqCoworker[] {
    // Filtering first makes sure that shifts[0] exists, and it returns a new array, so sorting
    // leaves the store's list untouched. The first listed shift decides the order: 06:00 comes
    // before 09:00.
    return this.coworkersOn(date)
      .filter(({ shifts }) => shifts.length)
      .sort((one, other) => Date.parse(one.shifts[0].startTime) - Date.parse(other.shifts[0].startTime));
  }

  protected getCoworkerWithNoShiftOnDay(date: string): VaqCoworker[] {
    // The counterpart of getCoworkerShiftOnDay: a co-worker of that day appears in exactly one of
    // the two lists. This one keeps the order of the answer.
    return this.coworkersOn(date).filter(({ shifts }) => !shifts.length);
  }

  private coworkersOn(date: string): VaqCoworker[] {
    // A day that isn't in the answer gives an empty list, so both sections show their note for an
    // empty table.
    return this.days().value.find(day => day.date === date)?.coworkers ?? [];
  }
}
