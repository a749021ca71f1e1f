/*
 * Holds the page of positions that is on display, together with its loading state, its error and
 * the query it belongs to. A load empties the state and stores its query; the answer is turned
 * into numbered rows only if it carries that same query. Versions of a position are loaded
 * separately and become the `children` of its row, with `buildPositionRows` making the new rows
 * for nearly every change.
 */
import { createActionGroup, createFeature, createReducer, emptyProps, on, props } from '@ngrx/store';
import type { PositionQuery, PositionRecord, PositionRow, PositionsPage } from '../positions-api';
import { ALL_POSITIONS_TABLE_ID, POSITIONS_TABLE_ID, buildPositionRows, type PositionRowsInput } from './position-rows';
import type { RequestError } from './request-slice';

/**
 * The query object goes from the load through to its answer and is compared by identity, so it
 * must be passed on as it is. A copy with equal fields would count as another query, and its
 * answer would be ignored.
 */
interface OfQuery {
  queryInfo: PositionQuery;
}

/**
 * The two flags are meant for the request; the reducer doesn't keep them.
 */
interface ListLoad extends OfQuery {
  canEnableEffectiveDatingFeature: boolean;
  canEnableLocalizationFeature: boolean;
}

interface ListAnswer extends OfQuery {
  payload: PositionsPage<PositionRecord>;
}

interface ChildLoad extends OfQuery {
  parentPosition: PositionRow;
}

interface ChildAnswer extends ChildLoad {
  payload: PositionRecord[];
}

interface Failure {
  error: RequestError;
}

export const AllPositionsActions = createActionGroup({
  source: 'PS',
  events: {
    'Load All Positions Data': props<ListLoad>(),
    'Load All Positions Data Success': props<ListAnswer>(),
    'Load All Positions Data Fail': props<OfQuery & Failure>(),
    'Load Child Positions Data': props<ChildLoad>(),
    'Load Child Positions Data Success': props<ChildAnswer>(),
    'Load Child Positions Data Fail': props<ChildLoad & Failure>(),
    'Resetting All Positions Store State': emptyProps(),
    'Resetting child Positions Store State': props<{ payload: PositionRow }>(),
  },
});

/**
 * Numbers the rows from 1 in the order of the response: without a `structureNodeId` the second row
 * gets the key `all-positions-table-2`.
 */
const pageOf = ({ queryInfo, payload: { list, totalCount } }: ListAnswer): PositionsPage => ({
  list: buildPositionRows({
    allPositionsData: list,
    action: 'allPositionsSuccess',
    prefix: queryInfo.structureNodeId ? POSITIONS_TABLE_ID : ALL_POSITIONS_TABLE_ID,
  }),
  totalCount,
});

/**
 * Finds the row by `positionId` and not by query, so versions that arrive for a position no longer
 * listed change nothing. `totalCount` stays the same, as versions aren't counted.
 */
const withRow = (
  page: PositionsPage,
  action: PositionRowsInput['action'],
  parentPosition: PositionRow,
  childPositions?: PositionRecord[],
): PositionsPage => ({
  ...page,
  list: buildPositionRows({ allPositionsData: page.list, action, parentPosition, childPositions }),
});

/**
 * The page, the loading flag and the error are replaced together by a load, so rows of an earlier
 * query are never shown beside a newer one.
 */
interface AllPositionsState {
  allPositionsData: PositionsPage | null;
  allPositionsDataLoading: boolean;
  allPositionsDataError: RequestError | null;
  /** The last query. Responses to others are ignored. */
  queryInfo: PositionQuery | null;
}

const noPositions: AllPositionsState = {
  allPositionsData: null,
  allPositionsDataLoading: false,
  allPositionsDataError: null,
  queryInfo: null,
};

/**
 * Without a page there is no row to change, so the state is returned as it is. This covers
 * versions that arrive after a reset or during a new load.
 */
const changeRow = (state: AllPositionsState, change: (page: PositionsPage) => PositionsPage): AllPositionsState =>
  state.allPositionsData ? { ...state, allPositionsData: change(state.allPositionsData) } : state;

/** The list of positions on the open page: those of a whole structure, or of one node. */
export const allPositionsFeature = createFeature({
  name: 'all-positions',
  reducer: createReducer(
    noPositions,
    on(AllPositionsActions.resettingAllPositionsStoreState, () => noPositions),
    on(AllPositionsActions.loadAllPositionsData, (_state, { queryInfo }) => ({
      ...noPositions,
      allPositionsDataLoading: true,
      queryInfo,
    })),
    on(AllPositionsActions.loadAllPositionsDataSuccess, (state, answer) =>
      answer.queryInfo === state.queryInfo
        ? { ...noPositions, queryInfo: answer.queryInfo, allPositionsData: pageOf(answer) }
        : state,
    ),
    on(AllPositionsActions.loadAllPositionsDataFail, (state, { queryInfo, error }) =>
      queryInfo === state.queryInfo ? { ...noPositions, queryInfo, allPositionsDataError: error } : state,
    ),
    on(AllPositionsActions.loadChildPositionsData, (state, { parentPosition }) => ({
      ...changeRow(state, page => withRow(page, 'childPositions', parentPosition)),
      allPositionsDataError: null,
    })),
    on(AllPositionsActions.loadChildPositionsDataSuccess, (state, { parentPosition, payload }) =>
      changeRow(state, page => withRow(page, 'childPositionsSuccess', parentPosition, payload)),
    ),
    on(AllPositionsActions.loadChildPositionsDataFail, (state, { parentPosition, error }) => ({
      ...changeRow(state, page => withoutVersions(page, parentPosition)),
      allPositionsDataError: error,
    })),
    on(AllPositionsActions.resettingChildPositionsStoreState, (state, { payload }) =>
      changeRow(state, page => withRow(page, 'resetChildPosition', payload)),
    ),
  ),
});

/** After a failure the row has no `children`: an empty list would say that there are no versions. */
const withoutVersions = (page: PositionsPage, { positionId }: PositionRow): PositionsPage => ({
  ...page,
  list: page.list.map(row => (row.positionId === positionId ? { ...row, isLoading: false, children: undefined } : row)),
});
