/*
 * Draws the top of the team schedule: the team's name, the schedule's status, the menu and the
 * week with its days. The date bar gets its range and arrow states from the header and reports
 * moves back to it, but reads and writes the focused day in the store directly. The header turns
 * moves into store actions and then copies the requested week into the address. Its menu is
 * rebuilt from the team's name and the current schedule, and a status change from there is carried
 * out by the effects that handle `ChangeScheduleStatusWithoutPLS`.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { injectQuery } from '@frame/navigation';
import { Store } from '@ngrx/store';
import {
  ChangeScheduleStatusWithoutPLS,
  SetTeamScheduleFocus,
  TeamScheduleNextWeek,
  TeamSchedulePreviousWeek,
  VaqWeekStripComponent,
  type VaqScheduleStatus,
} from '@tovira/time/vaq';
import { FormOpener, PlaSharedModule, type AppBarAction } from '@tovira/ui';
import { isoDay } from '@tovira/ui/formats/local-days';
import { combineLatest, map } from 'rxjs';
import { datesFrom } from '../core/schedule-dates';
import { injectTeamSelection } from '../shared/team-selection';
import { injectTeamChangeRequests } from './team-change-requests';
import * as Selectors from './team-schedule.selectors';

/** The week and its days, with the visible day marked. Tapping a day scrolls to it. */
@Component({
  selector: 'vaq-team-schedule-date-bar',
  imports: [PlaSharedModule, VaqWeekStripComponent],
  template: `
    <p aria-live="polite">{{ dateRange() | plaDateRange }}&nbsp;</p>
    <vaq-week-strip
      [dates]="dates()"
      [focus]="focus()"
      [currentScheduleDays$]="currentScheduleDays$"
      [disableNextArrow]="disableNextArrow()"
      [disablePreviousArrow]="disablePreviousArrow()"
      (focusChange)="setFocus($event)"
      (moveBack)="moveBack.emit()"
      (moveForward)="moveForward.emit()" />
  `,
  styles: `
    :host {
      display: block;
      background: var(--zuv_sys_color_surface_light);
    }

    p {
      margin: 0;
      padding-top: var(--zuv_ref_spacing_08);
      font-weight: 600;
      text-align: center;
    }
  `,
})
export class VaqTeamScheduleDateBarComponent {
  private readonly store = inject(Store);

  /**
   * May be null or undefined while no range is known; the strip then gets no dates, and the
   * non-breaking space in the template keeps the line's height.
   */
  readonly dateRange = input<{ start: number; end: number } | null>();
  readonly disableNextArrow = input(false);
  readonly disablePreviousArrow = input(false);
  readonly moveBack = output();
  readonly moveForward = output();

  protected readonly focus = this.store.selectSignal(Selectors.selectTeamScheduleFocus);
  protected readonly currentScheduleDays$ = this.store.select(Selectors.selectTeamScheduleDays);
  protected readonly dates = computed(() => {
    const range = this.dateRange();
    return range ? datesFrom(range.start, range.end) : [];
  });

  /**
   * Does not change `focus` itself. The value goes through the store and comes back by the
   * selector, so other readers of the focus see the same day.
   */
  protected setFocus(focus: number): void {
    this.store.dispatch(SetTeamScheduleFocus({ focus }));
  }
}

/**
 * The title is a button just when the team can be switched, and a general heading until a team
 * name is there. The status and the date bar are left out unless the manager may have teams. Both
 * arrows are disabled during loading and without a team, so that moves do not pile up on a week
 * that is still on its way.
 */
@Component({
  selector: 'vaq-team-schedule-header',
  imports: [PlaSharedModule, VaqTeamScheduleDateBarComponent],
  template: `
    @let teamName = currentScheduleTeamName$ | async;
    @let loading = !!(teamScheduleLoading$ | async);
    <pla-app-bar defaultHref="/team" [actions]="appBarActions$ | async">
      <ion-title role="heading" aria-level="1">
        @if (!teamName) {
          <span>{{ 'mobile.menu.teamSchedule' | translate }}</span>
        } @else if (showScheduleTeamSelector$ | async) {
          <button
            type="button"
            class="team-switch"
            aria-haspopup="dialog"
            data-automation="vaq-scheduling-team-switch-selector"
            (click)="teamClicked()">
            {{ teamName | translate }}
            <zuv-icon name="caret-down" color="currentColor" data-automation="show-schedule-team-selector" />
          </button>
        } @else {
          <span data-automation="vaq-scheduling-team-switch-selector">{{ teamName | translate }}</span>
        }
      </ion-title>
      @if (mayHaveTeams()) {
        <p data-automation="vaq-schedule-status-label">
          {{ (currentScheduleStatus$ | async) ?? '' | translate }}&nbsp;
        </p>
      }
    </pla-app-bar>
    @if (mayHaveTeams()) {
      <vaq-team-schedule-date-bar
        data-automation="vaq-team-schedule-date-bar"
        [dateRange]="filterDateRange$ | async"
        [disableNextArrow]="loading || !teamName"
        [disablePreviousArrow]="loading || !teamName"
        (moveBack)="prevWeek()"
        (moveForward)="nextWeek()" />
    }
  `,
  styleUrl: '../shared/team-switch.css',
  // The touch target is higher than the title's line.
  styles: 'ion-title:has(> button) { margin-block: calc(-1 * var(--zuv_ref_spacing_08)); }',
})
export class VaqTeamScheduleHeaderComponent {
  private readonly store = inject(Store);
  private readonly forms = inject(FormOpener);
  private readonly changeRequests = injectTeamChangeRequests();
  private readonly date = injectQuery('date');
  private readonly isStatusChanging = this.store.selectSignal(Selectors.selectIsScheduleStatusChanging);
  private readonly requestedWeek = this.store.selectSignal(Selectors.selectRequestedTeamWeek);

