/*
 * Runs `LoggerPersistService` with fake timers against a map as storage, a fake phone and
 * Angular's HTTP test server. Each test calls `setup`, hands over records with `log`, moves the
 * clock on, and then looks at the uploads, the map or the phone. The clock has to be faked before
 * `setup`, because the service starts its interval when it is created.
 */
import { HTTP_INTERCEPTORS, provideHttpClient, withInterceptorsFromDi } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import {
  AppLogLevel,
  accessToken$,
  apiBaseUrl$,
  environment,
  pageWindow,
  runningInLumeno,
  tenantId$,
  type LogOptions,
} from '@frame/contracts';
import { DeviceDetailsService } from '@frame/device';
import { AccessTokenInterceptor } from '@frame/http/access-token.interceptor';
import { StorageService } from '@frame/storage';
import { FakePhone } from '@shell/common/testing/fake-phone';
import { BehaviorSubject, NEVER, Subject, of } from 'rxjs';
import { appIsInDiagnosticMode$, appIsReadyToSendLogsToLoggerBackend$, loggerBackendServiceUrl$ } from './log-inputs';
import { LoggerPersistService } from './logger-persist.service';

/**
 * Repeats the service's own storage key, which isn't exported, so both have to change together.
 */
const INDEX = 'PL_INDEX_IGNORED_LOG';
const LOG_SERVICE = 'https://logs.example';

let stored: Map<string, unknown>;
let server: HttpTestingController;
let phone: FakePhone;
let diagnosticMode: BehaviorSubject<boolean>;
let ready: Subject<boolean>;
let logs: LoggerPersistService;

/**
 * Some inputs are awkward on purpose. `tenantId$` never emits, so outside the shell each record is
 * complete only after the wait of 100 ms. The address is null at first, which the service has to
 * skip. Inside the shell the device details never come, so a record that asked for them would be
 * late.
 */
function setup({ inShell = false, isReady = true } = {}) {
  stored = new Map();
  phone = new FakePhone();
  diagnosticMode = new BehaviorSubject(false);
  ready = new BehaviorSubject(isReady);
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(withInterceptorsFromDi()),
      { provide: HTTP_INTERCEPTORS, multi: true, useClass: AccessTokenInterceptor },
      { provide: apiBaseUrl$, useValue: of(`${LOG_SERVICE}/gateway`) },
      { provide: accessToken$, useValue: of({ value: 'at-1' }) },
      provideHttpClientTesting(),
      { provide: pageWindow, useValue: phone.page },
      { provide: runningInLumeno, useValue: inShell },
      { provide: environment, useValue: { appName: 'Tovira' } },
      { provide: tenantId$, useValue: NEVER },
      { provide: DeviceDetailsService, useValue: { deviceDetails: inShell ? NEVER : of({ model: 'Phone 1' }) } },
      { provide: appIsInDiagnosticMode$, useValue: diagnosticMode },
      { provide: appIsReadyToSendLogsToLoggerBackend$, useValue: ready },
      { provide: loggerBackendServiceUrl$, useValue: of(null, LOG_SERVICE) },
      {
        provide: StorageService,
        useValue: {
          get: async (key: string) => stored.get(key) ?? null,
          set: async (key: string, value: unknown) => stored.set(key, value),
          keys: async () => [...stored.keys()],
          remove: async (key: string) => stored.delete(key),
        },
      },
    ],
  });
  server = TestBed.inject(HttpTestingController);
  logs = TestBed.inject(LoggerPersistService);
}

/**
 * The service doesn't compare levels itself. It goes by `withinLevel`, so the helper sets both to
 * match.
 */
const log = (message: string, withinLevel: boolean, options?: LogOptions) =>
  logs.log({ level: withinLevel ? AppLogLevel.error : AppLogLevel.debug, message, options, withinLevel });
/** Waits for the next flush. */
const flush = () => vi.advanceTimersByTimeAsync(10_100);
/**
 * `match` also takes the requests off the server's list, so a second call returns only newer
 * uploads. Each line of a body is one record.
 */
