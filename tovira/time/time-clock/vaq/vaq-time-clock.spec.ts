import { TestBed } from '@angular/core/testing';
import { TranslationService } from '@frame/language';
import moment from 'moment-timezone';
import { VaqTimeClockDateFormatterPipe, VaqTimeClockDurationFormatterPipe } from './vaq-time-clock.pipes';

test.each([
  ['en-US', 'Mar 5th, 2:05 PM'],
  ['fr-CA', '5 mars, 14 h 05'],
])('in %s a punch of another day was made on "%s"', (currentLang, text) => {
  TestBed.configureTestingModule({
    providers: [VaqTimeClockDateFormatterPipe, { provide: TranslationService, useValue: { currentLang } }],
  });
  const pipe = TestBed.inject(VaqTimeClockDateFormatterPipe);
  expect(pipe.transform(moment('2020-03-05T14:05'))).toBe(text);
  expect(pipe.transform(moment().hour(14).minute(5))).toBe(text.split(', ')[1]);
});

test.each([
  [0, ''],
  [3_723_000, '1h 2m 3s'],
  [90_061_000, '1h 1m 1s'],
])('%i milliseconds read "%s"', (duration, text) => {
  TestBed.configureTestingModule({
    providers: [VaqTimeClockDurationFormatterPipe, { provide: TranslationService, useValue: { currentLang: 'en-US' } }],
  });
  expect(TestBed.inject(VaqTimeClockDurationFormatterPipe).transform(duration)).toBe(text);
});
