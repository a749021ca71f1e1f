export * from './auth-constants';
export * from './auth-data.service';
export { authFeature, type AuthState, type LocalAuthSettings } from './auth.reducer';
export * from './provide-auth';
