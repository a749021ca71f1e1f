/*
 * Runs the real logger, module and store in Angular's test injector, with only the console, the
 * persistence service and the diagnostic mode replaced. The tests log through the service or
 * dispatch actions, then compare what was printed with what was handed to persistence. The mocks
 * are shared by the tests, so each test has to begin with `setup`.
 */
import { importProvidersFrom } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { AppLogLevel, LoggerService, environment } from '@frame/contracts';
import { Store, createAction, provideStore } from '@ngrx/store';
import { BehaviorSubject } from 'rxjs';
import { LoggerPersistService } from './logger-persist.service';
import { LoggerModule } from './logger.module';

const persistence = { log: vi.fn() };
const printed = {
  debug: vi.spyOn(console, 'debug').mockReturnValue(),
  info: vi.spyOn(console, 'info').mockReturnValue(),
  warn: vi.spyOn(console, 'warn').mockReturnValue(),
};
let diagnosticMode: BehaviorSubject<boolean>;

function setup(level = 'info'): LoggerService {
  // Removes the calls recorded by the previous test. The spies themselves stay in place.
  vi.clearAllMocks();
  diagnosticMode = new BehaviorSubject(false);
  TestBed.configureTestingModule({
    providers: [
      provideStore(),
      importProvidersFrom(
        LoggerModule.forRoot({ appInDiagnosticModeFactoryProvider: { useFactory: () => diagnosticMode } }),
      ),
      { provide: environment, useValue: { logging: { level } } },
      { provide: LoggerPersistService, useValue: persistence },
    ],
  });
  return TestBed.inject(LoggerService);
}

/**
 * The enum's reverse mapping turns the numeric levels back into names, which makes the expected
 * rows readable.
 */
const handedOn = () =>
  persistence.log.mock.calls.map(([{ level, message, withinLevel }]) => [AppLogLevel[level], message, withinLevel]);

test('prints messages within the level, and passes all of them on in order', () => {
  const logger = setup();
  logger.debug('a');
  logger.warn('b');
  // Lowers the level from info to trace while the logger is running. Debug message 'a' was
  // therefore outside the level, but 'c' is within it.
  diagnosticMode.next(true);
  logger.debug('c', { context: 1 });
  logger.message(AppLogLevel.trace, 'd');
  logger.message(AppLogLevel.silent, 'e');
  // Not a valid level at runtime, so 'f' is expected as debug in both lists.
  logger.message('error' as never, 'f');

  expect(printed.warn.mock.calls).toEqual([['b', '']]);
  expect(printed.debug.mock.calls).toEqual([
    ['c', { context: 1 }],
    ['f', ''],
  ]);
  expect(handedOn()).toEqual([
    ['debug', 'a', false],
    ['warn', 'b', true],
    ['debug', 'c', true],
    ['trace', 'd', true],
    ['silent', 'e', true],
    ['debug', 'f', true],
  ]);
});

test('uses info for an unknown level', () => {
  const logger = setup('loud');
  logger.debug('a');
  logger.info('b');
  expect(printed.info).toHaveBeenCalledOnce();
  expect(printed.debug).not.toHaveBeenCalled();
});

test('logs the types of the app’s actions without their data, and none of NgRx’s own', () => {
  setup();
  const store = TestBed.inject(Store);
  store.dispatch(createAction('[Auth] Tokens', (token: string) => ({ token }))('a-secret'));
  // Adding a reducer makes NgRx dispatch an action of its own, which must not appear in the log.
  store.addReducer('late', (state = 0) => state);
  expect(handedOn()).toEqual([['debug', 'action [Auth] Tokens', false]]);
  expect(persistence.log.mock.calls[0]![0].options).toBeUndefined();
});
