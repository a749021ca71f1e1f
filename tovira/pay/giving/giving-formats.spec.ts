import { TestBed } from '@angular/core/testing';
import { LanguageService, TranslationService } from '@frame/language';
import { sanitizeHtml } from '@tovira/ui';
import { addDays, isoDay } from '@tovira/ui/formats/local-days';
import { of } from 'rxjs';
import { CampaignDaysLeftPipe, CorePreferenceDatePipe, SANITIZE_CONFIG } from './giving-formats';
import { GivingPreferences } from './giving-preferences';

// Started days count as whole ones: 36 hours are 1 whole day, plus today makes 2. For -30 hours,
// truncation gives -1, plus 1 makes 0.
test.each([
  [5, 'mobile.giving.lastDay', undefined],
  [0, 'mobile.giving.lastDay', undefined],
  [36, 'mobile.giving.numberOfDaysLeft', 2],
  [-30, 'mobile.giving.numberOfDaysLeft', 0],
  [null, 'mobile.giving.noEndDate', undefined],
])('a campaign that ends in %s hours reads %s %s', (hours, key, days) => {
  // Returns the key and the number of days as a pair, so that one comparison covers both.
  const instant = (text: string, params?: { daysRemaining: number }) => [text, params?.daysRemaining];
  TestBed.configureTestingModule({
    providers: [CampaignDaysLeftPipe, { provide: TranslationService, useValue: { instant } }],
  });
  // A Date, not a string, takes the pipe's branch that reckons with the time of day.
  const end = hours === null ? null : new Date(Date.now() + hours * 3_600_000);
  expect(TestBed.inject(CampaignDaysLeftPipe).transform(end)).toEqual([key, days]);
});

test.each([
  [-1, 'mobile.giving.numberOfDaysLeft'],
  [0, 'mobile.giving.lastDay'],
  [1, 'mobile.giving.numberOfDaysLeft'],
])('a campaign whose last day is in %s days reads %s', (days, key) => {
  const instant = (text: string) => text;
  TestBed.configureTestingModule({
    providers: [CampaignDaysLeftPipe, { provide: TranslationService, useValue: { instant } }],
  });
  const day = isoDay(addDays(new Date(), days));
  const daysLeft = TestBed.inject(CampaignDaysLeftPipe);
  // A bare day and the same day at midnight UTC both name the last day of a campaign, so they must
  // read alike.
  expect([day, `${day}T00:00:00Z`].map(end => daysLeft.transform(end))).toEqual([key, key]);
});

test.each([
  ['2024-03-01T00:00:00Z', 'en-US', undefined, 'Mar 1, 2024'],
  ['2024-03-01T23:30:00', 'en-US', undefined, 'Mar 1, 2024'],
  ['2024-03-01', 'fr-CA', undefined, '1 mars 2024'],
  ['2024-12-30', 'de-DE', undefined, '30. Dez. 2024'],
  ['2024-12-30', 'en-US', 'mm/dd/yyyy', '12/30/2024'],
])('the pay date %s in %s with the preferred pattern %s reads %s', (date, language, dateFormat, text) => {
  const languages = { getCurrentLanguage: () => language, normalizeToSupportedLanguage: (code: string) => code };
  // of() emits at once, so the preferences are already there when the pipe first transforms a
  // date.
  TestBed.configureTestingModule({
    providers: [
      CorePreferenceDatePipe,
      { provide: LanguageService, useValue: languages },
      { provide: GivingPreferences, useValue: { getUserPreferences: () => of({ language, dateFormat }) } },
    ],
  });
  expect(TestBed.inject(CorePreferenceDatePipe).transform(date)).toBe(text);
});

test('a description keeps its styles but no scripts', () => {
  // The configuration allows href, yet the link loses its address: the value is checked, not just
  // the attribute's name.
  const markup = '<p style="color:red" onclick="go()"><a href="javascript:go()">Give</a><script>go()</script></p>';
  expect(sanitizeHtml(markup, SANITIZE_CONFIG)).toBe('<p style="color:red"><a>Give</a></p>');
});
