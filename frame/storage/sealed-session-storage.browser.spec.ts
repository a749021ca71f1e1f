/*
 * Plays reloads and duplicated tabs with several page objects that share one session storage, the
 * real crypto and the real locks. Events sent to a page stand for its closing or return, and a new
 * storage object on a new page stands for what the browser loads next.
 */
import { SealedSessionStorage } from './sealed-session-storage';

const TOKENS = '{"accessToken":"a-secret"}';

/** A page in a tab. All pages here see the same session storage, and keep their locks until the test file ends. */
const openPage = () =>
  Object.assign(new EventTarget(), { crypto, indexedDB, navigator, sessionStorage }) as unknown as Window;

beforeEach(() => sessionStorage.clear());

test('a reloaded page finds its values, although the page before it still holds the lock', async () => {
  let page = openPage();
  await new SealedSessionStorage(page).set('tokens', TOKENS);
  // The second round shows that a page which took over the tab's id can hand it on in turn.
  for (let reloads = 0; reloads < 2; reloads++) {
    page.dispatchEvent(new Event('pagehide'));
    page = openPage();
    expect(await new SealedSessionStorage(page).get('tokens')).toBe(TOKENS);
  }
});

test.each([
  ['beside the tab', []],
  ['after the user has come back to the page', ['pagehide', 'pageshow']],
])('a copied tab can’t open the values: %s', async (_, events) => {
  const page = openPage();
  await new SealedSessionStorage(page).set('tokens', TOKENS);
  // `pagehide` marks the tab as free and `pageshow` takes the mark back. The copy therefore waits
  // for the lock, gives up after 1500 ms and takes a new id, with which decryption fails.
  for (const event of events) page.dispatchEvent(new Event(event));

  expect(await new SealedSessionStorage(openPage()).get('tokens')).toBeNull();
});

test.each([
  ['stores everything', {}, true],
  [
    'refuses to write',
    {
      sessionStorage: {
        getItem: () => null,
        removeItem: () => undefined,
        setItem: () => {
          throw new DOMException('The quota has been exceeded.', 'QuotaExceededError');
        },
      },
    },
    false,
  ],
  ['has no database for the key', { indexedDB: undefined }, false],
])('whether a reloaded page will find its values, if the browser %s', async (_, members, expected) => {
  const storage = new SealedSessionStorage(Object.assign(openPage(), members));
  expect(await storage.outlivesPage()).toBe(expected);
  expect(sessionStorage.getItem('tov.storageProbe')).toBeNull();
});
