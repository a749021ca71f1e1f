import { TestBed } from '@angular/core/testing';
import type { EmployeeProfile, JobInfo, SalaryInfo } from '@tovira/core/people';
import { startApp } from '@tovira/testing';
import { addDays, isoDay } from '@tovira/ui/formats/local-days';
import { JobAndSalaryService } from './job-and-salary.service';
import { HistoryType, type JobHistoryRecord } from '../history/history-api';
import type { JobRecord, PayScale } from './job-api';
import { JobSalaryEditor } from './job-salary-editor';
import { optionOf, type JobSalaryData } from './job-salary-form';
import { percentChange, rateAfterRaise, ratesFrom } from './pay-rates';
import { JobSalaryFormState, lastSalaryChange } from './salary-change';
import { SalaryFormComponent } from './salary-form.component';

const job = (code: string, more: Partial<JobRecord> = {}): JobRecord => ({
  code,
  description: code,
  jobGroupCodes: ['OPS'],
  payScalesCodes: [],
  ...more,
});
const [baker, lead, trainer] = [
  job('BAKER'),
  job('LEAD', { usePayScales: true, payScalesCodes: ['L'] }),
  job('TRAINER', { usePayScales: true }),
];
const scale: PayScale = {
  code: 'L',
  description: 'Leads',
  frequency: 'hourly',
  stepInfos: [
    { effectiveDate: '2022-07-01', paySteps: [{ stepNo: 1, stepAmount: 30 }] },
    { effectiveDate: '2021-07-01', paySteps: [{ stepNo: 1, stepAmount: 28 }] },
  ],
};
const salaryAt = (...rates: [number, string?][]): SalaryInfo => ({
  currencyCode: 'USD',
  rates: ratesFrom(rates[0][0], 'hourly', 80, 'B')!,
  historicalSalaryInfo: rates.map(([hourly, currencyCode = 'USD']) => ({
    rates: ratesFrom(hourly, 'hourly', 80, 'B')!,
    currencyCode,
    dateChanged: '2021-01-01',
  })),
});

function edit(
  jobInfo: Partial<JobInfo> = {},
  state = JobSalaryFormState.Job,
  history: JobHistoryRecord[] = [],
  payScales = [scale],
) {
  const data: JobSalaryData = {
    profile: {
      hireDate: '2020-01-06',
      orgLevels: [
        { level: '1', value: 'Bakery' },
        { level: '2', value: 'Gone' },
      ],
    } as EmployeeProfile,
    jobInfo: {
      payType: 'H',
      payPeriodCode: 'B',
      scheduledHours: 80,
      payGroupCode: 'G',
      jobCode: 'BAKER',
      jobGroupCode: 'OPS',
      ...jobInfo,
    } as JobInfo,
    salaryInfo: salaryAt([20]),
    manager: null,
    reasons: [],
    jobGroups: [{ code: 'OPS', description: 'Operations' }],
    jobs: [baker, lead, trainer],
    orgLevels: ['1', '2'].map(level => ({ level, label: level, values: [{ code: 'BK', description: 'Bakery' }] })),
    payGroups: [],
    payScales,
    hourlySalariedList: [],
    fullPartTimeList: [],
    employeeTypes: [],
    history,
  };
  const rates = new JobAndSalaryService();
  const editor = new JobSalaryEditor(data, state, true, rates);
  const { reason, salary, job, formToggle, payroll } = editor.form.controls;
  reason.patchValue({ reason: 'PROMO' });
  const choose = (chosen: JobRecord) => {
    job.controls.job.setValue([optionOf(chosen)]);
    editor.onJobSelectedChange(chosen);
  };
  return { editor, rates, data, choose, formToggle, ...reason.controls, ...salary.controls, ...payroll.controls };
}

test.each([
  [25, 'hourly', 80, 'B', { hourly: 25, weekly: 1000, period: 2000, annual: 52000 }],
  [60000, 'annual', 173.33, 'M', { hourly: 28.8467, weekly: 1153.85, period: 5000, annual: 60000 }],
  [1000, 'period', 0, 'S', { hourly: 0, weekly: 461.54, period: 1000, annual: 24000 }],
  [25, 'hourly', 80, '?', null],
] as const)('%d %s at %d hours in the pay period %s', (rate, frequency, hours, period, expected) => {
  expect(ratesFrom(rate, frequency, hours, period)).toEqual(expected);
});

test.each([
  ['an hourly rate', { hourly: 21.3333, annual: 44372.66 }, 'hourly', 22.08],
  ['an annual salary without scheduled hours', { hourly: 0, annual: 60000 }, 'annual', 62100],
  ['nobody paid so far', { hourly: 0, annual: 0 }, 'annual', null],
] as const)('a raise of 3.5 percent for %s', (_, rates, frequency, expected) => {
  expect(rateAfterRaise({ weekly: 0, period: 0, ...rates }, frequency, 3.5)).toBe(expected);
});

