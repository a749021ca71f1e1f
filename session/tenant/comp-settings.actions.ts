/*
 * Defines the actions through which the effects and the reducer of the company's settings exchange
 * data. A load action names the company, and its success or fail action carries the same tenantId,
 * which the reducer keeps as the owner of the data. A clear action removes that owner again, so
 * that the effects can load anew.
 */
import { withPayload } from '@frame/contracts';
import { createAction } from '@ngrx/store';

/** The company's settings that can be read before the sign-in. */
export interface PreLoginCompSettings {
  /** Whether the company allows the mobile app. */
  mobileAppEnabled?: boolean;
  /** Whether the company allows the app inside the shell. */
  oneMobileAppEnabled?: boolean;
  realmClientId?: string;
  [field: string]: unknown;
}

export const loadCompSettings = createAction(
  '[Company Settings] Load Comp Settings',
  withPayload<{ tenantId: string }>(),
);
/**
 * The value can also be the service's defaults, because a failed request to the server is turned
 * into them.
 */
export const loadCompSettingsSuccess = createAction(
  '[Company Settings] Load Comp Settings Success',
  withPayload<{ tenantId: string; value: PreLoginCompSettings }>(),
);
export const loadCompSettingsFail = createAction(
  '[Company Settings] Load Comp Settings Fail',
  withPayload<{ tenantId: string; error: unknown }>(),
);
/** Also clears the company information. */
export const clearCompSettings = createAction('[Company Settings] Clear Comp Settings');

export const loadUnifiedCompanyInfo = createAction(
  '[Company Settings] Load Unified Company Info',
  withPayload<{ tenantId: string }>(),
);
export const loadUnifiedCompanyInfoSuccess = createAction(
  '[Company Settings] Load Unified Company Info Success',
  withPayload<{ tenantId: string; response: unknown }>(),
);
export const loadUnifiedCompanyInfoFail = createAction(
  '[Company Settings] Load Unified Company Info Fail',
  withPayload<{ tenantId: string; error: unknown }>(),
);
/**
 * Leaves the settings in place, unlike clearCompSettings.
 */
export const clearUnifiedCompanyInfo = createAction('[Company Settings] Clear Unified Company Info');

export const mobileAppDisabled = createAction('[Company Settings] Mobile App Disabled');
/**
 * Comes together with ClearTenant, once the user has closed the alert.
 */
export const mobileAppDisabledAlertClosed = createAction('[Company Settings] Mobile App Disabled Alert Closed');
