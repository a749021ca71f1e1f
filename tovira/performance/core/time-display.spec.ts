/*
 * Checks the phrases of the time service against a fixed clock. One test covers events, which
 * count elapsed time, and the other covers check-ins, which count calendar days.
 */
import { startApp } from '@tovira/testing';
import * as area from '../performance.area';
import { TimeDisplayService } from './time-display.service';

/**
 * Sets the clock after the app has started and restores it when the test ends. Without fake
 * timers, Vitest replaces only the date here, so timeouts keep running.
 */
async function at(now: string): Promise<TimeDisplayService> {
  const app = await startApp({ area });
  vi.setSystemTime(now);
  onTestFinished(() => void vi.useRealTimers());
  return app.get(TimeDisplayService);
}

test('the time since an event is counted in whole units', async () => {
  const times = await at('2025-06-18T10:00');
  // Each key is an input and its value the expected phrase. 11:00 on the day before is only 23
  // hours old, so it is not yet a day.
  const texts = {
    '2025-06-18T09:01': 'today',
    '2025-06-18T08:30': '1 hour ago',
    '2025-06-17T11:00': '23 hours ago',
    '2025-06-08T10:00': '1 week ago',
    '2023-06-18T10:00': '2 years ago',
    '2025-06-18T18:00': 'today',
    '2025-06-19T23:00': 'tomorrow',
    '2025-06-20T12:00': 'on 06/20/2025',
    soon: 'today',
  };
  expect(Object.keys(texts).map(time => times.getEventTimeDiff(time))).toEqual(Object.values(texts));
  expect([times.isOverDue('2025-06-18T09:59:59.999'), times.isOverDue(null)]).toEqual([true, false]);
});

test('the time since a meeting is counted in calendar days', async () => {
  const times = await at('2025-06-18T00:01');
  const text = (startAt: string, title?: string) => times.getCheckInTimeDiff({ title, schedule: { startAt } });
  expect(text('2025-06-17T23:59')).toBe('Last met 1 day ago');
  expect(text('2025-06-18T00:00')).toBe('Upcoming meeting today');
  // From May 14 to June 18 is one month and four days, and the rest is dropped.
  expect(text('2025-05-14T12:00', 'Review')).toBe('Review 1 month ago');
  expect(text('')).toBeNull();
});