test('percents have ten decimals, and the last change needs two salaries in one currency', () => {
  expect([percentChange(100, 110), percentChange(300, 100)]).toEqual([10, -66.6666666667]);
  const salaries = [
    salaryAt([20], [16]),
    salaryAt([16], [20]),
    salaryAt([20], [0]),
    salaryAt([20]),
    salaryAt([20], [16, 'CAD']),
  ];
  const changes = salaries.map(lastSalaryChange);
  expect(changes.map(change => change?.percent)).toEqual([25, -20, 0, undefined, undefined]);
  expect(changes.map(change => change?.isRise)).toEqual([true, false, true, undefined, undefined]);
  expect(changes[0]?.isOfHourlyRate).toBe(false);
  const [raise] = salaryAt([20], [19.5]).historicalSalaryInfo!;
  const before = { ...raise, rates: ratesFrom(19.5, 'hourly', 85, 'B')! };
  const withFewerHours = lastSalaryChange({ ...salaryAt([20]), historicalSalaryInfo: [raise, before] });
  expect(withFewerHours).toMatchObject({ isRise: true, isOfHourlyRate: true });
});

test('the request holds only what the user has changed, in the parts that are switched on', () => {
  const { editor, formToggle, rate } = edit({ altJobTitle: 'Night baker' });
  const { alternateTitle, orgLevels } = editor.form.controls.job.controls;
  expect(editor.toRequest()).toMatchObject({ job: {}, payroll: {} });
  alternateTitle.setValue('');
  orgLevels.controls['2'].setValue([optionOf({ code: 'BK', description: 'Bakery' })]);
  rate.setValue(null);
  const { job, payroll, salary } = editor.toRequest()!;
  expect({ job, payroll, salary }).toEqual({ job: { alternateTitle: null, orgLevels: { 2: 'BK' } }, payroll: {} });
  formToggle.setValue(true);
  expect(editor.toRequest()).toBeNull();
  rate.setValue(21);
  expect(editor.toRequest()?.salary).toEqual({ rate: 21, frequency: 'hourly', payScaleCode: null, stepNo: null });
});

test('missing hours must be entered, and a missing pay group may stay so', () => {
  const { editor, scheduledHours } = edit({ scheduledHours: -1, payGroupCode: null });
  expect([scheduledHours.value, editor.toRequest()]).toEqual([null, null]);
  scheduledHours.setValue(40);
  expect(editor.toRequest()?.payroll).toEqual({ scheduledHours: 40 });
});

test('with fewer scheduled hours, a raise by the hour is shown as the cut that it is by the year', async () => {
  const { editor, rates, data, rate, percent, frequency, scheduledHours } = edit({}, JobSalaryFormState.Salary);
  await startApp({ providers: [{ provide: JobAndSalaryService, useValue: rates }] });
  const part = TestBed.createComponent(SalaryFormComponent);
  part.componentRef.setInput('salaryForm', editor.form.controls.salary);
  part.componentRef.setInput('salaryInfo', data.salaryInfo);
  part.componentRef.setInput('jobInfo', data.jobInfo);
  await part.whenStable();

  part.componentInstance.onPercentChanged(3);
  scheduledHours.setValue(75);
  frequency.setValue('annual');
  scheduledHours.setValue(80);
  expect([rate.value, percent.value]).toEqual([40_170, -3.4375]);
});

test('a job with pay scales locks the salary part on and needs a step; another job frees it', () => {
  const { editor, choose, formToggle, payScales, payScalesStepDetails } = edit();
  choose(lead);
  expect([formToggle.value, formToggle.disabled, editor.toRequest()]).toEqual([true, true, null]);
  payScales.setValue(scale);
  expect(editor.toRequest()).toBeNull();
  payScalesStepDetails.setValue(editor.paySteps()![0]);
  expect(editor.toRequest()?.salary).toMatchObject({ payScaleCode: 'L', stepNo: 1 });

  choose(baker);
  expect([formToggle.value, formToggle.disabled]).toEqual([true, false]);
  expect(editor.toRequest()).toMatchObject({ job: {}, salary: {} });
  choose(trainer);
  expect(editor.form.controls.job.controls.job.errors).toEqual({ payScaleEmpty: true });
});

test('without the list of pay scales, only the jobs that need one can’t be chosen', () => {
  const { editor, choose } = edit({}, JobSalaryFormState.Job, [], []);
  expect(editor.toRequest()).not.toBeNull();
  choose(lead);
  expect(editor.form.controls.job.controls.job.errors).toEqual({ payScaleEmpty: true });
});

test('after a job with pay scales, the salary is again what it was before, not that of the pay step', () => {
  const { editor, choose, payScales, payScalesStepDetails, rate, frequency, percent } = edit();
  const chooseLead = () => {
    choose(lead);
    payScales.setValue(scale);
    payScalesStepDetails.setValue(editor.paySteps()![0]);
    // As the salary part does it.
    editor.form.controls.salary.patchValue({ rate: 30, frequency: 'hourly', percent: 50 });
  };
  chooseLead();
  choose(baker);
  expect([rate.value, frequency.value, percent.value]).toEqual([20, 'hourly', 0]);

  editor.form.controls.salary.patchValue({ rate: 52000, frequency: 'annual', percent: 25 });
  chooseLead();
  choose(baker);
  expect(editor.toRequest()?.salary).toMatchObject({ rate: 52000, frequency: 'annual' });
});

