/*
 * Shows the insights into one person's team, one indicator at a time, with employees grouped by
 * category. The record is requested first; its indicators, the chosen scope and the page index
 * together yield a query, and each new query requests the details of the indicator shown. All
 * results come back through store selectors bound to the person's id, so the methods only dispatch
 * actions or set signals.
 */
import { Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { ZuvSwitch } from '@bindings/generated/elements';
import { NavigationDataService } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { PlaSharedModule } from '@tovira/ui';
import { injectPersonIdOf } from '../person-ids';
import { IndicatorPagerComponent } from './indicator-pager.component';
import { InsightValuePipe } from './insight-value.pipe';
import { InsightScope, type InsightCategory, type InsightEmployee, type InsightEmployeeGroup } from './insights-api';
import { InsightsBaseService } from './insights-base.service';
import { InsightsHeaderComponent, MenuSelection } from './insights-header.component';
import {
  InsightsActions,
  selectDetailOf,
  selectIndicatorOf,
  selectMoreEmployeesOf,
  type IndicatorQuery,
} from './insights.slice';

/**
 * Number of employees requested with each further load.
 */
const MORE_EMPLOYEES = 10;

const CATEGORY_TITLES: Record<InsightCategory, string> = {
  needAttention: 'mobile.insights.title.needAttention',
  deserveRecognition: 'mobile.insights.title.deserveRecognition',
};

@Component({
  selector: 'pell-team-insights',
  imports: [IndicatorPagerComponent, InsightsHeaderComponent, InsightValuePipe, PlaSharedModule, ZuvSwitch],
  templateUrl: './team-insights.page.html',
  styles: `
    .scope {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: var(--pla-gap);
      padding: var(--zuv_ref_spacing_08) var(--pla-gap);
    }
  `,
})
export class TeamInsights {
  private readonly store = inject(Store);
  private readonly navigation = inject(NavigationDataService);
  /**
   * Read once, and the selectors below are bound to it, so an instance serves one person for its
   * whole life.
   */
  private readonly id = inject(ActivatedRoute).snapshot.paramMap.get('eeid') ?? '';

  protected readonly MenuSelection = MenuSelection;
  protected readonly names = inject(InsightsBaseService);
  protected readonly categoryTitles = CATEGORY_TITLES;
  protected readonly personId = injectPersonIdOf();
  protected readonly detail = this.store.selectSignal(selectDetailOf(this.id));
  protected readonly indicator = this.store.selectSignal(selectIndicatorOf(this.id));
  protected readonly moreEmployees = this.store.selectSignal(selectMoreEmployeesOf(this.id));
  protected readonly direct = signal(false);
  /**
   * Follows the switch between the two scopes. A record that isn't loaded, or lacks the chosen
   * scope, gives an empty list.
   */
  protected readonly indicators = computed(
    () => this.detail().value?.indicators[this.direct() ? InsightScope.TeamDirectOnly : InsightScope.Team] ?? [],
  );

  /**
   * Counts both scopes whatever the switch says, so turning it to an empty list of direct reports
   * doesn't make the team seem to be missing.
   */
  protected readonly hasTeam = computed(() => {
    const { team = [], teamDirect = [] } = this.detail().value?.indicators ?? {};
    return team.length + teamDirect.length > 0;
  });

  /** Stays when the record reloads. */
  protected readonly index = linkedSignal<number, number>({
    source: () => this.indicators().length,
    // Keeps the index within the list: with index 3 and 2 indicators left it becomes 1. An empty
    // list gives min(0, -1) and thus 0, never -1. On the first run there is no earlier value, so
    // it starts at 0.
    computation: (count, before) => Math.max(0, Math.min(before?.value ?? 0, count - 1)),
  });

  /**
   * Undefined while there is no indicator, since index 0 of an empty list holds nothing. Each run
   * builds a new object, so a reloaded record with new indicators also requests the indicator's
   * details again, even if metric and scope are the same.
   */
  private readonly query = computed((): IndicatorQuery | undefined => {
    const shown = this.indicators().at(this.index());
    return shown && { id: this.id, indicator: shown.metric, direct: this.direct() };
  });

  /**
   * Both toObservable and takeUntilDestroyed without an argument need the injection context, so
   * this can't move to a later hook. The query is usually still undefined at the first emission;
   * loadIndicator ignores that and acts once the record has arrived.
   */
  constructor() {
    this.load();
    toObservable(this.query)
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.loadIndicator());
  }

  protected load(): void {
    this.store.dispatch(InsightsActions.loadDetail({ id: this.id }));
  }

  /**
   * Reads the current query rather than taking one, so it also works as a plain retry.
   */
  protected loadIndicator(): void {
    const query = this.query();
    if (query) this.store.dispatch(InsightsActions.loadIndicator(query));
  }

  protected directReportChanges({ detail }: CustomEvent<{ checked: boolean }>): void {
    this.direct.set(detail.checked);
  }

  /**
   * Continues after the employees already in the group: with 12 shown it asks for 10 from position
   * 12. Needs an indicator to be on display, because the query supplies the person, metric and
   * scope.
   */
  protected loadMore({ category, employees }: InsightEmployeeGroup): void {
    this.store.dispatch(
      InsightsActions.loadMoreEmployees({ ...this.query()!, category, start: employees.length, count: MORE_EMPLOYEES }),
    );
  }

  protected openInsightsOf(employee: InsightEmployee): void {
    this.navigation.forward('EmployeeInsightsPage', { params: { eeid: this.names.toEEId(employee) } });
  }
}
