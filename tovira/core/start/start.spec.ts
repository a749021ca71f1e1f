/*
 * Checks both outcomes of a start: the report of a failed one and the loading of the
 * configuration. The first test replaces the request's `open` and `send` with recorders, so
 * nothing goes over the network, and parses the recorded JSON. The second builds a new injector
 * for each start and answers the configuration request by hand.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { ApplicationInitStatus, importProvidersFrom } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { AppConfigModule } from './app-config.module';
import { AppConfigService } from './app-config.service';
import { reportStartFailure } from './start-failure';

/**
 * A value that contains itself makes `JSON.stringify` throw, so the report falls back on
 * `String(error)`, which gives "[object Object]".
 */
const cyclic: Record<string, unknown> = {};
cyclic['self'] = cyclic;

test.each([
  { failure: new TypeError('no such provider'), text: '"message": "no such provider"' },
  { failure: { status: 404, url: 'assets/config/app.config.json' }, text: '"status": 404' },
  { failure: cyclic, text: '[object Object]' },
  { failure: undefined, text: 'undefined' },
])('a failed start is reported once, with $text', ({ failure, text }) => {
  const sent: { method: string; url: string; body: string }[] = [];
  vi.spyOn(XMLHttpRequest.prototype, 'open').mockImplementation((method: string, url: string | URL) => {
    sent.push({ method, url: String(url), body: '' });
  });
  // `send` doesn't know the URL, so the body goes into the entry that `open` added last.
  vi.spyOn(XMLHttpRequest.prototype, 'send').mockImplementation(body => void (sent.at(-1)!.body = String(body)));
  vi.spyOn(console, 'error').mockReturnValue();

  reportStartFailure(failure);
  expect(sent).toHaveLength(1);
  expect(sent[0]).toMatchObject({ method: 'POST', url: expect.stringMatching(/\/bulk\/$/) });
  const record = JSON.parse(sent[0].body);
  expect(record).toMatchObject({ msg: 'Bootstrap: failed to bootstrap App!', lvl: 'error', app: 'Tovira' });
  expect(record.log_context.error).toContain(text);
  vi.restoreAllMocks();
});

test('the app starts with its configuration, and not without', async () => {
  const start = () => {
    TestBed.resetTestingModule();
    TestBed.configureTestingModule({
      providers: [provideHttpClient(), provideHttpClientTesting(), importProvidersFrom(AppConfigModule.forRoot())],
    });
    // The first `inject` creates the test module and runs its initializers, so the request is
    // already pending when `expectOne` looks for it.
    const { donePromise } = TestBed.inject(ApplicationInitStatus);
    return { donePromise, file: TestBed.inject(HttpTestingController).expectOne('assets/config/app.config.json') };
  };
  const good = start();
  good.file.flush({ privacyUrl: 'https://example.com/privacy' });
  // Until this resolves, the `config` getter throws.
  await good.donePromise;
  expect(TestBed.inject(AppConfigService).config.privacyUrl).toBe('https://example.com/privacy');

  const bad = start();
  // A 404 has to end the start at once, although `loadConfig` sets no limit on attempts.
  bad.file.flush(null, { status: 404, statusText: 'Not Found' });
  await expect(bad.donePromise).rejects.toMatchObject({ status: 404 });
});
