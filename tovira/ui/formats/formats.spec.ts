/*
 * Checks the formatting helpers and pipes, mostly with tables of inputs and expected texts. Pipes
 * without dependencies are created directly; those that need the language come from `TestBed` with
 * a stub that returns language codes unchanged. Tests that depend on the device's time zone set
 * `TZ` and restore it when they finish.
 */
import { TestBed } from '@angular/core/testing';
import { LanguageService, TranslationService } from '@frame/language';
import { BehaviorSubject } from 'rxjs';
import { HighlightPipe } from '../highlight/highlight.pipe';
import { NO_CURRENCY, PlaCurrencyPipe } from './currency.pipe';
import { DateRangePipe, PlaDatePipe } from './date.pipe';
import { addDays, countDaysInRange, isDay, isoDay } from './local-days';
import { PlaNumberPipe } from './number.pipe';
import { roundDecimal } from './round-decimal';
import { DEFAULT, WITHOUT_PICTURES, sanitizeHtml, textOfHtml } from './sanitize-html';
import { OpportunityLocationPipe, StringMaskPipe, TitleCasePipe } from './text.pipes';
import { PlaDateTimePipe, PlaDurationPipe, PlaTimePipe, PlaTimeRangePipe } from './time.pipes';

// 1.005 is stored slightly too small, so multiplying by 100 and rounding would give 1. `toBe`
// tells 0 from -0, so the last row also demands that the minus sign disappears.
test.each([
  [1.005, 1.01],
  [-1.005, -1.01],
  [1.1 * 1.15, 1.27],
  [1e-7, 0],
  [-0.001, 0],
])('%d is rounded to %d', (value, rounded) => expect(roundDecimal(value)).toBe(rounded));

// Both ends count. March 3, 2025 is a Monday, so the third row is two working weeks plus a Monday:
// 5 + 5 + 1 = 11.
test.each([
  ['2025-03-03', '2025-03-07', false, 5],
  ['2025-03-07', '2025-03-10', false, 2],
  ['2025-03-03', '2025-03-17', false, 11],
  ['2025-03-08', '2025-03-09', false, 0],
  ['2025-03-09', '2025-03-09', true, 1],
  ['2025-03-01', '2025-03-31', true, 31],
])('from %s to %s, with weekends %s, are %d days', (start, end, withWeekends, days) => {
  expect(countDaysInRange(start, end, withWeekends)).toBe(days);
});

test('a day is the one in the text, and adding days works across daylight-saving changes', () => {
  expect(isoDay('2025-03-09T00:00:00Z')).toBe('2025-03-09');
  // Summer time ends within these ten days in Europe and in America. Adding 10 times 24 hours to
  // local midnight would end at 23:00 on November 3.
  expect(isoDay(addDays('2025-10-25', 10))).toBe('2025-11-04');
});

test('only a day that exists is taken from an address', () => {
  // 2024 is a leap year, 2025 isn't: a `Date` could roll February 29 over to March 1, so the form
  // alone isn't enough. Missing zeros and an added time are refused as well.
  const texts = ['2024-02-29', '2025-02-29', '2025-2-1', '2025-02-01T08:00', 'today', null];
  expect(texts.filter(isDay)).toEqual(['2024-02-29']);
});

// Accents and case are ignored, including "ł", which Unicode doesn't decompose into "l" and a
// mark. Characters with a meaning in regular expressions or HTML count as plain text, and a blank
// keyword marks nothing.
test.each([
  ['anna an', 'Anna Hanan', true, '[Anna] Hanan'],
  ['an', 'Anna Hanan', false, '[An]na H[an][an]'],
  ['ö', 'Zoë Öberg', true, 'Zoë [Ö]berg'],
  ['conge', 'Mes congés', true, 'Mes [congé]s'],
  ['lukasz', 'Łukasz Berg', true, '[Łukasz] Berg'],
  ['(c', 'Plan (c) [x]', true, 'Plan [(c]) [x]'],
  ['.', 'No. 1', false, 'No[.] 1'],
  ['b', '<b>', false, '<[b]>'],
  [' ', '<i>x</i>', false, '<i>x</i>'],
])('"%s" is marked in "%s" (at word starts: %s)', (keyword, text, atWordStart, marked) => {
  const element = document.createElement('p');
  element.innerHTML = new HighlightPipe().transform(text, keyword, atWordStart);
  // Brackets make the marks visible in `textContent`. Unescaped tags from the text would be
  // missing there, so the comparison covers escaping too.
  element.querySelectorAll('.highlight').forEach(mark => mark.replaceWith(`[${mark.textContent}]`));
  expect(element.textContent).toBe(marked);
});

