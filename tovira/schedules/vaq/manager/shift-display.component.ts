/*
 * Renders one shift as a button with its assignee, time, labor metrics and status marks. The shift
 * comes in as an input, while the time zone, the label preference and the compliance issues come
 * from the store, and computed signals combine the two. A click is only reported through `opened`;
 * what happens next is up to the parent.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { Store } from '@ngrx/store';
import { VaqPersonAvatarComponent } from '@tovira/time/vaq';
import { PlaSharedModule } from '@tovira/ui';
import { VaqShiftTexts } from '../shared/shift-texts';
import { selectShiftIssues, type ShiftDisplay } from './schedule-day.selectors';
import { getCurrentScheduleTeamLaborMetricDisplayPreference, selectTeamTimeZone } from './team-schedule.selectors';

/** One shift of a team's day. A plain button: a large team's week has hundreds of them. */
@Component({
  selector: 'vaq-schedule-shift-display',
  imports: [PlaSharedModule, VaqPersonAvatarComponent],
  template: `
    <button type="button" (click)="opened.emit()">
      @if (shift().employee; as employee) {
        <vaq-person-avatar aria-hidden="true" [employee]="employee" />
      }
      <span class="text">
        <span class="name">{{
          shift().employee ? shift().name : ('vaq.sched.page.schedule.shift.unassigned' | translate)
        }}</span>
        <span>{{ time() }}</span>
        <small>{{ laborMetrics() }}</small>
      </span>
      @if (shift().inCharge) {
        <pla-status tone="info">{{ 'vaq.sched.page.schedule.shift.inCharge' | translate }}</pla-status>
      }
      @if (shift().note) {
        <zuv-icon name="chat" role="img" [attr.aria-label]="'vaq.sched.page.schedule.shift.note' | translate" />
      }
      @if (issue() === 'ERROR') {
        <pla-status tone="danger">{{ 'vaq.sched.page.schedule.compliance.error' | translate }}</pla-status>
      } @else if (issue()) {
        <pla-status tone="warning">{{ 'vaq.sched.page.schedule.compliance.warning' | translate }}</pla-status>
      }
    </button>
  `,
  styles: `
    :host {
      display: block;
    }

    button {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--zuv_ref_spacing_04) 12px;
      width: 100%;
      padding: 10px var(--pla-gap);
      outline-offset: -3px;
      background: none;
      color: inherit;
      font: inherit;
      line-height: 1.4;
      text-align: start;
    }

    button:is(:hover, :active) {
      background: var(--pla-tint);
    }

    .text {
      display: grid;
      flex: 1 1 9rem;
      overflow-wrap: anywhere;
    }

    .name {
      font-weight: 600;
    }

    small {
      color: var(--pla-quiet);
      font-size: 0.875rem;
    }
  `,
})
export class VaqScheduleShiftDisplayComponent {
  private readonly store = inject(Store);
  private readonly texts = inject(VaqShiftTexts);
  private readonly timeZone = this.store.selectSignal(selectTeamTimeZone);
  /**
   * One map for all shifts, computed once by the memoized selector and shared by the displays.
   * Working out the issues in each display would repeat that for every shift in the week.
   */
  private readonly issues = this.store.selectSignal(selectShiftIssues);
  private readonly displayType = this.store.selectSignal(getCurrentScheduleTeamLaborMetricDisplayPreference);

  /**
   * A required input can't be read before Angular has set it, so the values derived from it are
   * computed signals, which run on first read.
   */
  readonly shift = input.required<ShiftDisplay>();
  /**
   * Carries no value, since the parent already knows which shift it passed in.
   */
  readonly opened = output();

  /**
   * Passes the schedule day along with the two instants, because a shift may start or end on a
   * neighboring day. The time zone is the team's, not the device's.
   */
  protected readonly time = computed(() =>
    this.texts.getTimeText(this.shift().startTime, this.shift().endTime, this.shift().date, this.timeZone()),
  );
  /**
   * Undefined for a shift without an issue, in which case the template shows neither status.
   */
  protected readonly issue = computed(() => this.issues().get(this.shift().id));
  protected readonly laborMetrics = computed(() => this.texts.getLaborMetrics(this.shift().lmMap, this.displayType()));
}