test('an employee with a pay scale gets their pay step back with their job', () => {
  const current = { jobCode: 'LEAD', payScaleCode: scale, payScalesStepDetails: { stepNo: 1, stepAmount: 30 } };
  const { editor, choose } = edit(current);
  choose(baker);
  expect(editor.toRequest()?.salary).toMatchObject({ rate: 20, payScaleCode: null, stepNo: null });
  choose(lead);
  expect(editor.toRequest()?.salary).toEqual({});
});

test('steps are in force from the day after they begin, and another date clears the chosen one', () => {
  const current = { jobCode: 'LEAD', payScaleCode: scale, payScalesStepDetails: { stepNo: 1, stepAmount: 30 } };
  const { editor, effectiveDate, payScales, payScalesStepDetails } = edit(current, JobSalaryFormState.Salary);
  expect(payScalesStepDetails.value?.stepAmount).toBe(30);
  effectiveDate.setValue('2022-07-01');
  expect([payScalesStepDetails.value, editor.paySteps()?.[0].stepAmount]).toEqual([null, 28]);
  effectiveDate.setValue('2021-07-01');
  expect([effectiveDate.errors, payScales.errors]).toEqual([{ effectiveDate: true }, { payScaleDate: true }]);
});

describe('a change for a day on which another one will hold', () => {
  const inDays = (days: number) => isoDay(addDays(new Date(), days));
  const planned = (hourly: number, day: string, more: JobHistoryRecord['jobHistoryDetail'] = {}): JobHistoryRecord => ({
    effectiveDate: `${day}T00:00:00`,
    historyTypes: [HistoryType.Compensation],
    jobHistoryDetail: more,
    salaryHistoryDetail: { rates: { changed: true, newValue: ratesFrom(hourly, 'hourly', 80, 'B')! } },
  });
  const toLead = planned(30, inDays(20), {
    jobCode: { changed: true, newValue: { description: 'LEAD' } },
    payScaleCode: { changed: true, newValue: { description: 'Leads' } },
    payScaleStepNumber: { changed: true, newValue: 1 },
  });

  test('a raise in percent is added to the planned one, and a typed rate stays', () => {
    const days = [inDays(60), inDays(20), '2022-01-01', '2021-01-01'];
    const history = [25, 21.6, 20, 18].map((rate, index) => planned(rate, days[index]));
    const { editor, effectiveDate, rate, percent } = edit({}, JobSalaryFormState.Salary, history);
    expect([rate.value, editor.otherTerms()]).toEqual([20, undefined]);
    percent.setValue(2);
    effectiveDate.setValue(inDays(30));
    expect(editor.toRequest()?.salary).toMatchObject({ rate: 22.032, frequency: 'hourly' });
    expect(editor.otherTerms()?.rates?.hourly).toBe(21.6);

    rate.setValue(27);
    rate.markAsDirty();
    effectiveDate.setValue('2021-06-01');
    expect([rate.value, percent.value]).toEqual([27, 50]);
    effectiveDate.setValue(inDays(0));
    expect([rate.value, percent.value, editor.otherTerms()]).toEqual([27, 35, undefined]);
  });

  test('the next change after the effective date is known, as it stays the same', () => {
    const history = [planned(23, inDays(60)), toLead, planned(18, '2021-01-01')];
    const { editor, effectiveDate } = edit({}, JobSalaryFormState.Salary, history);
    expect(editor.laterChange()).toMatchObject({
      day: inDays(20),
      job: { description: 'LEAD' },
      rates: { hourly: 30 },
    });
    effectiveDate.setValue(inDays(20));
    expect(editor.laterChange()).toMatchObject({ day: inDays(60), job: undefined, rates: { hourly: 23 } });
    effectiveDate.setValue(inDays(60));
    expect(editor.laterChange()).toBeUndefined();
  });

  test.each(Object.values(JobSalaryFormState))(
    '%s: after a planned promotion, the pay scale is that of the new job',
    state => {
      const { editor, effectiveDate, payScales, payScalesStepDetails, rate } = edit({}, state, [toLead]);
      effectiveDate.setValue(inDays(30));
      expect([payScales.value, payScalesStepDetails.value?.stepNo]).toEqual([scale, 1]);
      expect(editor.toRequest()).toMatchObject({ salary: {} });
      expect(editor.toRequest()?.job ?? {}).toEqual({});
      effectiveDate.setValue(inDays(10));
      expect([payScales.value, rate.value, rate.enabled]).toEqual([null, 20, true]);
      expect(editor.toRequest()?.salary ?? {}).toEqual({});
    },
  );
});
