import {
  TenantActions,
  TmsServiceCode,
  tenantServiceUrl,
  type TenantLookupErrorType,
  type TmsTenant,
} from '@frame/contracts';
import { getMobileGatewayUrl } from '@frame/http';
import { createFeature, createReducer, createSelector, on } from '@ngrx/store';

interface HeldTenant {
  tmsTenant: TmsTenant;
  /** The code as it was typed, prefix included. */
  companyAccessCode: string;
  /** Milliseconds since the epoch. */
  timestamp: number;
  tovquists?: boolean;
}

interface TenantLookupFailure {
  companyAccessCode: string;
  errorType: TenantLookupErrorType;
}

interface TenantState {
  /** The user's company. */
  held: HeldTenant | null;
  failure: TenantLookupFailure | null;
  /** Inside the shell: the shell has answered that there is no company. */
  isMissingInLumeno: boolean;
  isLookingUp: boolean;
  /** The company address that the shell is checking. */
  checkedUrl: string | null;
  /** The address that the company field starts with. */
  knownAddress: string | null;
  /** A company with only the workforce product, which is known by its address. */
  velquistTenant: { vanityUrl: string } | null;
}

const initialState: TenantState = {
  held: null,
  failure: null,
  isMissingInLumeno: false,
  isLookingUp: false,
  checkedUrl: null,
  knownAddress: null,
  velquistTenant: null,
};

export const tenantFeature = createFeature({
  name: 'tenant',
  reducer: createReducer(
    initialState,
    // Keep the last failure until the next result, because without one the page would hide the company field.
    on(TenantActions.LoadTenant, TenantActions.LoadCurrentTenantLumeno, state => ({ ...state, isLookingUp: true })),
    on(TenantActions.LoadTenantSuccess, (_, { payload }) => ({ ...initialState, held: payload })),
    on(TenantActions.LoadTenantFail, ({ knownAddress }, { payload }) => ({
      ...initialState,
      failure: payload,
      knownAddress,
    })),
    on(TenantActions.TenantLoadAborted, TenantActions.ClearTenant, () => ({
      ...initialState,
      isMissingInLumeno: true,
    })),
    on(TenantActions.CompanyAddressKnown, (_, { payload }) => ({
      ...initialState,
      isMissingInLumeno: true,
      knownAddress: payload.vanityUrl,
    })),
    on(TenantActions.CompanyUrlEntered, (state, { payload }) => ({ ...state, checkedUrl: payload.vanityUrl })),
    on(TenantActions.SetVelquistTenant, (_, { payload }) => ({ ...initialState, ...payload })),
  ),
  extraSelectors: ({ selectHeld, selectFailure, selectIsMissingInLumeno, selectCheckedUrl, selectVelquistTenant }) => {
    const selectTmsTenant = createSelector(selectHeld, held => held?.tmsTenant ?? null);
    return {
      selectTmsTenant,
      selectCompanyAccessCode: createSelector(selectHeld, held => held?.companyAccessCode ?? null),
      selectTenantId: createSelector(selectTmsTenant, tenant => tenant?.id ?? null),
      selectMobileGatewayUrl: createSelector(selectTmsTenant, tenant => getMobileGatewayUrl(tenant)),
      selectIdentityUrl: createSelector(selectTmsTenant, tenant => tenantServiceUrl(tenant, TmsServiceCode.identity)),
      selectIsAuthN: createSelector(selectTmsTenant, tenant => tenant?.authN === true),
      selectIsPkceAuthFlow: createSelector(selectTmsTenant, tenant => tenant?.pkceAuthFlow === true),
      /** Outside the shell: whether the company is known. Null before the first lookup. */
      selectIsValidTenant: createSelector(selectHeld, selectFailure, (held, failure) =>
        held ? true : failure ? false : null,
      ),
      /** The same inside the shell. Null until the shell has answered. */
      selectIsValidTenantLumeno: createSelector(
        selectHeld,
        selectFailure,
        selectIsMissingInLumeno,
        (held, failure, isMissing) => (held ? true : failure || isMissing ? false : null),
      ),
      selectIsCheckingUrl: createSelector(selectCheckedUrl, url => url !== null),
      selectIsVelquistTenant: createSelector(selectVelquistTenant, tenant => tenant !== null),
    };
  },
});
