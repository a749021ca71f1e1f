/*
 * Shows the user's recent vaq punches in a list that can load further pages, and opens a punch's
 * details on a tap. `refreshData` dispatches the loads, and their results come back through
 * signals of the store. It runs when the page loads, when the list asks for a reload, and from an
 * effect that notices a new persona or a cleared store. `loadedFor` holds the persona of the last
 * refresh, so that the effect doesn't start another one at each change of the state.
 */
import { Component, computed, effect, inject, input, untracked } from '@angular/core';
import { Store } from '@ngrx/store';
import { FormOpener, PlaSharedModule, isoDay } from '@tovira/ui';
import moment from 'moment-timezone';
import { loadWithPage } from '../../pages/page-loads';
import { selectCurrentTaPersonaId, selectVaqOwnTimeError } from '../../vaq/personas/vaq-personas.slice';
import { VaqTimeClockPageEntered } from '../../vaq/companies/vaq-timesheet-pages.actions';
import { VaqTimeHelperService } from '../../vaq/vaq-time-helper.service';
import { injectCurrentTime } from '../current-time';
import type { VaqPunch } from './vaq-time-clock-api';
import { VaqTimeClockPipesModule } from './vaq-time-clock.pipes';
import * as Clock from './vaq-time-clock.slice';

@Component({
  selector: 'vaq-time-clock-recent-activity-list-item',
  imports: [PlaSharedModule, VaqTimeClockPipesModule],
  template: `
    <zuv-list-item data-automation="time-clock-recent-activity-item" (zuvListItemClicked)="openDetail()">
      <p class="zuv-line-primary">{{ vaqTimeHelperService.getPunchType(punch().type) ?? punch().type | translate }}</p>
      <p class="zuv-line-tertiary">{{ time() | vaqTimeClockDateFormatter: now() }}</p>
      @if (laborMetrics()) {
        <p class="zuv-line-tertiary" data-automation="time-clock-recent-activity-lms">{{ laborMetrics() }}</p>
      }
      @if (punch().geofenceViolation) {
        <p class="zuv-line-tertiary" data-automation="time-clock-recent-activity-warning">
          {{ 'vaq.ta.page.employee.punchClock.outsideGeofence' | translate }}
        </p>
      }
      @if (icon(); as icon) {
        <zuv-icon slot="right" aria-hidden="true" [name]="icon.name" [color]="icon.color" />
      }
      <zuv-icon slot="right" name="menu-caret-right" flipRtl />
    </zuv-list-item>
  `,
  styles: ':host { display: block; }',
})
export class VaqTimeClockRecentActivityListItemComponent {
  private readonly forms = inject(FormOpener);
  private readonly data = inject(Store).selectSignal(Clock.selectVaqTimeClockData);
  protected readonly vaqTimeHelperService = inject(VaqTimeHelperService);

  readonly punch = input.required<VaqPunch>();
  /**
   * Passed in by the list, so that the rows share one timer and change together at midnight.
   */
  readonly now = input.required<Date>();

  /**
   * A time edited by hand takes precedence over the recorded one, and the zone of the punch over
   * that of the device.
   */
  protected readonly time = computed(() => {
    const { timestamp, timestampUser, timeZone } = this.punch();
    return timeZone ? moment.tz(timestampUser ?? timestamp, timeZone) : moment(timestampUser ?? timestamp);
  });
  /**
   * Undefined until the configuration has loaded. The text below is computed again when it
   * arrives.
   */
  private readonly displayType = computed(() => this.data()?.timesheetConfigGroup.laborMetricDisplayType);
  protected readonly laborMetrics = computed(() =>
    this.vaqTimeHelperService.laborMetricsText(this.punch().lmMap, this.displayType()),
  );
  /**
   * ERROR must be checked first, because the next check accepts any violation. Both come before
   * the location, so a punch outside the fence shows its violation and not the pin.
   */
  protected readonly icon = computed(() => {
    const { geofenceViolation, latitude } = this.punch();
    if (geofenceViolation === 'ERROR') return { name: 'alert-circle-sharp', color: 'important' };
    if (geofenceViolation) return { name: 'warning-sharp', color: 'warning' };
    return latitude === undefined ? null : { name: 'location-sharp', color: 'brand' };
  });

