/** Where the sign-in app's pages are, behind the "#" of its address. */
export const AuthFlowRoute = {
  OAuthCallback: 'oauth-callback',
  AuthNCallback: 'authn-callback',
  Login: 'login',
  Context: 'context',
  Home: 'home',
  PostLogon: 'post-logon',
} as const;
export type AuthFlowRoute = (typeof AuthFlowRoute)[keyof typeof AuthFlowRoute];
