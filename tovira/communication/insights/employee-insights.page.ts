/*
 * Shows the indicators of one employee. The id from the route picks an entry in the insights
 * store: the page asks for it on creation and again on refresh, and the template reads it through
 * a signal. An answer therefore reaches the view by way of the store and not as a result of
 * `load()`. The header waits for the entry's value, while the list is also given the entry itself
 * as its state.
 */
import { Component, computed, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { Store } from '@ngrx/store';
import { PlaSharedModule } from '@tovira/ui';
import { IndicatorPagerComponent } from './indicator-pager.component';
import { InsightsBaseService } from './insights-base.service';
import { InsightsHeaderComponent, MenuSelection } from './insights-header.component';
import { InsightsActions, selectSummaryOf } from './insights.slice';

@Component({
  selector: 'pell-employee-insights',
  imports: [IndicatorPagerComponent, InsightsHeaderComponent, PlaSharedModule],
  template: `
    <ion-header>
      @let person = summary().value?.person;
      <pla-app-bar
        defaultHref="/home"
        [pageTitle]="'mobile.insights.employeeInsights' | translate"
        [subtitle]="person && names.toFullName(person)" />
    </ion-header>
    <ion-content>
      @if (summary().value; as data) {
        <pla-insights-header
          [person]="data.person"
          [manager]="data.manager"
          [canAccessManager]="!!data.canAccessManager"
          [insightsRoute]="data.indicators.team.length ? MenuSelection.Team : null"
          [lastUpdate]="data.lastUpdate" />
      }
      <pla-infinite-list
        lblEmptyToken="mobile.insights.none"
        emptyIcon="stats-chart-sharp"
        [wrapInCard]="false"
        [items]="indicators()"
        [state]="summary()"
        (refreshData)="load()">
        @if (indicators().length) {
          <pla-indicator-pager [indicators]="indicators()" />
        }
      </pla-infinite-list>
    </ion-content>
  `,
})
export class EmployeeInsightsPage {
  private readonly store = inject(Store);
  /**
   * Read from the snapshot, so a later change of the parameter is not seen by this instance. It
   * has to stand above `summary`, whose initializer uses it.
   */
  private readonly id = inject(ActivatedRoute).snapshot.paramMap.get('eeid') ?? '';

  /**
   * A template reaches only members of its class, hence this copy of the enum. The header is
   * offered the team link only if the team list has entries.
   */
  protected readonly MenuSelection = MenuSelection;
  protected readonly names = inject(InsightsBaseService);
  protected readonly summary = this.store.selectSignal(selectSummaryOf(this.id));
  /**
   * An empty list until the entry has a value, so the pager is not created before there is
   * something to page through.
   */
  protected readonly indicators = computed(() => this.summary().value?.indicators.employee ?? []);

  constructor() {
    // Field initializers run before this body, so `id` and `store` are already set.
    this.load();
  }

  protected load(): void {
    this.store.dispatch(InsightsActions.loadSummary({ id: this.id }));
  }
}
