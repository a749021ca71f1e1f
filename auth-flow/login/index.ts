export * from './auth-flow-route';
export * from './biometrics-icon.component';
export * from './guards';
export * from './local-auth-enrollment.page';
export * from './login-inputs';
export * from './login.page';
export * from './oidc-login.component';
