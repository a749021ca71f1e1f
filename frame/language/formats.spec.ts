/*
 * Checks rounding to even and the formatting of dates, with a stub in place of the language
 * service.
 */
import { TestBed } from '@angular/core/testing';
import { DateFormatterService } from './date-formatter.service';
import { LanguageService } from './language.service';
import { roundHalfEven } from './round-half-even';

// 2.675 becomes 267.5 after scaling and cleaning, a tie whose whole part 267 is odd, so it goes up
// to 268.
test.each([
  [2.5, 0, 2],
  [3.5, 0, 4],
  [-2.5, 0, -2],
  [-1.5, 0, -2],
  [2.675, 2, 2.68],
  [1.005, 2, 1],
  [0.125, 2, 0.12],
  [1.35, 1, 1.4],
  [-0.96, 1, -1],
  [-0.004, 2, 0],
  [2.5, -1, 2],
  [0.0000005, 7, 0.0000005],
])('%d to %i decimals is %d', (value, decimals, rounded) => {
  // `toBe` tells -0 from 0, so -0.004 must give a plain 0.
  expect(roundHalfEven(value, decimals)).toBe(rounded);
});

test('dates are formatted by the pattern, by default in the app’s language', () => {
  TestBed.configureTestingModule({
    providers: [
      {
        provide: LanguageService,
        useValue: { getCurrentLanguage: () => 'en-US', normalizeToSupportedLanguage: (code: string) => code },
      },
    ],
  });
  // The fixed zone keeps the result independent of the device: at "+0200" this would already be
  // March 10.
  const format = TestBed.inject(DateFormatterService).format('2024-03-09T23:30:00Z', 'MM/dd/yyyy, MMMM', 'UTC');
  expect(format).toBe('03/09/2024, March');
});