  protected readonly currentScheduleTeamName$ = this.store.select(Selectors.selectSelectedScheduleTeamName);
  protected readonly showScheduleTeamSelector$ = this.store.select(Selectors.selectShowScheduleTeamSelector);
  protected readonly mayHaveTeams = this.store.selectSignal(Selectors.selectMayHaveTeams);
  protected readonly currentScheduleStatus$ = this.store.select(Selectors.selectCurrentScheduleStatus);
  protected readonly filterDateRange$ = this.store.select(Selectors.selectTeamDateRange);
  protected readonly teamScheduleLoading$ = this.store.select(Selectors.selectTeamScheduleLoading);
  /**
   * Emits a new list whenever the team's name or the schedule changes. The handlers close over the
   * schedule of that emission, so they change the status of the schedule that the menu was built
   * for.
   */
  protected readonly appBarActions$ = combineLatest([
    this.currentScheduleTeamName$,
    this.store.select(Selectors.selectCurrentTeamSchedule),
  ]).pipe(
    map(([teamName, schedule]) => {
      const action = (translationKey: string, icon: string, handler: () => unknown): AppBarAction => ({
        label: { translationKey },
        icon,
        handler,
      });
      // The order of the menu is made here. A draft gives post, change requests; a posted week
      // with a list of acknowledgements gives change requests, acknowledgements, unpost. Without a
      // team name the change requests are missing.
      const actions = teamName
        ? [action('vaq.sched.controls.menu.changeRequests', 'view-list', () => this.changeRequests.open())]
        : [];
      // Put in front, so that posting comes first in the menu of a draft.
      if (schedule?.status === 'DRAFT')
        actions.unshift(
          action('vaq.sched.page.schedule.status.post', 'send', () => this.changeStatus(schedule.id, 'POSTED')),
        );
      if (schedule?.status === 'POSTED') {
        // Tests whether the list exists, not whether it has entries: an empty array is truthy, so
        // the entry is also offered when nobody has acknowledged yet.
        if (schedule.acknowledgedBy)
          actions.push(
            action('vaq.sched.page.schedule.acknowledgement.title', 'checkmark', () =>
              this.forms.open(() => import('./status-tabs.component').then(file => file.VaqAcknowledgementsComponent)),
            ),
          );
        // Taking a week back means setting it to `DRAFT` again, after which the menu offers
        // posting.
        actions.push(
          action('vaq.sched.page.schedule.status.unpost', 'undo', () => this.changeStatus(schedule.id, 'DRAFT')),
        );
      }
      return actions;
    }),
  );

  /**
   * Has to stay a field initialiser if the function injects its services, as its name says; the
   * template calls the result as the click handler.
   */
  readonly teamClicked = injectTeamSelection({ forManager: true });

  /**
   * The dispatch must come first: the address is taken from the requested week in the store, which
   * would still be the old one before it.
   */
  prevWeek(): void {
    this.store.dispatch(TeamSchedulePreviousWeek());
    this.showRequestedWeekInAddress();
  }

  nextWeek(): void {
    this.store.dispatch(TeamScheduleNextWeek());
    this.showRequestedWeekInAddress();
  }

  /**
   * Writes the first day of the requested week to the `date` query parameter, and leaves the
   * address alone if no week is requested.
   */
  private showRequestedWeekInAddress(): void {
    const week = this.requestedWeek();
    if (week) this.date.set(isoDay(week.from));
  }

  /**
   * Ignores a tap while another status change is running. The check is made at the time of the tap
   * because the menu entries themselves are not disabled.
   */
  private changeStatus(scheduleId: string, postStatus: VaqScheduleStatus): void {
    if (!this.isStatusChanging()) this.store.dispatch(ChangeScheduleStatusWithoutPLS({ scheduleId, postStatus }));
  }
}
