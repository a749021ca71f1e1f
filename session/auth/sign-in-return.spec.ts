/*
 * Checks how the parameters of a returning identity server move from the query to a route, or go
 * to the window's opener, using a plain object in place of the browser's window.
 */
import { REAUTHENTICATION_WINDOW, takeSignInReturn } from './sign-in-return';

const APP = 'https://app.example/auth-flow/index.html';

/**
 * `replaceState` writes the new address back to `location.href`, where the tests read it.
 * `changes` come last, so they override the defaults.
 */
const pageAt = (href: string, changes: object = {}) => {
  const page = {
    location: { href },
    name: '',
    opener: null,
    close: vi.fn(),
    history: {
      state: null,
      replaceState: vi.fn((_state: unknown, _title: string, url: URL) => void (page.location.href = url.href)),
    },
    ...changes,
  };
  return page;
};

// A `state` selects `authn-callback`, and an old route is replaced. Other parameters such as
// `view` stay in the query. A `code` without `iss` or `state` is no sign-in return, so that
// address stays as it is.
test.each([
  ['?code=a%2Fb&iss=https%3A%2F%2Fid.example', '#/oauth-callback?code=a%2Fb&iss=https%3A%2F%2Fid.example'],
  ['?code=c&state=s&iss=i#/login', '#/authn-callback?code=c&iss=i&state=s'],
  ['?error=access_denied&view=small', '?view=small#/oauth-callback?error=access_denied'],
  ['?code=c#/home', '?code=c#/home'],
  ['#/home', '#/home'],
])('a page opened at "%s" starts at "%s"', (opened, started) => {
  const page = pageAt(APP + opened);
  expect(takeSignInReturn(page as unknown as Window)).toBe(true);
  expect(page.location.href).toBe(APP + started);
});

test('a re-authentication window passes the answer to its opener if that has the same origin, and closes', () => {
  const opener = { postMessage: vi.fn() };
  const address = `${APP}?code=c&iss=i`;
  const page = pageAt(address, { name: REAUTHENTICATION_WINDOW, opener });
  // False tells the caller that there is no app to start in this window.
  expect(takeSignInReturn(page as unknown as Window)).toBe(false);
  expect(opener.postMessage).toHaveBeenCalledWith({ kind: 'reauthenticationReturned', address }, 'https://app.example');
  expect(page.close).toHaveBeenCalled();
});
