import { createActionGroup, createFeature, createReducer, emptyProps, on, props } from '@ngrx/store';
import { failed, loaded, loading, notLoaded, type Loadable } from '@tovira/core/state/loadable';
import type {
  IndicatorInsights,
  InsightCategory,
  InsightEmployee,
  InsightMetric,
  TeamInsightsRecord,
  UsageInsights,
} from './insights-api';

export interface IndicatorQuery {
  id: string;
  indicator: InsightMetric;
  direct: boolean;
}

export const InsightsActions = createActionGroup({
  source: 'Insights',
  events: {
    'Load usage': emptyProps(),
    'Load detail': props<{ id: string }>(),
    'Load summary': props<{ id: string }>(),
    'Load indicator': props<IndicatorQuery>(),
    'Load more employees': props<IndicatorQuery & { category: InsightCategory; start: number; count: number }>(),
  },
});

export const InsightsApiActions = createActionGroup({
  source: 'Insights API',
  events: {
    'Usage loaded': props<{ usage: UsageInsights }>(),
    'Detail loaded': props<{ detail: TeamInsightsRecord }>(),
    'Summary loaded': props<{ summary: TeamInsightsRecord }>(),
    'Indicator loaded': props<{ indicator: IndicatorInsights }>(),
    'More employees loaded': props<{
      indicator: InsightMetric;
      category: InsightCategory;
      employees: InsightEmployee[];
    }>(),
    'Load failed': props<{ part: keyof InsightsState; error: unknown }>(),
  },
});

type Answer<T> = Loadable<T | undefined>;

export interface InsightsState {
  usage: Answer<UsageInsights>;
  /** For the page of a team. */
  detail: Answer<TeamInsightsRecord>;
  /** For the page of one employee. */
  summary: Answer<TeamInsightsRecord>;
  indicator: Answer<IndicatorInsights>;
  /** They join those in `indicator`. */
  moreEmployees: Loadable<null>;
}

const NOTHING = notLoaded(undefined);
/** Without the old value, which may be another person's. */
const LOADING = loading(NOTHING);

export const insightsFeature = createFeature({
  name: 'insights',
  reducer: createReducer<InsightsState>(
    { usage: NOTHING, detail: NOTHING, summary: NOTHING, indicator: NOTHING, moreEmployees: notLoaded(null) },
    on(InsightsActions.loadUsage, state => ({ ...state, usage: loading(state.usage) })),
    on(InsightsActions.loadDetail, state => ({ ...state, detail: LOADING })),
    on(InsightsActions.loadSummary, state => ({ ...state, summary: LOADING })),
    on(InsightsActions.loadIndicator, state => ({ ...state, indicator: LOADING, moreEmployees: notLoaded(null) })),
    on(InsightsActions.loadMoreEmployees, state => ({ ...state, moreEmployees: loading(state.moreEmployees) })),
    on(InsightsApiActions.usageLoaded, (state, { usage }) => ({ ...state, usage: loaded(usage) })),
    on(InsightsApiActions.detailLoaded, (state, { detail }) => ({ ...state, detail: loaded(detail) })),
    on(InsightsApiActions.summaryLoaded, (state, { summary }) => ({ ...state, summary: loaded(summary) })),
    on(InsightsApiActions.indicatorLoaded, (state, { indicator }) => ({ ...state, indicator: loaded(indicator) })),
    on(InsightsApiActions.moreEmployeesLoaded, (state, { indicator, category, employees }) => {
      const shown = state.indicator.value;
      if (shown?.metric !== indicator) return state;
      const categories = shown.categories.map(group =>
        group.category === category ? { ...group, employees: [...group.employees, ...employees] } : group,
      );
      return { ...state, indicator: loaded({ ...shown, categories }), moreEmployees: loaded(null) };
    }),
    on(InsightsApiActions.loadFailed, (state, { part, error }) => ({ ...state, [part]: failed(state[part], error) })),
  ),
});