// The three asterisks don't reveal how much is hidden: here six characters in the first row. If
// head and tail cover the text (3 + 4 = 7) or one is negative, it stays as it is. A tail of 0 is a
// case of its own, as `slice(-0)` returns the whole text.
test.each([
  ['0123456789', 0, 4, '***6789'],
  ['0123456', 3, 4, '0123456'],
  ['0123456', 2, 0, '01***'],
  ['0123456', -1, 2, '0123456'],
])('%s with head %d and tail %d is masked as %s', (text, head, tail, masked) => {
  expect(new StringMaskPipe().transform(text, head, tail)).toBe(masked);
});

// A capital follows a space or a bracket, but not a hyphen or a digit.
test.each([
  ['PAID TIME off', 'Paid Time Off'],
  ['élan (SHIFT-work) 3RD', 'Élan (Shift-work) 3rd'],
  [null, ''],
])('%s has the title case %s', (text, titled) => expect(new TitleCasePipe().transform(text)).toBe(titled));

// Only the first place is written out; "(+2)" counts the others. Without places the result is
// `null`, not an empty text.
test.each([
  [[], null],
  [[{ city: 'Lyon', country: { name: 'France' } }], 'Lyon, France'],
  [[{ state: { name: 'Ohio', code: 'OH' } }, {}, {}], 'Ohio OH(+2)'],
])('the places %j read %s', (locations, text) => {
  expect(new OpportunityLocationPipe().transform({ locations })).toBe(text);
});

// A script goes together with its content, whereas a link with a refused address keeps its element
// and text. Links to other sites get a new tab and `rel`.
test.each([
  ['<p onclick="x()" style="top:0">a<script>x()</script></p>', '<p>a</p>'],
  ['<a href="javascript:x()">a</a><form><input></form>', '<a>a</a>'],
  ['<a href="https://a.example">a</a>', '<a href="https://a.example" target="_blank" rel="noopener noreferrer">a</a>'],
  ['<img src="a.png" onerror="x()"><b title="t">a</b>', '<img src="a.png"><b>a</b>'],
])('%s is sanitised to %s', (markup, safe) => expect(sanitizeHtml(markup)).toBe(safe));

// Loading a picture would tell its server that the text was opened.
test('texts of other users can’t load pictures', () =>
  expect(sanitizeHtml('<p>a<img src="https://a.example/read.png"></p>', WITHOUT_PICTURES)).toBe('<p>a</p>'));

test('links within a text are kept only for those who follow them', () => {
  const markup = '<a href="#main">a</a><p id="main">b</p>';
  expect(sanitizeHtml(markup)).toBe('<a>a</a><p>b</p>');
  // The prefix keeps ids in the text apart from those of the page. The `href` stays without it, so
  // code that follows such a link has to add it.
  const config = { ...DEFAULT, allowedAttributes: { a: ['href'], '*': ['id'] }, hasInnerLinks: true };
  expect(sanitizeHtml(markup, config)).toBe('<a href="#main">a</a><p id="user-content-main">b</p>');
});

// Plain `textContent` would run the paragraphs together as "R&Dteam".
test('in plain text, paragraphs stay separated', () =>
  expect(textOfHtml('<p>R&amp;D</p><p>team</p>')).toBe('R&D team'));

test.each([
  ['en-US', '2:05 PM', '9:00 AM – 2:05 PM', 'Mar 3, 2025, 2:05 PM', '1h 5m', 'Mar 3rd'],
  ['de-DE', '14:05', '09:00 – 14:05', '3. März 2025, 14:05', '1 Std. 5 Min.', '3. März'],
  ['fr-CA', '14 h 05', '09 h 00 – 14 h 05', '3 mars 2025, 14 h 05', '1 h 5 min', '3 mars'],
])('%s has its own short time', (language, ...texts) => {
  const languages = { getCurrentLanguage: () => language, normalizeToSupportedLanguage: (code: string) => code };
  TestBed.configureTestingModule({ providers: [{ provide: LanguageService, useValue: languages }] });
  const [start, end] = ['2025-03-03T09:00', '2025-03-03T14:05'];
  // The order matches the columns of the table. `Intl` may put narrow or non-breaking spaces into
  // its texts, so they are made plain before comparing.
  expect(
    [
      TestBed.inject(PlaTimePipe).transform(end),
      TestBed.inject(PlaTimeRangePipe).transform([start, end]),
      TestBed.inject(PlaDateTimePipe).transform(end),
      TestBed.inject(PlaDurationPipe).transform(65),
      TestBed.inject(PlaDatePipe).transform(end, 'MMM do'),
    ].map(text => text.replace(/\s/g, ' ')),
  ).toEqual(texts);
});

// The pattern decides on the 24-hour clock, the language on the leading zero.
test.each([
  ['en-US', '9:00'],
  ['de-DE', '09:00'],
  ['ms-MY', '9:00'],
])('in %s, the user’s 24-hour clock shows %s', (language, text) => {
  const languages = { getCurrentLanguage: () => language, normalizeToSupportedLanguage: (code: string) => code };
  TestBed.configureTestingModule({ providers: [{ provide: LanguageService, useValue: languages }] });
  expect(TestBed.inject(PlaTimePipe).transform('2025-03-03T09:00', null, 'H:mm')).toBe(text);
});

