import { Component, computed, effect, inject, input, untracked } from '@angular/core';
import { isAwaited } from '@frame/state/loadable';
import { keepCurrent } from '@frame/state/shown-data';
import { Store } from '@ngrx/store';
import { DecisionsDirective, PlaSharedModule, isoDay, withoutOffset } from '@tovira/ui';
import { CheckingChangeComponent } from '../../pages/checking-change.component';
import { injectCurrentTime } from '../current-time';
import { TimeClockRefreshData } from '../time-clock-page.actions';
import { DEFAULT_TIME_PATTERN } from './ptm-time-clock-recent-activity';
import { PtmTimeClockPipesModule } from './ptm-time-clock.pipes';
import { SendPtmPunch, selectPtmTimeClock } from './ptm-time-clock.slice';

/** The time at the place of work, today's shift and the punch button. */
@Component({
  selector: 'ptm-time-clock-punch-panel',
  imports: [CheckingChangeComponent, DecisionsDirective, PlaSharedModule, PtmTimeClockPipesModule],
  template: `
    @let clock = state();
    @if (clock.schedule.error && !clock.schedule.loaded) {
      <h2>{{ 'mobile.ptm.employeeSchedule.error.message' | translate }}</h2>
      @if (isPunchEnabled()) {
        <h2>{{ 'mobile.ptm.punchesWillBeRecorded.error.message' | translate }}</h2>
      }
    } @else {
      <pla-figure [caption]="time() | plaDate: 'EEEE, MMM d'">
        <pla-clock [time]="time()" />
      </pla-figure>
      @if (clock.schedule.value; as shift) {
        @let pattern = clock.setupSummary.value?.timePattern || DEFAULT_TIME_PATTERN | ptmTimeClockTimeFormat;
        @let start = withoutOffset(shift.startTime) | plaTime: null : pattern;
        @let end = withoutOffset(shift.endTime) | plaTime: null : pattern;
        <p class="pla-note">{{ 'mobile.ptm.timeClock.scheduled' | translate: { start, end } }}</p>
      }
    }
    @if (showClockButton()) {
      <div class="pla-buttons" [plaDecisions]="1000">
        <zuv-button
          expand
          isDark
          size="large"
          data-automation="punch"
          [disabled]="!isPunchEnabled() || isBusy()"
          [attr.aria-busy]="isBusy()"
          (zuvMenuTrigger)="performPunch()">
          {{ 'mobile.punch.keyword.punch' | translate }}
        </zuv-button>
      </div>
    }
    @if (clock.punchLoading) {
      <pla-checking-change />
    }
    @if (isDevicePunchAllowed() === false) {
      <h2>{{ 'mobile.ptm.devicePunchNotAllowed.error.message' | translate }}</h2>
    }
    @if (clock.activeEmployee.error && !clock.activeEmployee.loaded) {
      <div class="pla-surface">
        <pla-list-placeholder showRetry (retry)="reload()">{{ 'mobile.core.error' | translate }}</pla-list-placeholder>
      </div>
    }
  `,
  styles: `
    :host {
      --pla-figure-size: 3.5rem;

      display: block;
    }

    h2 {
      font-size: 1.125rem;
    }

    h2 {
      margin: var(--pla-gap);
    }

    .pla-note {
      margin-block: 0;
    }
  `,
})
export class PtmTimeClockPunchPanelComponent {
  private readonly store = inject(Store);
  private readonly now = injectCurrentTime();

  readonly showClockButton = input(true);

  protected readonly state = this.store.selectSignal(selectPtmTimeClock);
  protected readonly isDevicePunchAllowed = computed(
    () => this.state().setupSummary.value?.isDevicePunchAllowed ?? null,
  );
  protected readonly isPunchEnabled = computed(() => this.state().activeEmployee.value?.isPunchEnabled ?? null);
  /** The server may say how far the place of work is ahead of UTC. Otherwise, today's shift or the last punch does. */
  protected readonly time = computed(() => {
    const { activeEmployee, schedule, recentActivity } = this.state();
    const known = schedule.value?.startTime ?? recentActivity.value.at(0)?.punchTime ?? '';
    // Compared with the device, since the clocks may have changed after the punch.
    const aheadOfDevice = (Date.parse(withoutOffset(known)) - Date.parse(known)) / 60_000 || 0;
    const utcOffset = activeEmployee.value?.utcOffset ?? aheadOfDevice - this.now().getTimezoneOffset();
    return withoutOffset(new Date(this.now().getTime() + utcOffset * 60_000).toISOString());
  });
  /** Null until the time zone of the place of work is known. */
  private readonly day = computed(() => {
    const { activeEmployee, schedule, recentActivity } = this.state();
    return [activeEmployee, schedule, recentActivity].some(isAwaited) ? null : isoDay(this.time());
  });
  protected readonly DEFAULT_TIME_PATTERN = DEFAULT_TIME_PATTERN;
  /**
   * The server reverses the last punch, so users must see it before they punch again. If the list can't be read, they can
   * punch all the same, unless it may lack their last punch.
   */
  protected readonly isBusy = computed(() => {
    const { punchLoading, listProblem, recentActivity } = this.state();
    return punchLoading || listProblem === 'punchLost' || (recentActivity.loading && !listProblem);
  });
  protected readonly withoutOffset = withoutOffset;

  constructor() {
    for (const part of ['activeEmployee', 'schedule', 'setupSummary'] as const)
      keepCurrent(
        () => this.state()[part],
        () => this.reload(),
      );
    // The shift and "Today" in the list of punches are no longer true after midnight.
    let shown: string | null = null;
    effect(() => {
      const day = this.day();
      // After a sign-out there is no day, and nothing may be requested.
      if (shown && day && day !== shown) untracked(() => this.reload());
      shown = day;
    });
  }

  protected performPunch(): void {
    this.store.dispatch(SendPtmPunch({}));
  }

  protected reload(): void {
    this.store.dispatch(TimeClockRefreshData());
  }
}
