import { createFeature, createReducer, on } from '@ngrx/store';
import type { UserAuthToken } from '@shell/common/client';
import type { DeviceInfo, StoredTenant } from '@shell/common/types';
import { ToviraHandlerActions } from './tovira-handler.actions';

interface ToviraHandlerState {
  /** The company as the shell keeps it. */
  tenant: StoredTenant | null;
  /** What the access token says about the user. */
  profile: UserAuthToken | null;
  device: DeviceInfo | null;
  companyInfo: unknown;
}

const initialState: ToviraHandlerState = { tenant: null, profile: null, device: null, companyInfo: null };

export const toviraHandlerFeature = createFeature({
  name: 'toviraHandler',
  reducer: createReducer(
    initialState,
    on(ToviraHandlerActions.tenantChanged, (state, { tenant }) => ({ ...state, tenant })),
    on(ToviraHandlerActions.setProfile, (state, { profile }) => ({ ...state, profile })),
    on(ToviraHandlerActions.setDevice, (state, { device }) => ({ ...state, device })),
    on(ToviraHandlerActions.setCompanyInfo, (state, { companyInfo }) => ({ ...state, companyInfo })),
  ),
});
