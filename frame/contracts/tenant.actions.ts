import { createAction } from '@ngrx/store';
import { withPayload } from './action-payload';
import type { TenantLookupErrorType } from './tenant-lookup-error-type';
import type { TmsTenant } from './tms-tenant';

/** `companyAccessCode` is always the entry as typed, prefix included. */
export const LoadTenant = createAction('[Tenant] Load Tenant', withPayload<{ companyAccessCode: string }>());
export const LoadTenantSuccess = createAction(
  '[Tenant] Load Tenant Success',
  withPayload<{
    tmsTenant: TmsTenant;
    companyAccessCode: string;
    /** Milliseconds since the epoch. */
    timestamp: number;
    /** Only when restored from the shell: whether the company has the workforce product, too. */
    tovquists?: boolean;
  }>(),
);
/** The user has entered this company. Not dispatched when it is restored from the shell. */
export const TenantAssociated = createAction(
  '[Tenant] Tenant Associated',
  withPayload<{ tmsTenant: TmsTenant; companyAccessCode: string }>(),
);
export const LoadTenantFail = createAction(
  '[Tenant] Load Tenant Fail',
  withPayload<{ companyAccessCode: string; errorType: TenantLookupErrorType }>(),
);
export const TenantLoadAborted = createAction('[Tenant] Tenant Load Aborted');
/** Uses the company that is stored in the shell. */
export const LoadCurrentTenantLumeno = createAction('[Tenant] Load Current Tenant Lumeno');
export const TenantUpserted = createAction('[Tenant] Tenant Upserted');
export const ClearTenant = createAction('[Tenant] Clear Tenant');

export const CompanyUrlEntered = createAction('[Tenant] Company Url Entered', withPayload<{ vanityUrl: string }>());
/** The phone knows the company, but the user must sign in to it again or enter another one. */
export const CompanyAddressKnown = createAction('[Tenant] Company Address Known', withPayload<{ vanityUrl: string }>());
/** The company has only the workforce product, and is known by its address. */
export const SetVelquistTenant = createAction(
  '[Tenant] Set Velquist Tenant',
  withPayload<{ velquistTenant: { vanityUrl: string } }>(),
);
