import {
  TenantActions,
  TmsServiceCode,
  tenantServiceUrl,
  type TenantLookupErrorType,
  type TmsTenant,
} from '@frame/contracts';
import { getMobileGatewayUrl } from '@frame/http';
import { createFeature, createReducer, createSelector, on } from '@ngrx/store';

export interface HeldTenant {
  tmsTenant: TmsTenant;
  /** The code as it was typed, prefix included. */
  companyAccessCode: string;
  /** Milliseconds since the epoch. */
  timestamp: number;
  tovquists?: boolean;
}

export interface TenantLookupFailure {
  companyAccessCode: string;
  errorType: TenantLookupErrorType;
}

export interface TenantState {
  /** The user's company. */
  held: HeldTenant | null;
  failure: TenantLookupFailure | null;
  /** Inside the shell: it is settled that there is no company yet. */
  isMissingInLumeno: boolean;
  isLookingUp: boolean;
  /** The company address that the shell is asking. */
  checkedUrl: string | null;
  /** The address to begin with where the user names the company. */
  knownAddress: string | null;
  /** A company that has the workforce product only, known by its address. */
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
    // The last failure stays until the outcome: without it the page would take the entry away during the next try.
    on(TenantActions.LoadTenant, TenantActions.LoadCurrentTenantLumeno, state => ({ ...state, isLookingUp: true })),
    on(TenantActions.LoadTenantSuccess, (_, { payload }) => ({ ...initialState, held: payload })),
    on(TenantActions.LoadTenantFail, (_, { payload }) => ({ ...initialState, failure: payload })),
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
      /** Whether a company is held, for an app by itself; null while none has been looked up. */
      selectIsValidTenant: createSelector(selectHeld, selectFailure, (held, failure) =>
        held ? true : failure ? false : null,
      ),
      /** The same inside the shell, where the shell's answer settles it before any lookup; null until then. */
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
