/*
 * Holds the insights in the store: one entry for usage, and for everything else one entry per
 * person. A load action marks the entry as loading, and the answer or failure with the same id
 * settles it; the effects send those. The selectors at the end read a single entry and give
 * `NOTHING` where none exists. Employees loaded later are merged into the indicator entry, so
 * `moreEmployees` only tells how that request is going.
 */
import { failed, loaded, loading, notLoaded, type Loadable } from '@frame/state/loadable';
import { createActionGroup, createFeature, createReducer, createSelector, emptyProps, on, props } from '@ngrx/store';
import type { ByKey } from '@tovira/core/state/by-key';
import type {
  IndicatorInsights,
  InsightCategory,
  InsightEmployee,
  InsightMetric,
  TeamInsightsRecord,
  UsageInsights,
} from './insights-api';

/**
 * `id` picks the entry, while `indicator` and `direct` together form the `query` by which the
 * reducer tells a reload from a new choice.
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
 * Answers about a person carry the id because requests for several people can run at once and
 * finish in any order.
 */
export const InsightsApiActions = createActionGroup({
  source: 'Insights API',
  events: {
    'Usage loaded': props<{ usage: UsageInsights }>(),
    'Detail loaded': props<{ id: string; detail: TeamInsightsRecord }>(),
    'Summary loaded': props<{ id: string; summary: TeamInsightsRecord }>(),
    'Indicator loaded': props<{ id: string; indicator: IndicatorInsights }>(),
    'More employees loaded': props<{
      id: string;
      indicator: InsightMetric;
      category: InsightCategory;
      employees: InsightEmployee[];
    }>(),
    'Usage failed': props<{ error: unknown }>(),
    'Load failed': props<{ part: 'detail' | 'summary' | 'indicator' | 'moreEmployees'; id: string; error: unknown }>(),
  },
});

/**
 * The value is undefined until a first answer has arrived, so readers have to allow for that.
 */
type Answer<T> = Loadable<T | undefined>;

interface InsightsState {
  usage: Answer<UsageInsights>;
  /** The rest is kept by the person's id, because Ionic keeps one person's page below that of the next. */
  /** For the page of a team. */
  detail: ByKey<Answer<TeamInsightsRecord>>;
  /** For the page of one employee. */
  summary: ByKey<Answer<TeamInsightsRecord>>;
  /**
   * `query` records which choice the value belongs to. Cases that store a new value spread the old
   * entry first, so that it is not lost.
   */
  indicator: ByKey<Answer<IndicatorInsights> & { query?: string }>;
  /** They join those in `indicator`. */
  moreEmployees: ByKey<Answer<never>>;
}

/**
 * One shared object for every entry that does not exist yet.
 */
const NOTHING = notLoaded(undefined);

/**
 * Reloading usage, a detail or a summary hands the previous entry to `loading`, or `NOTHING` the
 * first time. Each case copies the map and replaces one id, so the entries of other people keep
 * their identity.
 */
export const insightsFeature = createFeature({
  name: 'insights',
  reducer: createReducer<InsightsState>(
    { usage: NOTHING, detail: {}, summary: {}, indicator: {}, moreEmployees: {} },
    on(InsightsActions.loadUsage, state => ({ ...state, usage: loading(state.usage) })),
    on(InsightsApiActions.usageLoaded, (state, { usage }) => ({ ...state, usage: loaded(usage) })),
    on(InsightsApiActions.usageFailed, (state, { error }) => ({ ...state, usage: failed(state.usage, error) })),

    on(InsightsActions.loadDetail, (state, { id }) => ({
      ...state,
      detail: { ...state.detail, [id]: loading(state.detail[id] ?? NOTHING) },
    })),
    on(InsightsActions.loadSummary, (state, { id }) => ({
      ...state,
      summary: { ...state.summary, [id]: loading(state.summary[id] ?? NOTHING) },
    })),
    on(InsightsActions.loadIndicator, (state, { id, indicator, direct }) => {
      // For example "payMedian true". If the query is unchanged, the old entry is handed to
      // `loading`; otherwise it starts from `NOTHING`, so that one indicator's figures are not
      // shown under another's name.
      const [old, query] = [state.indicator[id], `${indicator} ${direct}`];
      // Resetting `moreEmployees` goes together with the effect that ends its request on this
      // action: the ended request sends no answer, so nothing else would clear the loading state.
      return {
        ...state,
        indicator: { ...state.indicator, [id]: { ...loading(old?.query === query ? old : NOTHING), query } },
        moreEmployees: { ...state.moreEmployees, [id]: NOTHING },
      };
    }),
    on(InsightsActions.loadMoreEmployees, (state, { id }) => ({
      ...state,
      moreEmployees: { ...state.moreEmployees, [id]: loading(NOTHING) },
    })),
    on(InsightsApiActions.detailLoaded, (state, { id, detail }) => ({
      ...state,
      detail: { ...state.detail, [id]: loaded(detail) },
    })),
    on(InsightsApiActions.summaryLoaded, (state, { id, summary }) => ({
      ...state,
      summary: { ...state.summary, [id]: loaded(summary) },
    })),
    on(InsightsApiActions.indicatorLoaded, (state, { id, indicator }) => ({
      ...state,
      indicator: { ...state.indicator, [id]: { ...state.indicator[id], ...loaded(indicator) } },
    })),
    on(InsightsApiActions.moreEmployeesLoaded, (state, { id, indicator, category, employees }) => {
      const shown = state.indicator[id]?.value;
      // Without a value `shown` is undefined, which differs from any indicator, so this check
      // covers a missing entry as well as another metric.
      if (shown?.metric !== indicator) return state;
      // The new employees go to the end of the requested category: five on show and five arriving
      // make ten. `total` is left alone, and other groups are passed on unchanged.
      const categories = shown.categories.map(group =>
        group.category === category ? { ...group, employees: [...group.employees, ...employees] } : group,
      );
      // The old entry is spread first to keep its `query`, without which the next load of the same
      // choice would look like a new one. The request is finished, so its own entry goes back to
      // `NOTHING`.
      return {
        ...state,
        indicator: { ...state.indicator, [id]: { ...state.indicator[id], ...loaded({ ...shown, categories }) } },
        moreEmployees: { ...state.moreEmployees, [id]: NOTHING },
      };
    }),
    on(InsightsApiActions.loadFailed, (state, { part, id, error }) => ({
      ...state,
      [part]: { ...state[part], [id]: failed(state[part][id] ?? NOTHING, error) },
    })),
  ),
});

const { selectDetail, selectSummary, selectIndicator, selectMoreEmployees } = insightsFeature;
/**
 * Returns the same `NOTHING` each time for an unknown id, so a change to another person's entry
 * does not look like a change here.
 */
const entryOf = <Entry>(entries: ByKey<Answer<Entry>>, id: string): Answer<Entry> => entries[id] ?? NOTHING;

/**
 * Each call creates a selector with its own memory for one id. Call it once and keep the result,
 * as the employee page does in a field; a new selector on each read would remember nothing.
 */
export const selectDetailOf = (id: string) => createSelector(selectDetail, details => entryOf(details, id));
export const selectSummaryOf = (id: string) => createSelector(selectSummary, summaries => entryOf(summaries, id));
export const selectIndicatorOf = (id: string) => createSelector(selectIndicator, shown => entryOf(shown, id));
/**
 * Tells only how the request is going. The employees are found through `selectIndicatorOf`.
 */
export const selectMoreEmployeesOf = (id: string) => createSelector(selectMoreEmployees, more => entryOf(more, id));
