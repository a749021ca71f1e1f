/*
 * Shows who in an employee's team is off and when, as a short summary, as a full list and as a
 * page around that list. The summary and the list take their state from injectPersonaList with the
 * same selector and load action, and share one row component. The page puts the time-off context
 * in its header and provides its own PageLoads, so it doesn't share that instance with other
 * pages.
 */
import { Component, input } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { LoadingPage, PageLoads } from '../../pages/page-loads';
import { VaqPersonAvatarComponent } from '../../vaq/personas/vaq-person-avatar.component';
import { vaqNameOf } from '../../vaq/vaq-api';
import { SUMMARY_ROWS } from '../view-all';
import type { VaqTeamTimeOff } from './vaq-toa-api';
import { VaqTimeOffContextComponent, injectPersonaList, viewAllOfPersona } from './vaq-toa-context';
import { LoadVaqTeamTimeOff } from './vaq-toa.actions';
import { selectVaqTeamTimeOff } from './vaq-toa.selectors';

/**
 * A row with a colleague's avatar, name and dates. Unlike a row for the employee's own request, it
 * shows no policy, amount or status.
 */
@Component({
  selector: 'vaq-employee-team-time-off-requests-list-item',
  imports: [PlaSharedModule, VaqPersonAvatarComponent],
  template: `
    <zuv-list-item tabindex="-1">
      <vaq-person-avatar slot="left" [employee]="teamTimeOff().persona.employee" />
      <p class="zuv-line-primary">{{ nameOf(teamTimeOff().persona.employee) }}</p>
      <p class="zuv-line-tertiary">{{ teamTimeOff() | plaDateRange }}</p>
    </zuv-list-item>
  `,
  styles: ':host { display: block; }',
})
export class VaqEmployeeTeamTimeOffRequestsListItemComponent {
  readonly teamTimeOff = input.required<VaqTeamTimeOff>();

  /**
   * Templates can call members of the class but not imported functions, so the function is made a
   * field.
   */
  protected readonly nameOf = vaqNameOf;
}

/**
 * Shows the first few items and offers the link to the full list if there is at least one. Rows
 * are tracked by position, so after a reload an existing row gets new input instead of moving with
 * its item.
 */
@Component({
  selector: 'vaq-employee-team-time-off-requests-summary',
  imports: [PlaSharedModule, VaqEmployeeTeamTimeOffRequestsListItemComponent],
  template: `
    @let state = list.state();
    <pla-section-heading
      [label]="'mobile.home.timeOff.employeeTeamTimeOff' | translate"
      [actions]="state.items.length ? viewAll : []" />
    <pla-infinite-list
      messageWrapInCard
      lines="full"
      lblEmptyToken="vaq.toa.domain.teamTimeOff.empty"
      [items]="state.items"
      [state]="state"
      (reload)="list.load()">
      @for (item of state.items.slice(0, rows); track $index) {
        <vaq-employee-team-time-off-requests-list-item [teamTimeOff]="item" />
      }
    </pla-infinite-list>
  `,
})
export class VaqEmployeeTeamTimeOffRequestsSummaryComponent {
  protected readonly list = injectPersonaList(selectVaqTeamTimeOff, LoadVaqTeamTimeOff);
  /**
   * The target is the page at the end of these components, which shows the same items without the
   * cut.
   */
  protected readonly viewAll = viewAllOfPersona('EmployeeTeamTimeOffPage');
  protected readonly rows = SUMMARY_ROWS;
}

/**
 * Draws all items loaded so far and fetches more on demand while hasMore is set. It gets its data
 * from the store and not from its parent, so the page can place it without inputs.
 */
@Component({
  selector: 'vaq-employee-team-time-off-requests-list',
  imports: [PlaSharedModule, VaqEmployeeTeamTimeOffRequestsListItemComponent],
  template: `
    @let state = list.state();
    <pla-infinite-list
      lines="full"
      lblEmptyToken="vaq.toa.domain.teamTimeOff.empty"
      emptyIcon="airplane-sharp"
      [items]="state.items"
      [state]="state"
      [hasMore]="state.hasMore"
      (loadMore)="list.loadMore()"
      (refreshData)="list.load()">
      @for (item of state.items; track $index) {
        <vaq-employee-team-time-off-requests-list-item [teamTimeOff]="item" />
      }
    </pla-infinite-list>
  `,
})
export class VaqEmployeeTeamTimeOffRequestsListComponent {
  protected readonly list = injectPersonaList(selectVaqTeamTimeOff, LoadVaqTeamTimeOff);
}

/** Shows which members of the employee's team are off from today on. */
@Component({
  selector: 'vaq-employee-team-time-off-page',
  imports: [PlaSharedModule, VaqEmployeeTeamTimeOffRequestsListComponent, VaqTimeOffContextComponent],
  providers: [PageLoads],
  template: `
    <ion-header>
      <pla-app-bar defaultHref="/time-off" [pageTitle]="'mobile.home.timeOff.employeeTeamTimeOff' | translate" />
      <vaq-time-off-context />
    </ion-header>
    <ion-content><vaq-employee-team-time-off-requests-list /></ion-content>
  `,
})
export class EmployeeTeamTimeOffPage extends LoadingPage {}
