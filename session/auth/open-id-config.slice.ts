/*
 * Holds one discovery document, the issuer it was requested for, and the error if loading failed.
 * Each reducer case starts from the initial state instead of the previous one, so a document and
 * an error are never held together, and a new request drops the former company's document at once.
 * The extra selectors give null if the document or the field is missing.
 */
import { withPayload } from '@frame/contracts';
import { createAction, createFeature, createReducer, createSelector, on } from '@ngrx/store';

/** The fields that are read of an identity server's discovery document. */
export interface OpenIdConfig {
  /**
   * The server's answer is stored without a check of its fields, so this one and the next may be
   * missing.
   */
  issuer?: string;
  authorization_endpoint?: string;
  [field: string]: unknown;
}

export const LoadOpenIdConfig = createAction('[OpenID] Load OpenID Config', withPayload<{ issuerUri: string }>());
export const ClearOpenIdConfig = createAction('[OpenID] Clear OpenID Config');
export const LoadOpenIdConfigSuccess = createAction(
  '[OpenID] Load OpenID Config Success',
  withPayload<{ issuerUri: string; values: OpenIdConfig }>(),
);
/**
 * Carries the issuer so that it stays in the state beside the error. A new attempt needs a clear
 * or another issuer first.
 */
export const LoadOpenIdConfigFailure = createAction(
  '[OpenID] Load OpenID Config Failure',
  withPayload<{ issuerUri: string; error: unknown }>(),
);

export interface OpenIdConfigState {
  /** Whose document was requested last. It isn't requested again, even if it couldn't be loaded. */
  issuerUri: string | null;
  values: OpenIdConfig | null;
  error: unknown;
}

const initialState: OpenIdConfigState = { issuerUri: null, values: null, error: null };

export const openIdConfigFeature = createFeature({
  name: 'openIdConfig',
  reducer: createReducer(
    initialState,
    on(LoadOpenIdConfig, (_, { payload: { issuerUri } }) => ({ ...initialState, issuerUri })),
    on(LoadOpenIdConfigSuccess, (_, { payload: { issuerUri, values } }) => ({ ...initialState, issuerUri, values })),
    on(LoadOpenIdConfigFailure, (_, { payload: { issuerUri, error } }) => ({ ...initialState, issuerUri, error })),
    on(ClearOpenIdConfig, () => initialState),
  ),
  extraSelectors: ({ selectValues }) => ({
    selectAuthorizationEndpoint: createSelector(selectValues, values => values?.authorization_endpoint ?? null),
    selectIssuer: createSelector(selectValues, values => values?.issuer ?? null),
  }),
});
