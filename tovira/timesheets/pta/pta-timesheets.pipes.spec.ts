/*
 * Turns sample minutes and rates into text through the pipes and compares the results with the
 * exact strings, without rendering a component.
 */
import { TestBed } from '@angular/core/testing';
import { TranslationService } from '@frame/language';
import { PtaMinToHoursPipe, PtaTimesheetsMinutesPipe, PtaTimesheetsRatePipe } from './pta-timesheets.pipes';

test.each([
  [0, '0 hr', '0', '0:00'],
  [5, '0 hr 5 min', '0:05', '0:05'],
  [120, '2 hr', '2', '2:00'],
  [135, '2 hr 15 min', '2:15', '2:15'],
])('%i minutes read %s, %s and %s', (minutes, inWords, short, forced) => {
  TestBed.configureTestingModule({
    providers: [PtaMinToHoursPipe, { provide: TranslationService, useValue: { currentLang: 'en-US' } }],
  });
  const pipe = new PtaTimesheetsMinutesPipe();
  expect([
    TestBed.inject(PtaMinToHoursPipe).transform(minutes),
    pipe.transform({ minutes }),
    pipe.transform({ minutes }, true),
  ]).toEqual([inWords, short, forced]);
});

// 1.005 is stored slightly below its decimal value, so `toFixed(2)` alone would give 1.00; the
// third row needs the rounding before it. The last one fixes the minus sign after the currency
// symbol.
test.each([
  [1234.5, {}, '$1,234.50'],
  [1234567.5, { currencyThousandsSeparator: '.', currencyDecimalsSeparator: ',' }, '$1.234.567,50'],
  [1.005, {}, '$1.01'],
  [-700, {}, '$-700.00'],
])('the rate %d with %o reads %s', (rate, separators, text) => {
  expect(new PtaTimesheetsRatePipe().transform({ rate }, { currencySymbol: '$', ...separators })).toBe(text);
});