const uploads = () =>
  server
    .match(`${LOG_SERVICE}/bulk/`)
    .map(({ request }) => (request.body as string).split('\n').map(line => JSON.parse(line)));

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('a flush uploads the records within the level in one request, and stores the others', async () => {
  setup();
  // This flush finds both lists empty and must not cause a request, or `others` below would have
  // an entry.
  await flush();
  log('first', true, { correlationId: 'r-1', context: { password: 'pw' }, error: new Error('No') });
  log('below', false);
  log('second', true);
  await flush();

  const [batch, ...others] = uploads();
  expect(others).toEqual([]);
  expect(batch).toMatchObject([
    {
      msg: 'first',
      lvl: 'ERROR',
      type: 'msg',
      app: 'Tovira',
      tenantId: null,
      device: { model: 'Phone 1' },
      correlationId: 'r-1',
    },
    { msg: 'second', log_context: {} },
  ]);
  expect(batch![0].log_context.context).not.toContain('pw');
  // `ts` is a date, which JSON writes in the same ISO form as `timestamp`. They are equal because
  // both come from one reading of the clock.
  expect(batch![0].ts).toBe(batch![0].timestamp);
  expect(batch![1]).not.toHaveProperty('correlationId');
  expect(batch![0].supportCode).toBe(batch![1].supportCode);

  const [key] = stored.get(INDEX) as string[];
  expect(stored.get(key!)).toMatchObject([{ msg: 'below', lvl: 'DEBUG' }]);
});

test('a log service on the gateway’s origin gets no access token', async () => {
  setup();
  log('first', true);
  await flush();
  expect(server.expectOne(`${LOG_SERVICE}/bulk/`).request.headers.has('Authorization')).toBe(false);
});

test('records from before the app is ready are uploaded later', async () => {
  setup({ isReady: false });
  log('early', true);
  await flush();
  expect(uploads()).toEqual([]);
  // The upload's interval starts only now, so the batch leaves 10 seconds after this call.
  ready.next(true);
  await flush();
  expect(uploads()).toMatchObject([[{ msg: 'early' }]]);
});

test('the twenty-first stored batch replaces the oldest', async () => {
  setup();
  // Each round stores one batch. The twenty-first makes the index too long, so the batch with
  // "below 1" is dropped and "below 2" becomes the oldest.
  for (let count = 1; count <= 21; count++) {
    log(`below ${count}`, false);
    await flush();
  }
  const index = stored.get(INDEX) as string[];
  expect(index).toHaveLength(20);
  expect([...stored.keys()].filter(key => key !== INDEX)).toEqual(index);
  expect(stored.get(index[0]!)).toMatchObject([{ msg: 'below 2' }]);
});

test('stored records are deleted when the user signs out', async () => {
  setup();
  log('action [Pay] Opened', false);
  await flush();
  log('action [Auth] Logout', false);
  // No time passes, so the logout record is still waiting for its details when `forgetStored` is
  // called. It has to be dropped there, while the first record is deleted from the storage.
  await vi.advanceTimersByTimeAsync(0);
  logs.forgetStored();
  await flush();
  expect([...stored.keys()]).toEqual([]);
});

test('diagnostic mode sends and deletes all stored batches, even those missing in the index', async () => {
  setup();
  log('stored', false);
  await flush();
  stored.set('PL_IGNORED_LOG_lost', [{ msg: 'lost' }]);
  log('still collected', false);
  // After 100 ms the record is complete and collected, but not yet stored. Turning on diagnostic
  // mode stores it at once, and the batches are sent 500 ms later, within the 600 ms below.
  await vi.advanceTimersByTimeAsync(100);
  diagnosticMode.next(true);
  await vi.advanceTimersByTimeAsync(600);

  expect(
    uploads()
      .flat()
      .map(({ msg }) => msg)
      .sort(),
  ).toEqual(['lost', 'still collected', 'stored']);
  expect([...stored]).toEqual([[INDEX, []]]);
});

test('inside the shell, every record is written to the shell’s log at once', async () => {
  setup({ inShell: true });
  log('below', false, { correlationId: 'r-2' });
  // Only the support code is looked up here, and it is there at once, so the record arrives
  // without any wait.
  await vi.advanceTimersByTimeAsync(0);
  expect(phone.logged).toMatchObject([{ message: 'below', level: 4, correlationCode: 'r-2', logContext: {} }]);
  await flush();
  expect(uploads()).toEqual([]);
  expect(stored.size).toBe(0);
});
