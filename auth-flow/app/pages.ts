import type { PageRegistryEntry } from '@frame/contracts';
import { authNCallbackPage } from '@frame/navigation';
import { AuthFlowRoute } from '../login/auth-flow-route';

const page = (id: string, route: AuthFlowRoute): PageRegistryEntry => ({ id, route, featureFlags: null, label: null });

/** The pages that this app navigates to by id. They have the same ids in the product app. */
export const signInPages: readonly PageRegistryEntry[] = [
  page('HomePage', AuthFlowRoute.Home),
  page('LoginPage', AuthFlowRoute.Login),
  page('OauthCallbackPage', AuthFlowRoute.OAuthCallback),
  authNCallbackPage,
];
