/** The routes of the sign-in app's pages, after the "#" of its address. */
export const AuthFlowRoute = {
  OAuthCallback: 'oauth-callback',
  AuthNCallback: 'authn-callback',
  Login: 'login',
  Context: 'context',
  Home: 'home',
  PostLogon: 'post-logon',
} as const;
export type AuthFlowRoute = (typeof AuthFlowRoute)[keyof typeof AuthFlowRoute];
