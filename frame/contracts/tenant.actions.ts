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
/** A company that was looked up is now the user's; one restored from the shell was so before. */
export const TenantAssociated = createAction(
  '[Tenant] Tenant Associated',
  withPayload<{ tmsTenant: TmsTenant; companyAccessCode: string }>(),
);
export const LoadTenantFail = createAction(
  '[Tenant] Load Tenant Fail',
  withPayload<{ companyAccessCode: string; errorType: TenantLookupErrorType }>(),
);
export const TenantLoadAborted = createAction('[Tenant] Tenant Load Aborted');
/** Takes the company that the shell already holds. */
export const LoadCurrentTenantLumeno = createAction('[Tenant] Load Current Tenant Lumeno');
export const TenantUpserted = createAction('[Tenant] Tenant Upserted');
export const ClearTenant = createAction('[Tenant] Clear Tenant');

export const CompanyUrlEntered = createAction('[Tenant] Company Url Entered', withPayload<{ vanityUrl: string }>());
/** The phone knows the company, but the user has to sign in to it anew, or name another one. */
export const CompanyAddressKnown = createAction('[Tenant] Company Address Known', withPayload<{ vanityUrl: string }>());
/** The company has the workforce product only; it is known by its address. */
export const SetVelquistTenant = createAction(
  '[Tenant] Set Velquist Tenant',
  withPayload<{ velquistTenant: { vanityUrl: string } }>(),
);
