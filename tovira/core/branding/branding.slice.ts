/*
 * Holds the company's branding in the store, along with the state of its loading. A load action
 * marks the start, and its success or failure ends it.
 */
import { TenantActions, withPayload } from '@frame/contracts';
import { createAction, createFeature, createReducer, on } from '@ngrx/store';
import type { CustomBranding } from './branding-api';

export const LoadCustomBranding = createAction('[Custom Branding] Load');
export const LoadCustomBrandingSuccess = createAction('[Custom Branding] Load Success', withPayload<CustomBranding>());
export const LoadCustomBrandingFail = createAction('[Custom Branding] Load Fail', withPayload<unknown>());

interface BrandingState {
  /**
   * Null until a load succeeds, and also when the response has no colours.
   */
  colors: CustomBranding['colors'] | null;
  logo: CustomBranding['logo'];
  loading: boolean;
  /**
   * Starting a reload keeps the last error; a success or a cleared tenant removes it.
   */
  error: unknown;
}

/**
 * Also restored when the tenant is cleared, so the next company doesn't inherit these colours.
 */
const initialState: BrandingState = { colors: null, logo: null, loading: false, error: null };

/** The company's branding. If a reload fails, the previous branding stays. */
export const brandingFeature = createFeature({
  name: 'customBranding',
  reducer: createReducer(
    initialState,
    on(LoadCustomBranding, state => ({ ...state, loading: true })),
    on(LoadCustomBrandingSuccess, (_state, { payload }) => ({
      colors: payload?.colors ?? null,
      logo: payload?.logo ?? null,
      loading: false,
      error: null,
    })),
    on(LoadCustomBrandingFail, (state, { payload: error }) => ({ ...state, loading: false, error })),
    on(TenantActions.ClearTenant, () => initialState),
  ),
});
