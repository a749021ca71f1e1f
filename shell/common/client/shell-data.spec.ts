/*
 * Runs the real event bus, persistence service and helper together against a fake phone. A test
 * subscribes through `watch`, looks at what the phone was sent, then lets the phone answer or
 * deliver a notice and checks the collected values. Once the setup has made the bus ready,
 * requests go out during the call itself, so most steps need no waiting. Each test gets new
 * objects, but they share the test window.
 */
import type { Observable } from 'rxjs';
import type { LumenoTenant } from '../lumeno-tenant';
import { RecordingLogger } from '../testing/recording-logger';
import { FakePhone } from '../testing/fake-phone';
import { b64DecodeJSON, b64EncodeAnyJSON, b64EncodeJSON } from '../utilities';
import { EventBusService } from './event-bus.service';
import { LumenoCommonHelperService } from './lumeno-common-helper.service';
import { LumenoPersistenceService } from './lumeno-persistence.service';

let phone: FakePhone;
let logger: RecordingLogger;
let bus: EventBusService;
let persistence: LumenoPersistenceService;
let helper: LumenoCommonHelperService;

beforeEach(async () => {
  // Must come before the bus is created, so that its waiting and its timeouts run on the fake
  // clock.
  vi.useFakeTimers();
  phone = new FakePhone();
  logger = new RecordingLogger();
  // The phone's page is put onto the test window itself, so the helper below, which gets the plain
  // `window`, sees the same page as the bus.
  bus = new EventBusService(Object.assign(window, phone.page), logger, 'APP');
  bus.init();
  persistence = new LumenoPersistenceService(bus, logger);
  helper = new LumenoCommonHelperService(window, bus, persistence, logger);
  // Lets the bridge become ready. Before that, requests would be held back and `phone.lastSent`
  // would have nothing to show.
  await vi.advanceTimersByTimeAsync(200);
});
afterEach(() => vi.useRealTimers());

/** Collects the values of a stream, and how it ends. */
function watch(stream: Observable<unknown>) {
  const seen: { values: unknown[]; error?: unknown } = { values: [] };
  const subscription = stream.subscribe({
    next: value => seen.values.push(value),
    error: error => (seen.error = error),
  });
  // Returns `seen` itself and not a copy, so values and errors that arrive later are visible to
  // the test.
  return Object.assign(seen, { stop: () => subscription.unsubscribe() });
}

const tenant: LumenoTenant = {
  name: 'ACME',
  products: ['tov'],
  attributes: {
    tov: { tmsTenant: { id: '1', activationCode: 'ACME' }, companyAccessCode: 'éŁ', prod: true, homeHubUrl: '' },
  },
};

