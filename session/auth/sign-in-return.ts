/** Parameters with which an identity server returns to the app. */
const RETURNED = ['code', 'iss', 'state', 'session_state', 'error', 'error_description', 'error_uri'];

/** Name of the window in which a signed-in user confirms their identity. */
export const REAUTHENTICATION_WINDOW = 'tov-reauthentication';

/** The message of that window to the page that has opened it. */
export interface ReauthenticationReturned {
  kind: 'reauthenticationReturned';
  address: string;
}

/**
 * Call this before the app starts. Identity servers can't return to an address with a "#", where the app's routes are,
 * so this moves their parameters from the page's address to the route that handles them.
 * Returns false if the page was only the window of a re-authentication and has nothing else to do.
 */
export function takeSignInReturn(page: Window): boolean {
  const address = new URL(page.location.href);
  const query = address.searchParams;
  if (!query.has('error') && !(query.has('code') && (query.has('iss') || query.has('state')))) return true;

  if (page.name === REAUTHENTICATION_WINDOW && page.opener) {
    const message: ReauthenticationReturned = { kind: 'reauthenticationReturned', address: address.href };
    (page.opener as Window).postMessage(message, address.origin);
    page.close();
    return false;
  }

  const returned = new URLSearchParams();
  for (const name of RETURNED) {
    const value = query.get(name);
    if (value !== null) returned.set(name, value);
    query.delete(name);
  }
  // Only requests to the AuthN service have a state.
  const route = returned.has('state') ? 'authn-callback' : 'oauth-callback';
  address.hash = `/${route}?${returned}`;
  page.history.replaceState(page.history.state, '', address);
  return true;
}
