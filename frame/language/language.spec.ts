/*
 * Runs the language code as a whole against a fake HTTP server: effects, loader, translation
 * service, pipe and parser. Each test calls `setup`, then emits a user locale, which makes the
 * effects request a language file, and answers that request by hand. Tests about retries use fake
 * timers and move the clock to the next request.
 */
import { formatDate } from '@angular/common';
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { Component, importProvidersFrom, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { assetBaseUrl$, environment, userLocaleCode$ } from '@frame/contracts/injection-tokens';
import { LoggerService } from '@frame/contracts/logger';
import { navIsReady$ } from '@frame/navigation/nav-is-ready';
import { provideEffects } from '@ngrx/effects';
import { provideStore } from '@ngrx/store';
import { BehaviorSubject, of, type Observable } from 'rxjs';
import { BracePlaceholderParser } from './brace-placeholder-parser';
import { registerFormatData } from './format-data';
import { I18nModule } from './i18n.module';
import { LanguageService } from './language.service';
import { LocalizationEffects } from './localization.effects';
import { WebTranslateLoader } from './translate-loaders';
import { TranslatePipe } from './translate.pipe';
import { englishTexts } from './translation-table';
import { TranslationService } from './translation.service';

/**
 * The base "app/" from `setup` followed by the loader's own path.
 */
const FRENCH = 'app/assets/translations/fr.json';

/**
 * `setup` replaces these three for each test.
 */
let locale: BehaviorSubject<string | null>;
let server: HttpTestingController;
let translation: TranslationService;

/**
 * Starts the app's language code with English texts only. Nothing is requested yet, because the
 * effects wait for a locale.
 */
function setup(production = true) {
  locale = new BehaviorSubject<string | null>(null);
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      provideStore(),
      provideEffects(LocalizationEffects),
      importProvidersFrom(I18nModule.forRoot({ loader: WebTranslateLoader })),
      { provide: environment, useValue: { production } },
      { provide: LoggerService, useValue: { debug: vi.fn(), warn: vi.fn() } },
      { provide: assetBaseUrl$, useValue: of('', 'app/') },
      { provide: userLocaleCode$, useValue: locale },
      {
        provide: englishTexts,
        useValue: { 'mobile.ok': 'OK', 'mobile.ok.long': 'All right', 'mobile.past.days': '{n} days ago' },
      },
    ],
  });
  server = TestBed.inject(HttpTestingController);
  translation = TestBed.inject(TranslationService);
  // The effects ignore a locale until navigation is ready, so from here on `locale.next` alone
  // starts loading.
  TestBed.inject(navIsReady$).next(true);
}

/**
 * The returned array keeps growing as the stream emits, so a test can act first and compare later.
 */
function follow<T>(stream: Observable<T>): T[] {
  const given: T[] = [];
  stream.subscribe(value => given.push(value));
  return given;
}

test('texts are English until the user’s language is loaded, or if it lacks a text', () => {
  setup();
  const ok = follow(translation.get('mobile.ok'));
  const days = follow(translation.get('mobile.past.days', { n: 2 }));
  // The built-in texts are set before the default language, so English needs no request.
  server.verify();
  locale.next('fr');
  server.expectOne(FRENCH).flush({ 'mobile.ok': 'D’accord' });
  expect(ok).toEqual(['OK', 'D’accord']);
  // French lacks this key, so the English text comes again, and the stream drops the repetition.
  expect(days).toEqual(['2 days ago']);
  expect(translation.instant('mobile.ok.long')).toBe('All right');
  expect(document.documentElement.lang).toBe('fr');

  // English texts that arrive later do not replace French ones on screen.
  translation.setLocale('en-US', { 'mobile.ok': 'Okay' });
  // The change makes `get` look up its text again, but the result is still the French one and
  // isn't emitted twice.
  expect(ok).toEqual(['OK', 'D’accord']);
});

// A 503 is retried within the loader, so no English file is requested in between.
test('a language file that failed to load is requested again', () => {
  vi.useFakeTimers();
  setup();
  locale.next('fr');
  server.expectOne(FRENCH).flush(null, { status: 503, statusText: 'Unavailable' });
  // The first retry must be due within this second.
  vi.advanceTimersByTime(1000);
  server.expectOne(FRENCH).flush({ 'mobile.ok': 'D’accord' });
  expect(translation.instant('mobile.ok')).toBe('D’accord');
  vi.useRealTimers();
});

