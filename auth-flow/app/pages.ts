import type { PageRegistryEntry } from '@frame/contracts';
import { authNCallbackPage } from '@frame/navigation';
import { AuthFlowRoute } from '../login/auth-flow-route';

const page = (id: string, route: AuthFlowRoute): PageRegistryEntry => ({ id, route, featureFlags: null, label: null });

/** What this app navigates to by id: of the product's many pages it has only these, under the same ids. */
export const signInPages: readonly PageRegistryEntry[] = [
  page('HomePage', AuthFlowRoute.Home),
  page('LoginPage', AuthFlowRoute.Login),
  page('OauthCallbackPage', AuthFlowRoute.OAuthCallback),
  authNCallbackPage,
];
