/*
 * Keeps team news lists and entries in the store, each as a loadable value under its own key.
 * Components dispatch TeamNewsActions, the effects answer with TeamNewsApiActions, and the reducer
 * puts the result under the list or news id that the action names. Creating a task has no reducer
 * case: the entry changes through the reload that taskCreated sets off.
 */
import { failed, loaded, loading, notLoaded, type Loadable } from '@frame/state/loadable';
import { createActionGroup, createFeature, createReducer, createSelector, on, props, type Action } from '@ngrx/store';
import { withEntry, type ByKey } from '@tovira/core/state/by-key';
import { noPages, withPage, type Paged } from '@tovira/core/state/paged';
import type { NewTask, TeamNews, TeamNewsDetail, TeamNewsPage } from './team-news-api';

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

/**
 * Required obliges the effect to supply items and hasMore, which the gateway may leave out, so the
 * reducer needs no defaults for them.
 */
export const TeamNewsApiActions = createActionGroup({
  source: 'Team News API',
  events: {
    'List loaded': props<{ listId: string; page: number; answer: Required<TeamNewsPage> }>(),
    'List failed': props<{ listId: string; error: unknown }>(),
    'Detail loaded': props<{ teamNewsId: string; detail: TeamNewsDetail }>(),
    'Detail failed': props<{ teamNewsId: string; error: unknown }>(),
    'Task created': props<{ write: Action; teamNewsId: string }>(),
    'Task failed': props<{ write: Action; error: unknown }>(),
  },
});

/**
 * The type admits undefined because an entry has no value before its first answer.
 */
type Detail = Loadable<TeamNewsDetail | undefined>;

interface TeamNewsState {
  lists: ByKey<Paged<TeamNews>>;
  details: ByKey<Detail>;
}

/**
 * One shared empty list, used as the starting point in withList and as the fallback in
 * selectTeamNewsList, so a list without an entry has the same reference on each read.
 */
const NO_LIST = noPages<TeamNews>();

/**
 * Takes a function, not a partial record, because loading, failed and withPage derive the new list
 * from the current one.
 */
const withList = (
  state: TeamNewsState,
  id: string,
  change: (list: Paged<TeamNews>) => Paged<TeamNews>,
): TeamNewsState => ({ ...state, lists: withEntry(state.lists, id, NO_LIST, change) });
const withDetail = (state: TeamNewsState, id: string, change: (detail: Detail) => Detail): TeamNewsState => ({
  ...state,
  details: withEntry(state.details, id, notLoaded(undefined), change),
});

/**
 * The next value is the page to ask for: page 1 with hasMore gives 2, and page 3 without it gives
 * null, which tells the list page that there is no more. isFirst marks page 1 for withPage, and
 * the callback names the id as a row's key. detailLoaded ignores the previous entry, while
 * detailFailed passes it to failed along with the error.
 */
export const teamNewsFeature = createFeature({
  name: 'teamNews',
  reducer: createReducer<TeamNewsState>(
    { lists: {}, details: {} },
    on(TeamNewsActions.loadList, (state, { listId }) => withList(state, listId, loading)),
    on(TeamNewsApiActions.listLoaded, (state, { listId, page, answer: { items, hasMore } }) =>
      withList(state, listId, list =>
        withPage(list, { rows: items, next: hasMore ? page + 1 : null, isFirst: page === 1 }, ({ id }) => id),
      ),
    ),
    on(TeamNewsApiActions.listFailed, (state, { listId, error }) =>
      withList(state, listId, list => failed(list, error)),
    ),
    on(TeamNewsActions.loadDetail, (state, { teamNewsId }) => withDetail(state, teamNewsId, loading)),
    on(TeamNewsApiActions.detailLoaded, (state, { teamNewsId, detail }) =>
      withDetail(state, teamNewsId, () => loaded(detail)),
    ),
    on(TeamNewsApiActions.detailFailed, (state, { teamNewsId, error }) =>
      withDetail(state, teamNewsId, detail => failed(detail, error)),
    ),
  ),
});

interface DetailProps {
  /**
   * May be null, as an id taken from a route or query can be missing.
   */
  teamNewsId?: string | null;
}

export const selectTeamNewsList = (listId: string) =>
  createSelector(teamNewsFeature.selectLists, lists => lists[listId] ?? NO_LIST);

/**
 * teamNews is optional in the state type, so selecting before the feature is registered gives
 * undefined and doesn't throw.
 */
const selectTeamNewsRecord = ({ teamNewsId }: DetailProps = {}) =>
  createSelector(
    (state: { teamNews?: TeamNewsState }) => state.teamNews?.details,
    details => (teamNewsId ? details?.[teamNewsId] : undefined),
  );
export const selectTeamNewsDetail = (props?: DetailProps) =>
  createSelector(selectTeamNewsRecord(props), record => record?.value);
/**
 * Undefined until the entry is first asked for, which a condition treats like false.
 */
export const selectTeamNewsLoading = (props?: DetailProps) =>
  createSelector(selectTeamNewsRecord(props), record => record?.loading);
export const selectTeamNewsError = (props?: DetailProps) =>
  createSelector(selectTeamNewsRecord(props), record => record?.error);
