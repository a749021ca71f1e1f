/*
 * Lists team news page by page and opens an entry when its row is tapped. The route decides which
 * list is meant, and that list's id is used both to select from the store and to load. Rows reach
 * the template through the store, so load returns nothing itself.
 */
import { Component, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { NavigationDataService } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { PlaSharedModule } from '@tovira/ui';
import { TeamNewsListItemComponent } from './team-news-list-item.component';
import { TeamNewsActions, WHOLE_TEAM, selectTeamNewsList } from './team-news.slice';

/** The news of the whole team, or of the employee whom the route names. */
@Component({
  selector: 'pell-team-news-list',
  imports: [PlaSharedModule, TeamNewsListItemComponent],
  template: `
    <ion-header>
      <pla-app-bar defaultHref="/home" [pageTitle]="'mobile.talent.teamNews' | translate" [employeeId]="employeeId" />
    </ion-header>
    <ion-content>
      @if (list(); as list) {
        <pla-infinite-list
          lines="full"
          lblEmptyToken="mobile.team.news.empty"
          emptyIcon="newspaper-outline"
          [state]="list"
          [hasMore]="list.next"
          (loadMore)="load(list.next!)"
          (refreshData)="load(1)">
          @for (news of list.value; track news.id) {
            <pla-team-news-list-item [teamNews]="news" (itemClicked)="open(news.id)" />
          }
        </pla-infinite-list>
      }
    </ion-content>
  `,
})
export class TeamNewsListPage {
  private readonly store = inject(Store);
  private readonly navigation = inject(NavigationDataService);
  protected readonly employeeId = inject(ActivatedRoute).snapshot.paramMap.get('employeeId');
  /**
   * Must be set before list, whose selector is built from it. Without an employeeId in the route
   * this is WHOLE_TEAM.
   */
  private readonly listId = this.employeeId ?? WHOLE_TEAM;

  protected readonly list = this.store.selectSignal(selectTeamNewsList(this.listId));

  /**
   * Asks for page 1 whenever the page is created, even if the store still holds rows from an
   * earlier visit.
   */
  constructor() {
    this.load(1);
  }

  /**
   * The template passes 1 to refresh and list.next to continue. The same next value feeds hasMore,
   * and it is null after the last page.
   */
  protected load(page: number): void {
    this.store.dispatch(TeamNewsActions.loadList({ listId: this.listId, page }));
  }

  protected open(teamNewsId: string): void {
    this.navigation.forward('TeamNewsDetailsPage', { params: { teamNewsId } });
  }
}

/**
 * The same class under the name that the details page passes to forward; the employeeId in the
 * route makes the difference.
 */
export { TeamNewsListPage as EmployeeNewsListPage };