  /**
   * This component is the one of the timesheets, not the one of the same name in this folder,
   * which takes other inputs. The inputs are read at the tap, so the form gets the punch as it is
   * then.
   */
  protected readonly openDetail = () =>
    this.forms.open(
      () => import('../../vaq/timesheets/vaq-punch-detail.component').then(file => file.VaqPunchDetailComponent),
      { punch: this.punch(), fromTimeClock: true, laborMetricDisplayType: this.displayType() },
    );
}

/** Loads the punches and the clock's configuration for the whole page. */
@Component({
  selector: 'vaq-time-clock-recent-activity-list-summary',
  imports: [PlaSharedModule, VaqTimeClockRecentActivityListItemComponent],
  template: `
    <pla-section-heading [label]="'vaq.ta.page.employee.punchClock.recentActivity' | translate" />
    <pla-infinite-list
      messageWrapInCard
      lines="full"
      lblEmptyToken="mobile.time.noPunchFound"
      lblErrorToken="mobile.punches.error.message"
      [items]="punches()"
      [loading]="loading()"
      [hasMore]="hasMore()"
      [error]="error() || contextError()"
      (loadMore)="loadMore()"
      (reload)="reload()">
      @for (punch of punches(); track punch.id) {
        <vaq-time-clock-recent-activity-list-item [punch]="punch" [now]="now()" />
      }
    </pla-infinite-list>
  `,
})
export class VaqTimeClockRecentActivityListSummaryComponent {
  private readonly store = inject(Store);
  private readonly personaId = this.store.selectSignal(selectCurrentTaPersonaId);
  private readonly isLoading = this.store.selectSignal(Clock.isVaqPunchesLoading);
  private readonly state = this.store.selectSignal(Clock.selectVaqTimeClockState);
  /**
   * Undefined until a refresh has run with a persona. As a plain field and not a signal, it can be
   * written during the effect without making it run again.
   */
  private loadedFor?: string;

  /** After midnight, a punch needs its date. */
  protected readonly now = injectCurrentTime(60_000);
  protected readonly punches = this.store.selectSignal(Clock.getVaqSortedFilteredPunches);
  protected readonly hasMore = this.store.selectSignal(Clock.hasMoreVaqPunches);
  protected readonly error = this.store.selectSignal(Clock.getVaqPunchesError);
  protected readonly contextError = this.store.selectSignal(selectVaqOwnTimeError);
  /**
   * A context error counts as the end of loading, so the list doesn't get both states at once.
   */
  protected readonly loading = computed(() => this.isLoading() && !this.contextError());

  constructor() {
    loadWithPage(() => this.reload(), this.loading);
    // When the persona changes from `a` to `b`, `loadedFor` is still `a`, so a refresh starts and
    // sets it to `b`; the next run finds them equal. If no flag of the punches is set, the store
    // has been cleared, and a refresh is due even for the same persona. `untracked` keeps signals
    // that are read during the refresh from becoming triggers of this effect.
    effect(() => {
      const { loading, loaded, error } = this.state().punches;
      // Choosing a company clears the store, even if it is the same one again.
      if (this.personaId() !== this.loadedFor || !(loading || loaded || error)) untracked(() => this.refreshData());
    });
  }

  /**
   * Unlike the effect, this also repeats the action for entering the page, ahead of the loads.
   */
  protected reload(): void {
    this.store.dispatch(VaqTimeClockPageEntered());
    this.refreshData();
  }

  protected loadMore(): void {
    // Without a next page, nothing is sent.
    const page = this.state().punches.next;
    if (page) this.store.dispatch(Clock.LoadVaqPunches({ personaId: this.personaId()!, date: isoDay(), page }));
  }

  private refreshData(): void {
    // Stored before the check, so that a missing persona is remembered, too. The comparison in the
    // effect then differs as soon as a persona appears, and that starts the actual loads.
    const personaId = (this.loadedFor = this.personaId());
    if (!personaId) return;
    // Page 1 starts the list over. The second load brings the buttons that the header shows.
    this.store.dispatch(Clock.LoadVaqPunches({ personaId, date: isoDay(), page: 1 }));
    this.store.dispatch(Clock.LoadVaqTimeClock({ personaId }));
  }
}