describe('the persistence service', () => {
  test('reads back what it wrote, in any script', () => {
    const written = watch(persistence.setGlobalData('greeting', { text: 'Dzień dobry 🙂' }));
    // The text that the write sent is given back as the answer to the read, which makes a full
    // round trip.
    const { value } = phone.lastSent.data as { value: string };
    phone.answer({ success: true });
    const read = watch(persistence.getGlobalData('greeting'));
    phone.answer({ success: true, value });
    // A successful write emits once, with undefined as its value.
    expect(written).toMatchObject({ values: [undefined] });
    expect(read.values).toEqual([{ text: 'Dzień dobry 🙂' }]);
  });

  test('returns the stored text itself only with `raw`', () => {
    const [raw, parsed] = [true, false].map(asText => {
      const read = watch(persistence.getGlobalData('appFCMToken', undefined, asText));
      phone.answer({ success: true, value: btoa('true') });
      return read.values;
    });
    expect(raw).toEqual(['true']);
    expect(parsed).toEqual([true]);
  });

  test('returns the default or null if nothing is stored, and fails if the value can’t be decoded', () => {
    const withDefault = watch(persistence.getUserData('a', 5));
    phone.answer({ success: true });
    const without = watch(persistence.getUserData('a'));
    phone.answer({ success: true });
    const broken = watch(persistence.getUserData('a'));
    // This is valid base64, but the decoded text `{` is not valid JSON, so the parsing fails.
    phone.answer({ success: true, value: btoa('{') });
    expect([withDefault.values, without.values]).toEqual([[5], [null]]);
    expect(broken.error).toMatchObject({ message: '[LumenoPersistenceService] getUserData(a) Error parsing data.' });
    // One request for each read: a value that can't be parsed isn't requested again.
    expect(phone.sent).toHaveLength(3);
  });

  test('reports refused writes and deletes', () => {
    const written = watch(persistence.setGlobalData('a', 1));
    phone.answer({ success: false });
    const deleted = watch(persistence.deleteGlobalData('a'));
    phone.answer({ success: false });
    // The write fails with a string, which can be matched directly, while the deletion fails with
    // an `Error`. The quote after the colon comes from the JSON around the message.
    expect(written.error).toMatch(/^\[LumenoPersistenceService] setGlobalData Error: "Non-success response: /);
    expect(deleted.error).toEqual(new Error('[LumenoPersistenceService] DeleteGlobalData (a) Non-success response'));
  });

  test('stores the tenant without a subscriber, and doesn’t change the caller’s record', () => {
    // Nobody subscribes here, and still the request must have been sent.
    persistence.upsertTenant(tenant);
    const sent = phone.lastSent.data as { attributes: string };
    expect(b64DecodeJSON(sent.attributes)).toEqual(tenant.attributes);
    expect(tenant.attributes.tov?.companyAccessCode).toBe('éŁ');

    // JSON can't hold a BigInt, so the encoding throws. The count below stays at 1 because this
    // tenant never reaches the phone.
    const unreadable = { ...tenant, attributes: { tov: 1n } } as unknown as LumenoTenant;
    expect(watch(persistence.upsertTenant(unreadable)).error).toBeDefined();
    expect(phone.sent).toHaveLength(1);
  });

  test('decodes the attributes of a tenant that has products', () => {
    const current = watch(persistence.getCurrentTenant());
    phone.answer({ success: true, value: { ...tenant, attributes: b64EncodeAnyJSON(tenant.attributes) } });
    const none = watch(persistence.getCurrentTenant());
    // Has no attributes at all, so an attempt to decode them would show up here.
    phone.answer({ success: true, value: { products: [] } });
    const failed = watch(persistence.getCurrentTenant());
    phone.answer({ success: false });
    expect(current.values).toEqual([tenant]);
    expect(none.values).toEqual([{ products: [] }]);
    expect(failed.error).toEqual(new Error('[LumenoPersistenceService] getCurrentTenant - Non-success response.'));
  });

  test('reports a user without an id as a fatal error, but still sends them', () => {
    const stored = watch(persistence.upsertUser({ tenantName: 'ACME', loginTimeMS: 1 }));
    // Sorted, so that the test doesn't depend on which of the two messages goes first; the answer
    // below picks its request by action for the same reason.
    expect(phone.sent.map(({ action }) => action).sort()).toEqual(['fatalError', 'upsertUser']);
    phone.answer(
      { success: true },
      phone.sent.find(({ action }) => action === 'upsertUser'),
    );
    expect(stored).toMatchObject({ values: [undefined] });
    expect(stored.error).toBeUndefined();
  });
});

describe('the shell data helper', () => {
  // Delivers a notice about a stored value. An undefined value stays unencoded, as when nothing is
  // stored, and `changes` comes last so that it can add or replace fields of the message.
  const notice = (key: string, value: unknown, changes = {}) =>
    phone.deliver({
      sender: 'shell',
      action: 'getUserDataSubscriptionResponse',
      data: { key, value: value === undefined ? undefined : b64EncodeJSON(value) },
      ...changes,
    });

  test('stores values so that pages and apps can read them', () => {
    // The helper subscribes on its own, so the call alone sends the request.
    helper.setUserData({ key: 'tov.profile', value: { name: 'Łucja' } });
    expect(phone.lastSent).toMatchObject({ action: 'setUserData', data: { key: 'tov.profile' } });
    expect(b64DecodeJSON((phone.lastSent.data as { value: string }).value)).toEqual({ name: 'Łucja' });
  });

  test('shares one watch between the subscribers of a key, until the last one unsubscribes', () => {
    const key = 'tov.auth.localAuthEnabled';
    const first = watch(helper.watchUserData(key));
    const request = phone.lastSent;
    notice(key, undefined);
    notice('tov.auth.localAuthSkipped', true);
    // Marked as the answer to the request that opened the watch. The bus would not pass such a
    // message to its listeners, but the helper listens to the document itself and must still emit
    // it.
    notice(key, true, { respondingTo: request.sender, requestID: request.requestID });
    const second = watch(helper.watchUserData(key));
    notice(key, false);
    // The notice for the other key is left out. The second subscriber starts with the latest
    // value, true, and doesn't get the earlier null.
    expect(first.values).toEqual([null, true, false]);
    expect(second.values).toEqual([true, false]);

    first.stop();
    second.stop();
    // Two subscribers lead to one opening request and one cancellation, sent after the second
    // `stop`.
    expect(phone.sent.map(({ action }) => action)).toEqual(['getUserDataSubscription', 'cancelUserDataSubscription']);
    // The helper keeps the watch for the key, and a new subscriber must open it in the shell
    // again.
    watch(helper.watchUserData(key));
    expect(phone.lastSent.action).toBe('getUserDataSubscription');
  });

  test('reads the user from the stored tokens, even if the access token can’t be read', () => {
    const user = watch(helper.getCurrentUserAuthToken());
    // Tokens use the URL form of base64. The characters `a?>` encode to `YT8+`, so the payload
    // contains a '-' that has to be turned back before decoding.
    const payload = btoa(JSON.stringify({ sub: 'maria?>' }))
      .replaceAll('+', '-')
      .replaceAll('/', '_');
    // Has no dot and so no payload, and there is no id token to fall back on: this notice emits
    // nothing.
    notice('tov.auth.tokens', { accessToken: { value: 'not a token' } });
    const token = { value: `e30.${payload}.sig` };
    notice('tov.auth.tokens', { accessToken: token });
    notice('tov.auth.tokens', { accessToken: { value: 'opaque' }, idToken: token });
    // Three notices give two users. The claims have no username, so `sub` takes its place.
    expect(user.values).toMatchObject([{ username: 'maria?>' }, { username: 'maria?>' }]);
  });
});
