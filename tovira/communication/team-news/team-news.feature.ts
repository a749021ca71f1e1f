/*
 * Holds team news as plain records that carry their own loading and error values. A load action
 * marks the record of its list or entry as loading, and the matching API action ends that with
 * data or an error. Lists grow page by page, a loaded detail replaces the previous one, and a
 * single flag covers task creation. Selectors are built for one list or entry at a time.
 */
import { createActionGroup, createFeature, createReducer, createSelector, on, props } from '@ngrx/store';
import type { NewTask, TeamNewsDetail, TeamNewsPage } from './team-news-api';

/** The key of the list of the whole team; any other is an employee id. */
export const WHOLE_TEAM = 'team';

export const TeamNewsActions = createActionGroup({
  source: 'Team News',
  events: {
    'Load list': props<{ listId: string; page: number }>(),
    'Load detail': props<{ teamNewsId: string }>(),
    'Create task': props<{ teamNewsId: string; task: NewTask }>(),
  },
});

export const TeamNewsApiActions = createActionGroup({
  source: 'Team News API',
  events: {
    'List loaded': props<{ listId: string; page: number; answer: TeamNewsPage }>(),
    'List failed': props<{ listId: string; error: unknown }>(),
    'Detail loaded': props<{ teamNewsId: string; detail: TeamNewsDetail }>(),
    'Detail failed': props<{ teamNewsId: string; error: unknown }>(),
    'Task created': props<{ teamNewsId: string }>(),
    'Task failed': props<{ error: unknown }>(),
  },
});

/**
 * Part of both record types, so a list or entry can be loading and still show what it had before.
 */
interface Load {
  loading: boolean;
  error: unknown;
}

type ListRecord = Load & TeamNewsPage & { page: number };
type DetailRecord = Load & { detail?: TeamNewsDetail };

interface TeamNewsState {
  lists: Record<string, ListRecord | undefined>;
  details: Record<string, DetailRecord | undefined>;
  /**
   * One flag for the whole feature: createTask sets it, and either outcome clears it.
   */
  isCreatingTask: boolean;
}

/**
 * Serves as the record of a list that has none yet. As a single constant it gives selectors the
 * same reference each time. Page 0 means that no page has loaded.
 */
const NO_LIST: ListRecord = { items: [], hasMore: false, page: 0, loading: false, error: null };

/**
 * Later spreads win: the defaults, then the existing record, then the change. For a new list, {
 * loading: true, error: null } gives no items, page 0 and loading true.
 */
const withList = (state: TeamNewsState, id: string, change: Partial<ListRecord>): TeamNewsState => ({
  ...state,
  lists: { ...state.lists, [id]: { ...NO_LIST, ...state.lists[id], ...change } },
});
/**
 * A change without detail keeps the one already there, so an entry stays readable during a reload
 * and after a failed one.
 */
const withDetail = (state: TeamNewsState, id: string, change: DetailRecord): TeamNewsState => ({
  ...state,
  details: { ...state.details, [id]: { ...state.details[id], ...change } },
});

export const teamNewsFeature = createFeature({
  name: 'teamNews',
  reducer: createReducer<TeamNewsState>(
    { lists: {}, details: {}, isCreatingTask: false },
    on(TeamNewsActions.loadList, (state, { listId }) => withList(state, listId, { loading: true, error: null })),
    on(TeamNewsApiActions.listLoaded, (state, { listId, page, answer: { items, hasMore } }) => {
      // Page 1 starts afresh and later pages are appended. 20 items from page 1 and 5 from page 2
      // make 25; a refresh then leaves just the new page 1.
      const before = page === 1 ? [] : (state.lists[listId]?.items ?? []);
      // The error isn't mentioned because loadList has already set it to null.
      return withList(state, listId, { items: [...before, ...items], hasMore, page, loading: false });
    }),
    on(TeamNewsApiActions.listFailed, (state, { listId, error }) => withList(state, listId, { loading: false, error })),
    on(TeamNewsActions.loadDetail, (state, { teamNewsId }) =>
      withDetail(state, teamNewsId, { loading: true, error: null }),
    ),
    on(TeamNewsApiActions.detailLoaded, (state, { teamNewsId, detail }) =>
      withDetail(state, teamNewsId, { detail, loading: false, error: null }),
    ),
    on(TeamNewsApiActions.detailFailed, (state, { teamNewsId, error }) =>
      withDetail(state, teamNewsId, { loading: false, error }),
    ),
    on(TeamNewsActions.createTask, state => ({ ...state, isCreatingTask: true })),
    on(TeamNewsApiActions.taskCreated, TeamNewsApiActions.taskFailed, state => ({ ...state, isCreatingTask: false })),
  ),
});

interface DetailProps {
  teamNewsId?: string | null;
}

/**
 * Each call builds a new selector with its own memory, so a caller gains from keeping the result.
 */
export const selectTeamNewsList = (listId: string) =>
  createSelector(teamNewsFeature.selectLists, lists => lists[listId] ?? NO_LIST);

/**
 * Gives undefined for a missing id, for an entry without a record and for a state without
 * teamNews.
 */
const selectTeamNewsRecord = ({ teamNewsId }: DetailProps = {}) =>
  createSelector(
    (state: { teamNews?: TeamNewsState }) => state.teamNews?.details,
    details => (teamNewsId ? details?.[teamNewsId] : undefined),
  );
export const selectTeamNewsDetail = (props?: DetailProps) =>
  createSelector(selectTeamNewsRecord(props), record => record?.detail);
/**
 * Undefined, not false, for an entry that has no record.
 */
export const selectTeamNewsLoading = (props?: DetailProps) =>
  createSelector(selectTeamNewsRecord(props), record => record?.loading);
export const selectTeamNewsError = (props?: DetailProps) =>
  createSelector(selectTeamNewsRecord(props), record => record?.error);
