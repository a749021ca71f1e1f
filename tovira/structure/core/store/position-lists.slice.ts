import { createActionGroup, createFeature, createReducer, emptyProps, on, props } from '@ngrx/store';
import type { PositionQuery, PositionRecord, PositionRow, PositionsPage } from '../positions-api';
import { ALL_POSITIONS_TABLE_ID, POSITIONS_TABLE_ID, buildPositionRows, type PositionRowsInput } from './position-rows';
import type { RequestError } from './request-slice';

interface OfQuery {
  queryInfo: PositionQuery;
}

export interface ListLoad extends OfQuery {
  canEnableEffectiveDatingFeature: boolean;
  canEnableLocalizationFeature: boolean;
}

/** Copies the query, because the reducers recognise the response to the last load by the identity of its query. */
export const listLoad = (query: PositionQuery, isDated: boolean, isLocalised: boolean): ListLoad => ({
  queryInfo: { ...query },
  canEnableEffectiveDatingFeature: isDated,
  canEnableLocalizationFeature: isLocalised,
});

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

export const NodePositionsActions = createActionGroup({
  source: 'PS Node',
  events: {
    'Load Positions': props<ListLoad>(),
    'Load Positions Success': props<ListAnswer>(),
    'Load Positions Fail': props<OfQuery & Failure>(),
    'Load Versions': props<ChildLoad>(),
    'Load Versions Success': props<ChildAnswer>(),
    'Load Versions Fail': props<ChildLoad & Failure>(),
    'Reset Positions': emptyProps(),
    'Collapse Row': props<{ payload: PositionRow }>(),
  },
});

const pageOf = ({ list, totalCount }: PositionsPage<PositionRecord>, prefix: string): PositionsPage => ({
  list: buildPositionRows({ allPositionsData: list, action: 'allPositionsSuccess', prefix }),
  totalCount,
});

const withRow = (
  page: PositionsPage,
  action: PositionRowsInput['action'],
  parentPosition: PositionRow,
  childPositions?: PositionRecord[],
): PositionsPage => ({
  ...page,
  list: buildPositionRows({ allPositionsData: page.list, action, parentPosition, childPositions }),
});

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

const changeRow = (state: AllPositionsState, change: (page: PositionsPage) => PositionsPage): AllPositionsState =>
  state.allPositionsData ? { ...state, allPositionsData: change(state.allPositionsData) } : state;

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
    on(AllPositionsActions.loadAllPositionsDataSuccess, (state, { queryInfo, payload }) =>
      queryInfo === state.queryInfo
        ? { ...noPositions, queryInfo, allPositionsData: pageOf(payload, ALL_POSITIONS_TABLE_ID) }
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

interface NodePositionsState {
  /** By structure node id. */
  positions: Partial<Record<string, PositionsPage>>;
  loading: boolean;
  error: RequestError | null;
  queryInfo: PositionQuery | null;
}

const noNodePositions: NodePositionsState = { positions: {}, loading: false, error: null, queryInfo: null };

function changeNodeRow(state: NodePositionsState, change: (page: PositionsPage) => PositionsPage): NodePositionsState {
  const nodeId = state.queryInfo?.structureNodeId ?? '';
  const page = state.positions[nodeId];
  return page ? { ...state, positions: { [nodeId]: change(page) } } : state;
}

export const nodePositionsFeature = createFeature({
  name: 'nodePositions',
  reducer: createReducer(
    noNodePositions,
    on(NodePositionsActions.resetPositions, () => noNodePositions),
    on(NodePositionsActions.loadPositions, (_state, { queryInfo }) => ({
      ...noNodePositions,
      loading: true,
      queryInfo,
    })),
    on(NodePositionsActions.loadPositionsSuccess, (state, { queryInfo, payload }) =>
      queryInfo === state.queryInfo
        ? {
            ...noNodePositions,
            queryInfo,
            positions: { [queryInfo.structureNodeId ?? '']: pageOf(payload, POSITIONS_TABLE_ID) },
          }
        : state,
    ),
    on(NodePositionsActions.loadPositionsFail, (state, { queryInfo, error }) =>
      queryInfo === state.queryInfo ? { ...noNodePositions, queryInfo, error } : state,
    ),
    on(NodePositionsActions.loadVersions, (state, { parentPosition }) => ({
      ...changeNodeRow(state, page => withRow(page, 'childPositions', parentPosition)),
      error: null,
    })),
    on(NodePositionsActions.loadVersionsSuccess, (state, { parentPosition, payload }) =>
      changeNodeRow(state, page => withRow(page, 'childPositionsSuccess', parentPosition, payload)),
    ),
    on(NodePositionsActions.loadVersionsFail, (state, { parentPosition, error }) => ({
      ...changeNodeRow(state, page => withoutVersions(page, parentPosition)),
      error,
    })),
    on(NodePositionsActions.collapseRow, (state, { payload }) =>
      changeNodeRow(state, page => withRow(page, 'resetChildPosition', payload)),
    ),
  ),
});
