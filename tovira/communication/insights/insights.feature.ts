/*
 * Defines actions, state and reducer for insights with one slot per kind of data. A load action
 * sets its slot to Fetching, the matching answer fills it and sets Success, and a failure sets
 * Error. Slots are not divided by person, so each holds one record at a time. More employees are
 * the exception: their answer goes into the indicator slot.
 */
import { createActionGroup, createFeature, createReducer, emptyProps, on, props } from '@ngrx/store';
import {
  InsightDataState,
  type IndicatorInsights,
  type InsightCategory,
  type InsightEmployee,
  type InsightMetric,
  type TeamInsightsRecord,
  type UsageInsights,
} from './insights-api';

/**
 * Says which figures are wanted. Loading more employees repeats these fields and adds the category
 * and the range.
 */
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

/**
 * `Load failed` names its slot by a key of the state, so a single reducer case covers every slot.
 */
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

/**
 * `data` is present after a success. A failure replaces the whole slot and so removes it.
 */
export interface InsightData<Data> {
  dataState: InsightDataState;
  data?: Data;
}

export interface InsightsState {
  usage: InsightData<UsageInsights>;
  /** For the page of a team. */
  detail: InsightData<TeamInsightsRecord>;
  /** For the page of one employee. */
  summary: InsightData<TeamInsightsRecord>;
  indicator: InsightData<IndicatorInsights>;
  /**
   * Typed with never because it only tracks the request. The employees themselves are appended to
   * the groups in `indicator`.
   */
  moreEmployees: InsightData<never>;
}

/**
 * Shared by all slots, which works because the reducer replaces slots and does not change them in
 * place.
 */
const INITIAL = { dataState: InsightDataState.Initial };
/** Holds no data: what was there may be another person's. */
const FETCHING = { dataState: InsightDataState.Fetching };
const loaded = <Data>(data: Data): InsightData<Data> => ({ dataState: InsightDataState.Success, data });

/**
 * Loading usage is spread over the old slot, so earlier figures remain during a reload; they
 * belong to no particular person. The other slots are replaced and lose their data at once.
 * Loading an indicator also resets `moreEmployees`, whose state belonged to the previous list.
 */
export const insightsFeature = createFeature({
  name: 'insights',
  reducer: createReducer<InsightsState>(
    { usage: INITIAL, detail: INITIAL, summary: INITIAL, indicator: INITIAL, moreEmployees: INITIAL },
    on(InsightsActions.loadUsage, state => ({ ...state, usage: { ...state.usage, ...FETCHING } })),
    on(InsightsActions.loadDetail, state => ({ ...state, detail: FETCHING })),
    on(InsightsActions.loadSummary, state => ({ ...state, summary: FETCHING })),
    on(InsightsActions.loadIndicator, state => ({ ...state, indicator: FETCHING, moreEmployees: INITIAL })),
    on(InsightsActions.loadMoreEmployees, state => ({ ...state, moreEmployees: FETCHING })),
    on(InsightsApiActions.usageLoaded, (state, { usage }) => ({ ...state, usage: loaded(usage) })),
    on(InsightsApiActions.detailLoaded, (state, { detail }) => ({ ...state, detail: loaded(detail) })),
    on(InsightsApiActions.summaryLoaded, (state, { summary }) => ({ ...state, summary: loaded(summary) })),
    on(InsightsApiActions.indicatorLoaded, (state, { indicator }) => ({ ...state, indicator: loaded(indicator) })),
    on(InsightsApiActions.moreEmployeesLoaded, (state, { indicator, category, employees }) => {
      const shown = state.indicator.data;
      // Without a loaded indicator, or with another one on show, the answer has no list to join.
      // Returning the same state object also keeps selectors from emitting.
      if (shown?.metric !== indicator) return state;
      // Only the group of the requested category grows: two employees on show and three arriving
      // make five, with the new ones last. `total` stays as it was, and the other groups keep
      // their identity.
      const categories = shown.categories.map(group =>
        group.category === category ? { ...group, employees: [...group.employees, ...employees] } : group,
      );
      return { ...state, indicator: loaded({ ...shown, categories }), moreEmployees: INITIAL };
    }),
    on(InsightsApiActions.loadFailed, (state, { part }) => ({
      ...state,
      [part]: { dataState: InsightDataState.Error },
    })),
  ),
});