test('dates and amounts follow the language, and a time zone shifts instants but not days', () => {
  // Feeds both stubs, so one `next` changes the language for the pipes that ask for it and for the
  // currency's stream.
  const language = new BehaviorSubject('en-US');
  const languages = { getCurrentLanguage: () => language.value, normalizeToSupportedLanguage: (code: string) => code };
  TestBed.configureTestingModule({
    providers: [
      { provide: TranslationService, useValue: { currentLang$: language } },
      { provide: LanguageService, useValue: languages },
    ],
  });
  const dates = TestBed.inject(PlaDatePipe);
  const amounts: string[] = [];
  // Stays subscribed across the change of language, so that `amounts` collects one text for each.
  TestBed.inject(PlaCurrencyPipe)
    .transform(1234.5, 'EUR')
    .subscribe(text => amounts.push(text.replace(/\s/g, ' ')));

  // 02:00 UTC is 21:00 on the day before in Toronto. The date without a time, two lines below, is
  // no instant and keeps its day.
  expect(dates.transform('2025-03-03T02:00:00Z', null, 'America/Toronto')).toBe('Mar 2, 2025');
  // 23:00 plus 5:30 is 04:30 on the next day. The offset may lack its colon.
  expect(TestBed.inject(PlaTimePipe).transform('2025-03-03T23:00:00Z', '+0530', 'HH:mm')).toBe('04:30');
  expect(dates.transform('2025-03-03', null, 'America/Toronto')).toBe('Mar 3, 2025');
  expect(dates.transform('no date')).toBe('');
  expect(dates.transform('2025-03-03', 'EEE MMM d, yyyy')).toBe('Mon Mar 3, 2025');
  expect(TestBed.inject(DateRangePipe).transform(['2025-03-03', null])).toBe('Mar 3, 2025 –');
  expect(TestBed.inject(PlaCurrencyPipe).format(31.25, 'CAD')).toBe('$31.25');
  expect(TestBed.inject(PlaCurrencyPipe).format(31.25, NO_CURRENCY)).toBe('31.25');
  const numbers = TestBed.inject(PlaNumberPipe);
  // 0.12345 is 12.345%, and at most two decimals leave 12.35%.
  expect(numbers.transform(0.12345, '1.0-2', { style: 'percent' })).toBe('12.35%');

  language.next('de-DE');
  // The same pipe instance as before: a text it remembered in English must not be reused now.
  expect(dates.transform('2025-03-03', 'MMMM d')).toBe('3. März');
  expect(dates.transform('2025-03-03', 'EEEE, MMMM d, y')).toBe('Montag, 3. März 2025');
  expect(dates.transform('2025-03-03', 'EEE MMM d, yyyy')).toBe('Mo., 3. März 2025');
  // Day and month differ, so a wrong order would show.
  expect(dates.transform('2025-03-04', 'MM/dd/yyyy')).toBe('04.03.2025');
  expect(amounts).toEqual(['€1,234.50', '1.234,50 €']);
  expect(numbers.transform(1234.5, '1.4-4')).toBe('1.234,5000');
});

// In New York, clocks go from 2:00 to 3:00 on this day, so a local `Date` can't hold 2:30. In the
// last row, 07:30 minus five hours gives that time.
test.each([
  ['2026-03-08T02:30:00', null],
  ['2026-03-08T02:30:00Z', 'UTC'],
  ['2026-03-08T07:30:00Z', '-05:00'],
])('%s in %s is 2:30, also on a device whose clocks skip that hour', (time, timeZone) => {
  vi.stubEnv('TZ', 'America/New_York');
  onTestFinished(() => void vi.unstubAllEnvs());
  const languages = { getCurrentLanguage: () => 'en-US', normalizeToSupportedLanguage: (code: string) => code };
  TestBed.configureTestingModule({ providers: [{ provide: LanguageService, useValue: languages }] });
  expect(TestBed.inject(PlaTimePipe).transform(time, timeZone)).toBe('2:30 AM');
});

test('days are still right after the user has travelled', () => {
  const languages = { getCurrentLanguage: () => 'en-US', normalizeToSupportedLanguage: (code: string) => code };
  TestBed.configureTestingModule({ providers: [{ provide: LanguageService, useValue: languages }] });
  onTestFinished(() => void vi.unstubAllEnvs());
  vi.stubEnv('TZ', 'America/New_York');
  expect(TestBed.inject(PlaDatePipe).transform('2026-03-08')).toBe('Mar 8, 2026');
  // `Intl.DateTimeFormat` fixes its time zone when created. One kept from New York would show
  // midnight in Paris as 7 PM on March 8.
  vi.stubEnv('TZ', 'Europe/Paris');
  expect(TestBed.inject(PlaDatePipe).transform('2026-03-09')).toBe('Mar 9, 2026');
});
