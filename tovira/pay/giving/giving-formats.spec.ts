import { TestBed } from '@angular/core/testing';
import { TranslationService } from '@frame/language';
import { DateFormatterService } from '@frame/language/date-formatter.service';
import { sanitizeHtml } from '@tovira/ui';
import { formatDate } from '@angular/common';
import { of } from 'rxjs';
import { CampaignDaysLeftPipe, CorePreferenceDatePipe, SANITIZE_CONFIG } from './giving-formats';
import { GivingPreferences } from './giving-preferences';

test.each([
  [5, 'mobile.giving.lastDay', undefined],
  [0, 'mobile.giving.lastDay', undefined],
  [36, 'mobile.giving.numberOfDaysLeft', 2],
  [-30, 'mobile.giving.numberOfDaysLeft', 0],
  [null, 'mobile.giving.noEndDate', undefined],
])('a campaign that ends in %s hours reads %s %s', (hours, key, days) => {
  const instant = (text: string, params?: { daysRemaining: number }) => [text, params?.daysRemaining];
  TestBed.configureTestingModule({
    providers: [CampaignDaysLeftPipe, { provide: TranslationService, useValue: { instant } }],
  });
  const end = hours === null ? null : new Date(Date.now() + hours * 3_600_000);
  expect(TestBed.inject(CampaignDaysLeftPipe).transform(end)).toEqual([key, days]);
});

test.each([
  ['2024-03-01T00:00:00Z', undefined, 'Mar 1, 2024'],
  ['2024-03-01T23:30:00', undefined, 'Mar 1, 2024'],
  ['2024-03-01', undefined, 'Mar 1, 2024'],
  ['2024-12-30', 'mm/dd/yyyy', '12/30/2024'],
])('the pay date %s with the preferred pattern %s reads %s', (date, dateFormat, text) => {
  const format = (value: Date, pattern: string, zone: string, language: string) =>
    formatDate(value, pattern, language, zone);
  TestBed.configureTestingModule({
    providers: [
      CorePreferenceDatePipe,
      { provide: DateFormatterService, useValue: { format } },
      { provide: GivingPreferences, useValue: { getUserPreferences: () => of({ language: null, dateFormat }) } },
    ],
  });
  expect(TestBed.inject(CorePreferenceDatePipe).transform(date)).toBe(text);
});

test('a description keeps its styles but no scripts', () => {
  const markup = '<p style="color:red" onclick="go()"><a href="javascript:go()">Give</a><script>go()</script></p>';
  expect(sanitizeHtml(markup, SANITIZE_CONFIG)).toBe('<p style="color:red"><a>Give</a></p>');
});