// Unlike a 503, a 404 makes the loader turn to the English file at once. Here that fails, too, and
// later tries come from the effects.
test('an app that had to start in English changes to the user’s language once its file can be loaded', () => {
  vi.useFakeTimers();
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  setup();
  locale.next('fr');
  const ok = follow(translation.get('mobile.ok'));
  // The order matters: the English file is requested only once the French one has failed.
  for (const path of [FRENCH, '/assets/translations/en.json']) {
    server.expectOne(path).flush(null, { status: 404, statusText: 'Not found' });
  }
  vi.advanceTimersByTime(5000);
  // This try goes through `reload`, because the loader has noted French as being in English and
  // `use` wouldn't load it again.
  server.expectOne(FRENCH).flush(null, { status: 404, statusText: 'Not found' });
  // English texts now stand in for French. That still counts as a failure, so another try must
  // follow.
  server.expectOne('/assets/translations/en.json').flush({ 'mobile.ok': 'OK' });
  vi.advanceTimersByTime(60_000);
  server.expectOne(FRENCH).flush({ 'mobile.ok': 'D’accord' });
  expect(ok).toEqual(['OK', 'D’accord']);
  vi.advanceTimersByTime(60_000);
  // After a success the effects stop trying: another minute brings no request.
  server.verify();
  vi.useRealTimers();
});

// The error is caught inside `load`. If it reached the outer stream, the effect would not simply
// go on to the next locale.
test('if a language can’t be loaded, the app still works and can load the next one', () => {
  setup();
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  locale.next('fr');
  server.expectOne(FRENCH).flush(null, { status: 404, statusText: 'Not found' });
  server.expectOne('/assets/translations/en.json').flush(null, { status: 404, statusText: 'Not found' });
  expect(translation.instant('mobile.ok')).toBe('OK');
  // A new locale also cancels the waiting retry for French.
  locale.next('de');
  server.expectOne('app/assets/translations/de.json').flush({ 'mobile.ok': 'In Ordnung' });
  expect(translation.instant('mobile.ok')).toBe('In Ordnung');
});

// The last segment is shown only in production, and never for keys that begin with "VAQ." in upper
// or lower case.
test.each([
  [true, 'mobile.pay.total', 'total'],
  [true, 'VAQ.ta.total', 'VAQ.ta.total'],
  [false, 'mobile.pay.total', 'mobile.pay.total'],
])('with production %s a key without a text, %s, shows as "%s" until a table brings it', (production, key, shown) => {
  setup(production);
  const text = follow(translation.get(key));
  // `instant` returns the whole key even in production; only the stream, like `shownText`, gives
  // the fallback.
  expect(translation.instant(key)).toBe(key);
  translation.setLocale('en-US', { [key]: 'Total' });
  expect(text).toEqual([shown, 'Total']);
});

// Each step changes one input: first the parameter, which makes the pipe look up anew, then the
// language, which reaches it through a signal.
test('the pipe updates with key, parameters and language', async () => {
  @Component({ imports: [TranslatePipe], template: `{{ 'mobile.past.days' | translate: { n: days() } }}` })
  class Host {
    readonly days = signal(2);
  }
  setup();
  const host = TestBed.createComponent(Host);
  await host.whenStable();
  expect(host.nativeElement.textContent).toBe('2 days ago');
  host.componentInstance.days.set(3);
  await host.whenStable();
  expect(host.nativeElement.textContent).toBe('3 days ago');
  locale.next('fr');
  server.expectOne(FRENCH).flush({ 'mobile.past.days': 'il y a {n} jours' });
  await host.whenStable();
  expect(host.nativeElement.textContent).toBe('il y a 3 jours');
});

// Without a value, "{n}" is shown as "{{n}}". In the last case, the inserted "{job}" must not be
// taken for a placeholder.
test.each([
  ['{n} days ago', { n: 3 }, '3 days ago'],
  ['{n} days ago', undefined, '{{n}} days ago'],
  ['{{ errorCount }} errors found', { errorCount: 2 }, '2 errors found'],
  ['{{ errorCount }} errors found', undefined, '{{ errorCount }} errors found'],
  ['{{ job}} by {name}', { name: '{job} $&' }, '{{ job}} by {job} $&'],
])('the text "%s" with %o gives "%s"', (text, params, expected) => {
  setup();
  expect(TestBed.inject(BracePlaceholderParser).interpolate(text, params)).toBe(expected);
});

// Covers each way to a code: exact, alias, first part and default. "FR-CA" fails because case
// counts, "constructor" because only own properties do.
test.each([
  ['fr', 'fr'],
  ['ff', 'fr'],
  ['uk', 'en-GB'],
  ['fl', 'fil'],
  ['tl-PH', 'tl-PH'],
  ['en-AU', 'en'],
  ['zh-CN', 'en-US'],
  ['zh-Hant-TW', 'en-US'],
  ['FR-CA', 'en-US'],
  ['constructor', 'en-US'],
  ['', 'en-US'],
])('the language code "%s" is taken as "%s"', (code, language) => {
  setup();
  expect(TestBed.inject(LanguageService).normalizeToSupportedLanguage(code)).toBe(language);
});

// The formats are registered under the app's codes, so "da-DK" works although its data is that of
// "da". "tl-PH" uses English month names.
test('dates are formatted for every supported code', () => {
  registerFormatData();
  expect(formatDate('2024-05-01', 'MMMM', 'da-DK')).toBe('maj');
  expect(formatDate('2024-05-01', 'MMMM', 'tl-PH')).toBe('May');
});
