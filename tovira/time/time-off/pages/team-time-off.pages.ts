/*
 * Shows the manager's overview, request list or request detail in the view that fits the team's
 * product. The base page derives a loader from the team product signal, and the concrete pages
 * differ just in the table of views they supply. Their template hands the loader to the loaded
 * view, so a change of product gives it another one.
 */
import { Component, Directive, computed, inject } from '@angular/core';
import { LoadedViewComponent } from '@tovira/core/root/loaded-view.component';
import { LoadingPage, PageLoads } from '../../pages/page-loads';
import { TimeOffService } from '../time-off.service';
import { TEAM_VIEWS, type TeamViews } from './time-off-views';

/** The manager's pages, for the product in which they have a team. */
@Directive()
abstract class TeamPageBase extends LoadingPage {
  private readonly product = inject(TimeOffService).teamProduct;
  protected abstract readonly views: TeamViews;
  /**
   * Null without a product or without an entry for it: the detail table has PTM alone, so VAQ
   * gives null there. The table is read inside the computed because subclasses set it after the
   * base fields.
   */
  protected readonly view = computed(() => {
    const product = this.product();
    return (product && this.views[product]) ?? null;
  });
}

@Component({
  selector: 'pla-team-time-off-page',
  imports: [LoadedViewComponent],
  providers: [PageLoads],
  template: '<pla-loaded-view [load]="view()" />',
})
export class TeamTimeOffPage extends TeamPageBase {
  protected readonly views = TEAM_VIEWS.overview;
}

@Component({
  selector: 'pla-team-time-off-requests-list-page',
  imports: [LoadedViewComponent],
  providers: [PageLoads],
  template: '<pla-loaded-view [load]="view()" />',
})
export class TeamTimeOffRequestsListPage extends TeamPageBase {
  protected readonly views = TEAM_VIEWS.requests;
}

@Component({
  selector: 'pla-team-time-off-detail-page',
  imports: [LoadedViewComponent],
  providers: [PageLoads],
  template: '<pla-loaded-view [load]="view()" />',
})
export class TeamTimeOffDetailPage extends TeamPageBase {
  protected readonly views = TEAM_VIEWS.detail;
}
