/*
 * Keeps three independently loaded values in the store: the user's employee number, their manager
 * access and the group linkage settings. Each has a Load action that raises its loading flag and
 * clears its error, and a Success or Fail action that lowers the flag and stores the result. The
 * reducer starts no requests itself. The selectors at the end read the state from under `settings`
 * in the PTM state.
 */
import { withPayload } from '@frame/contracts';
import { createAction, createReducer, createSelector, on } from '@ngrx/store';
import { selectPtmState } from '../../store/time.selectors';
import type { PtmGroupLinkageSettings, PtmManagerAccess } from '../ptm-api';

const withError = withPayload<{ error: unknown }>;

/**
 * Resets all three values together with their flags and errors, for instance so that nothing of
 * one user remains for the next.
 */
export const ClearPtmSettings = createAction('[PTM Settings] Clear');
export const LoadMyEmpId = createAction('[PTM Settings] Load My EmpId', withPayload<{ employeeId: string }>());
export const LoadMyEmpIdSuccess = createAction(
  '[PTM Settings] Load My EmpId Success',
  withPayload<{ empId: number }>(),
);
export const LoadMyEmpIdFail = createAction('[PTM Settings] Load My EmpId Fail', withError());
export const LoadManagerAccessSettings = createAction('[PTM Settings] Load Manager Access Settings');
/**
 * The settings are wrapped in an object because they may be undefined, which the reducer turns
 * into null.
 */
export const LoadManagerAccessSettingsSuccess = createAction(
  '[PTM Settings] Load Manager Access Settings Success',
  withPayload<{ settings: PtmManagerAccess | undefined }>(),
);
export const LoadManagerAccessSettingsFail = createAction(
  '[PTM Settings] Load Manager Access Settings Fail',
  withError(),
);
export const LoadGroupLinkageSettings = createAction('[PTM Settings] Load Group Linkage Settings');
/**
 * Here the payload is the settings object itself, and the reducer stores it as it comes.
 */
export const LoadGroupLinkageSettingsSuccess = createAction(
  '[PTM Settings] Load Group Linkage Settings Success',
  withPayload<PtmGroupLinkageSettings>(),
);
export const LoadGroupLinkageSettingsFail = createAction(
  '[PTM Settings] Load Group Linkage Settings Fail',
  withError(),
);

interface PtmSettingsState {
  /** The user's employee number in this product. */
  empId: number | null;
  /**
   * True from the Load action until its Success or Fail; the value beside it stays readable
   * meanwhile.
   */
  empIdLoading: boolean;
  empIdError: unknown;
  /** Anything but null makes the user a manager. */
  managerAccess: PtmManagerAccess | null;
  managerAccessLoading: boolean;
  managerAccessError: unknown;
  groupLinkageSettings: PtmGroupLinkageSettings | null;
  groupLinkageSettingsLoading: boolean;
  groupLinkageSettingsError: unknown;
}

const initialState: PtmSettingsState = {
  empId: null,
  empIdLoading: false,
  empIdError: null,
  managerAccess: null,
  managerAccessLoading: false,
  managerAccessError: null,
  groupLinkageSettings: null,
  groupLinkageSettingsLoading: false,
  groupLinkageSettingsError: null,
};

/**
 * The three groups of fields never touch each other, so their loads may overlap and end in any
 * order. A Fail action changes only the flag and the error: a value from an earlier load remains.
 */
export const ptmSettingsReducer = createReducer(
  initialState,
  on(ClearPtmSettings, () => initialState),
  on(LoadMyEmpId, state => ({ ...state, empIdLoading: true, empIdError: null })),
  on(LoadMyEmpIdSuccess, (state, { payload }) => ({ ...state, empIdLoading: false, empId: payload.empId })),
  on(LoadMyEmpIdFail, (state, { payload }) => ({ ...state, empIdLoading: false, empIdError: payload.error })),
  on(LoadManagerAccessSettings, state => ({ ...state, managerAccessLoading: true, managerAccessError: null })),
  on(LoadManagerAccessSettingsSuccess, (state, { payload }) => ({
    ...state,
    managerAccessLoading: false,
    managerAccess: payload.settings ?? null,
  })),
  on(LoadManagerAccessSettingsFail, (state, { payload }) => ({
    ...state,
    managerAccessLoading: false,
    managerAccessError: payload.error,
  })),
  on(LoadGroupLinkageSettings, state => ({
    ...state,
    groupLinkageSettingsLoading: true,
    groupLinkageSettingsError: null,
  })),
  on(LoadGroupLinkageSettingsSuccess, (state, { payload }) => ({
    ...state,
    groupLinkageSettingsLoading: false,
    groupLinkageSettings: payload,
  })),
  on(LoadGroupLinkageSettingsFail, (state, { payload }) => ({
    ...state,
    groupLinkageSettingsLoading: false,
    groupLinkageSettingsError: payload.error,
  })),
);

export const selectPtmSettings = createSelector(selectPtmState, ({ settings }) => settings);
export const selectManagerAccess = createSelector(selectPtmSettings, ({ managerAccess }) => managerAccess);
/**
 * Also false until the first answer arrives, so false alone doesn't prove that the user isn't a
 * manager; `managerAccessLoading` and `managerAccessError` tell these cases apart.
 */
export const selectHasManagerAccess = createSelector(selectManagerAccess, access => access !== null);
export const selectMyEmpId = createSelector(selectPtmSettings, ({ empId }) => empId);
export const selectGroupLinkageSettings = createSelector(selectPtmSettings, state => state.groupLinkageSettings);
/** Another name of `selectMyEmpId`. @public */
export { selectMyEmpId as getPtmMyEmpId };
