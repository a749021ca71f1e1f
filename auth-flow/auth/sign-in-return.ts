/** Parameters with which an identity server returns to the app. */
const RETURNED = ['code', 'iss', 'state', 'session_state', 'error', 'error_description', 'error_uri'];

/** Name of the window in which a signed-in user confirms who he is. */
export const REAUTHENTICATION_WINDOW = 'tov-reauthentication';

/** What that window tells the page that opened it. */
export interface ReauthenticationReturned {
  kind: 'reauthenticationReturned';
  address: string;
}

/**
 * Identity servers cannot return to an address behind a "#", where the app's routes are. Call this before the app
 * starts: it moves a return from the page's address to the route that handles it, so that no code stays in the address.
 * Gives false when the page has nothing else to do: it was only the window of a re-authentication.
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
  // Only the AuthN service is asked with a state.
  const route = returned.has('state') ? 'authn-callback' : 'oauth-callback';
  address.hash = `/${route}?${returned}`;
  page.history.replaceState(page.history.state, '', address);
  return true;
}
