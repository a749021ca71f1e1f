/*
 * Checks the text of the two position pipes, with stubs for the number and date pipes that only
 * turn their input into a string.
 */
import { TestBed } from '@angular/core/testing';
import { PlaDatePipe, PlaNumberPipe } from '@tovira/ui';
import { FormatEffectiveDatePipe, IncumbentSummaryPipe } from './position.pipes';

const held = (incumbent: string, employeeCount = 1) => ({
  employeeCount,
  incumbents: [{ incumbent, employeeFte: 1, jobType: 'Primary' }],
});

// The job type initial needs an employee count of 1, and without it the trailing space remains. A
// name of 45 characters is cut to 40.
test.each([
  [held('Ada Moreno'), true, 'Ada Moreno (1) (P)'],
  [held('Ada Moreno'), false, 'Ada Moreno (1) '],
  [held('Ada Moreno', 3), true, 'Ada Moreno (1) '],
  [held('a'.repeat(45)), true, `${'a'.repeat(40)} ... (1) (P)`],
  [{ employeeCount: 0, incumbents: [] }, true, ''],
  [{}, true, ''],
])('the incumbents of %j with job types %s read "%s"', (row, showsJobType, text) => {
  TestBed.configureTestingModule({ providers: [{ provide: PlaNumberPipe, useValue: { transform: String } }] });
  // The pipe calls `inject` in a field initializer, which throws outside an injection context.
  const pipe = TestBed.runInInjectionContext(() => new IncumbentSummaryPipe());
  expect(pipe.transform(row, showsJobType)).toBe(text);
});

// At 04:59Z it is still 23:59 on 10 March in UTC-05:00, so that end is not yet past; a minute
// later it is.
test.each([
  ['2025-03-11T04:59:00Z', '2025-03-10', '2025-01-01'],
  ['2025-03-11T05:00:00Z', '2025-03-10', '2025-01-01 - 2025-03-10'],
  ['2025-03-11T05:00:00Z', null, '2025-01-01'],
])('at %s a period that ends on %s reads "%s"', (now, end, text) => {
  TestBed.configureTestingModule({ providers: [{ provide: PlaDatePipe, useValue: { transform: String } }] });
  const pipe = TestBed.runInInjectionContext(() => new FormatEffectiveDatePipe());
  const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.parse(now));
  onTestFinished(() => clock.mockRestore());
  expect(pipe.transform({ start: '2025-01-01', end })).toBe(text);
});
