/*
 * Renders the app bar with its team button and actions, and the toolbar that steps from week to
 * week. What it shows comes from the store, and the arrows go back there as actions. After each
 * step the week now requested is copied into the address, which the page body watches to decide
 * whether it has to load. The dialogs for co-workers and change requests come from the base class.
 */
import { Component, inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { injectQuery } from '@frame/navigation';
import {
  ALL_SCHEDULE_TEAMS,
  EmployeeScheduleNextWeek,
  EmployeeSchedulePreviousWeek,
  selectCurrentVaqCompany,
  type VaqComponentCompany,
} from '@tovira/time/vaq';
import { PlaSharedModule, type AppBarAction } from '@tovira/ui';
import { isoDay } from '@tovira/ui/formats/local-days';
import { combineLatest, map } from 'rxjs';
import { hasBegun } from '../core/schedule-dates';
import { injectTeamSelection } from '../shared/team-selection';
import { EmployeeScheduleBase } from './employee-schedule-base';
import {
  selectCurrentScheduleTeamName,
  selectHasSchedTeam,
  selectIsSchedulePosted,
  selectMayHaveSchedTeam,
  selectMyScheduleShifts,
  selectRequestedWeek,
} from './employee-schedule.selectors';

@Component({
  selector: 'vaq-employee-schedule-header',
  imports: [PlaSharedModule],
  template: `
    @let hasSchedTeam = hasSchedTeam$ | async;
    @let loading = loading$ | async;
    <pla-app-bar
      [defaultHref]="defaultHref"
      [pageTitle]="'vaq.sched.page.schedule.title' | translate"
      [actions]="appBarActions$ | async">
      @if (hasSchedTeam) {
        <button
          type="button"
          class="team-switch"
          aria-haspopup="dialog"
          data-automation="vaq-scheduling-team-switch-selector"
          (click)="showTeamSelector()">
          @if ((currentScheduleTeamId$ | async) === allTeams) {
            {{ getAllTeamName(currentSchedComponentCompany$ | async) }}
          } @else {
            {{ (currentScheduleTeamName$ | async) ?? 'vaq.sched.mobile.page.schedule.selectTeam' | translate }}
          }
          <zuv-icon name="caret-down" color="currentColor" />
        </button>
      }
    </pla-app-bar>
    @if (mayHaveSchedTeam()) {
      <pla-date-range-toolbar
        data-automation="vaq-scheduling-date-range-toolbar"
        [dateRange]="filterDateRange$ | async"
        [timeZone]="timeZone$ | async"
        [disableNextArrow]="loading || !hasSchedTeam"
        [disablePreviousArrow]="loading || !hasSchedTeam"
        (moveBack)="prevWeek()"
        (moveForward)="nextWeek()" />
    }
  `,
  styleUrl: '../shared/team-switch.css',
  styles: `
    /* A second line, which has to fit into the bar below the title. */
    button.team-switch {
      position: relative;
      min-height: 20px;
      font-size: 0.875rem;
    }

    button.team-switch > zuv-icon {
      margin-block: calc(-1 * var(--zuv_ref_spacing_02));
    }

    /* Enlarges the touch target, mostly upwards: the bar clips what is below it. */
    button.team-switch::after {
      position: absolute;
      inset: -16px 0 -8px;
      content: '';
    }
  `,
})
export class VaqEmployeeScheduleHeaderComponent extends EmployeeScheduleBase {
  private readonly translation = inject(TranslationService);
  private readonly date = injectQuery('date');
  private readonly requestedWeek = this.store.selectSignal(selectRequestedWeek);

  protected readonly defaultHref = '/home';
  protected readonly allTeams = ALL_SCHEDULE_TEAMS;
  /**
   * Decides whether the toolbar is there at all, while its arrows and the team button depend on
   * hasSchedTeam$. Until that stream has emitted, the async pipe gives null, so the arrows start
   * out disabled.
   */
  protected readonly mayHaveSchedTeam = this.store.selectSignal(selectMayHaveSchedTeam);
  protected readonly hasSchedTeam$ = this.store.select(selectHasSchedTeam);
  protected readonly currentScheduleTeamName$ = this.store.select(selectCurrentScheduleTeamName);
  protected readonly currentSchedComponentCompany$ = this.store.select(selectCurrentVaqCompany('sched'));
  /**
   * The actions are rebuilt whenever the team name, the posted state or the shifts change, so an
   * entry appears or goes away without a reload.
   */
  protected readonly appBarActions$ = combineLatest([
    this.currentScheduleTeamName$,
    this.store.select(selectIsSchedulePosted),
    this.store.select(selectMyScheduleShifts),
  ]).pipe(
    map(([teamName, isPosted, shifts]) => {
      // Wraps a translation key, an icon and a handler into the shape the app bar expects.
      const action = (translationKey: string, icon: string, handler: () => unknown): AppBarAction => ({
        label: { translationKey },
        icon,
        handler,
      });
      // The order here is the order in the bar. A posted week of a named team with one shift still
      // to begin gives three actions; if all its shifts have begun, the request entry drops out
      // and two remain. Change requests can be opened in any case, and shifts that haven't loaded
      // count as none.
      return [
        ...(teamName && isPosted
          ? [
              action('vaq.sched.page.schedule.title.coWorkerSchedule', 'people', () =>
                this.viewCoworkerSchedule(teamName),
              ),
            ]
          : []),
        ...(shifts?.some(shift => !hasBegun(shift))
          ? [action('vaq.sched.mobile.page.request.create', 'swap', () => this.requestShiftChange())]
          : []),
        action('vaq.sched.controls.menu.changeRequests', 'view-list', () => this.viewChangeRequests()),
      ];
    }),
  );

  readonly showTeamSelector = injectTeamSelection();

  prevWeek(): void {
    // The dispatch has to come first, because the requested week is read back from the store right
    // afterwards. In the opposite order the address would get the week that is being left.
    this.store.dispatch(EmployeeSchedulePreviousWeek());
    this.showRequestedWeekInAddress();
  }

  nextWeek(): void {
    this.store.dispatch(EmployeeScheduleNextWeek());
    this.showRequestedWeekInAddress();
  }

  private showRequestedWeekInAddress(): void {
    // Without a requested week the address stays as it is. Otherwise it gets the first day of the
    // week, and since the store already holds that week, the body finds it requested and doesn't
    // start again.
    const week = this.requestedWeek();
    if (week) this.date.set(isoDay(week.from));
  }

  getAllTeamName(company?: VaqComponentCompany | null): string {
    // The company may not have loaded yet; the text is then built with a blank name instead of
    // failing.
    return this.translation.instant('vaq.sched.mobile.page.schedule.allTeams', { company: company?.name ?? '' });
  }

  viewCoworkerSchedule(teamName: string): void {
    // Passes no initial date, unlike the link on a single day in the body, which opens the dialog
    // on that day.
    this.openCoworkers(teamName);
  }

  requestShiftChange(): void {
    // Opens the form without a shift, so the user picks one there; a request that starts from a
    // shift's details already has it.
    void this.forms.open(() =>
      import('../requests/request-forms').then(file => file.VaqScheduleChangeRequestComponent),
    );
  }
}
