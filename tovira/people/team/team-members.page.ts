/*
 * Shows the members of the manager's team, including terminated ones, in a list that grows as the
 * user scrolls. The page holds no data itself: it turns the streams of the shared team service
 * into signals and passes scrolling and pull-to-refresh back to that service.
 */
import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { TeamDataService } from '@tovira/core/people';
import { EmployeeListItemComponent } from '@tovira/core/people/employee-list-item.component';
import { PlaSharedModule } from '@tovira/ui';

@Component({
  selector: 'pla-team-members-page',
  imports: [EmployeeListItemComponent, PlaSharedModule],
  template: `
    <ion-header>
      <pla-app-bar defaultHref="/team" [pageTitle]="'pellora.MyTeam_Menu' | translate" />
    </ion-header>
    <ion-content>
      <pla-infinite-list
        lines="full"
        lblEmptyToken="mobile.team.noMembers"
        emptyIcon="people"
        [items]="members()"
        [loading]="loading()"
        [hasMore]="hasMore()"
        [error]="error()"
        (loadMore)="team.loadMore()"
        (refreshData)="team.refresh(true)">
        @for (member of members(); track member.id) {
          <pla-employee-list-item [employee]="member" [showTerminated]="true" />
        }
      </pla-infinite-list>
    </ion-content>
  `,
})
export class TeamMembersPage {
  /**
   * Protected rather than private because the template calls loadMore and refresh on it.
   */
  protected readonly team = inject(TeamDataService);

  /**
   * Without an initial value, these signals are undefined until their stream first emits, and the
   * template has to cope with that.
   */
  protected readonly members = toSignal(this.team.getTeamMembers());
  protected readonly loading = toSignal(this.team.getTeamMembersAreLoading());
  protected readonly hasMore = toSignal(this.team.hasMore());
  protected readonly error = toSignal(this.team.getTeamMemberLoadError());

  // Not each time the page is entered: after returning from a person, the user finds the list where they left it.
  constructor() {
    this.team.refresh();
  }
}
