/*
 * Checks how pay is converted between hourly, weekly, period and annual rates, and how the job and
 * salary form turns edits into a request. The first tests call the rate functions with plain
 * numbers. The later ones build a form with edit(), set its controls in the order in which a user
 * would, and compare the shown values and toRequest() with what is expected. A request of null
 * means that the form can't be sent as it stands, a missing part is switched off, and an empty
 * part is on but changes nothing. Planned and past changes are dated relative to today through
 * inDays().
 */
import type { EmployeeProfile, JobInfo, PayRates, SalaryInfo } from '@tovira/core/people';
import { addDays, isoDay } from '@tovira/ui/formats/local-days';
import { HistoryType, type JobHistoryRecord } from '../history/history-api';
import type { JobRecord, JobTerms, PayGroup, PayScale } from './job-api';
import { JobSalaryEditor } from './job-salary-editor';
import { optionOf, type JobSalaryData } from './job-salary-form';
import { basisOf, payOfStep, percentChange, rateAfterRaise, ratesFrom } from './pay-rates';
import { JobSalaryFormState, lastSalaryChange } from './salary-change';

/**
 * The description repeats the code on purpose: the history names a job by its description, so a
 * record that says LEAD can be matched to this job.
 */
const job = (code: string, more: Partial<JobRecord> = {}): JobRecord => ({
  code,
  description: code,
  jobGroupCodes: ['OPS'],
  payScalesCodes: [],
  ...more,
});
/**
 * Three cases of pay scales: a baker has none, a lead has the scale L, and a trainer needs one but
 * has none listed, so that job can't be chosen.
 */
const [baker, lead, trainer] = [
  job('BAKER'),
  job('LEAD', { usePayScales: true, payScalesCodes: ['L'] }),
  job('TRAINER', { usePayScales: true }),
];
/**
 * The newest steps come first. Step 1 pays 30 from July 2022 and 28 in the year before, so the
 * effective date decides which amount a test sees.
 */
const scale: PayScale = {
  code: 'L',
  description: 'Leads',
  frequency: 'hourly',
  stepInfos: [
    { effectiveDate: '2022-07-01', paySteps: [{ stepNo: 1, stepAmount: 30 }] },
    { effectiveDate: '2021-07-01', paySteps: [{ stepNo: 1, stepAmount: 28 }] },
  ],
};
/**
 * 80 hours in each of 26 pay periods are 2080 hours a year, the factor behind most annual amounts
 * below: 20 an hour is 41600 a year.
 */
const TWO_WEEKS = { scheduledHours: 80, payPeriodCode: 'B' };
/** As the server calculates them. */
const hourlyPay = (rate: number, scheduledHours = 80) =>
  ratesFrom(rate, 'hourly', { ...TWO_WEEKS, scheduledHours }) as PayRates;
/**
 * The first rate is the current one and the others follow from newer to older. Every entry has the
 * same dateChanged, so the order of the list alone tells which is the latest. At least one rate
 * has to be passed, as the current pay is read from the first.
 */
const salaryAt = (...rates: [number, string?][]): SalaryInfo => ({
  currencyCode: 'USD',
  rates: hourlyPay(rates[0][0]),
  historicalSalaryInfo: rates.map(([hourly, currencyCode = 'USD']) => ({
    rates: hourlyPay(hourly),
    currencyCode,
    dateChanged: '2021-01-01',
  })),
});
/**
 * The currency and the pay period are what the tests vary: another currency makes the known pay
 * unusable, and another period makes the scheduled hours unusable.
 */
const payGroup = (code: string, currencyCode: string, period: string): PayGroup => ({
  code,
  description: code,
  currencyCode,
  payFrequency: { code: period, description: period },
});

/**
 * What differs from the default employee, an hourly paid baker with 20 an hour and 80 hours in two
 * weeks.
 */
interface Person {
  /**
   * Merged field by field over the default job, so a test names just the fields that it needs.
   */
  jobInfo?: Partial<JobInfo>;
  /**
   * Replaces the default rates as a whole: a rate that is left out is missing, not calculated from
   * the others.
   */
  rates?: Partial<PayRates>;
  /** Null for managers who may not see it. */
  history?: JobHistoryRecord[] | null;
  /**
   * An empty list stands for pay scales that couldn't be had; leaving it out gives the scale L.
   */
  payScales?: PayScale[];
}

/**
 * Builds the editor for one person and returns its controls side by side, so that tests can take
 * them apart by name. The state tells which part is open from the start: with Job, formToggle
 * switches the salary on, and with Salary, it switches the job on. The default for history applies
 * when it is left out, but not to null, which reaches the editor as it is.
 */
function edit({ jobInfo, rates, history = [], payScales = [scale] }: Person = {}, state = JobSalaryFormState.Job) {
  // The level 2 value "Gone" is not among the values offered below. It is there to show that an
  // outdated department doesn't count as a change.
  const data: JobSalaryData = {
    profile: {
      hireDate: '2020-01-06',
      jobTitle: 'Baker',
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
    salaryInfo: { ...salaryAt([20]), ...(rates && { rates: rates as PayRates }) },
    manager: null,
    reasons: [],
    jobGroups: [{ code: 'OPS', description: 'Operations' }],
    jobs: [baker, lead, trainer],
    orgLevels: ['1', '2'].map(level => ({ level, label: level, values: [{ code: 'BK', description: 'Bakery' }] })),
    payGroups: [payGroup('G', 'USD', 'B'), payGroup('MONTHLY', 'USD', 'M'), payGroup('CANADA', 'CAD', 'B')],
    payScales,
    hourlySalariedList: [
      { code: 'H', description: 'Hourly' },
      { code: 'S', description: 'Salaried' },
    ],
    fullPartTimeList: [],
    employeeTypes: [],
    history,
  };
  const editor = new JobSalaryEditor(data, state, true);
  // This job is the form group and hides the helper of the same name within this function.
  const { reason, salary, job, formToggle, payroll } = editor.form.controls;
  reason.patchValue({ reason: 'PROMO' });
  return {
    editor,
    formToggle,
    hourlySalaried: job.controls.hourlySalaried,
    ...reason.controls,
    ...salary.controls,
    ...payroll.controls,
    // The control holds a list of options, even for a single job.
    choose: (chosen: JobRecord) => job.controls.job.setValue([optionOf(chosen)]),
  };
}

// With 173.33 hours a month, 60000 a year is 5000 a period, and 5000 / 173.33 is 28.8467 an hour.
// Without hours, 1000 for each of 24 periods still gives a year and a week, but no hourly rate.
// Daily periods give nothing beyond the rate that was put in.
test.each([
  [25, 'hourly', 80, 'B', { hourly: 25, weekly: 1000, period: 2000, annual: 52000 }],
  [60000, 'annual', 173.33, 'M', { hourly: 28.8467, weekly: 1153.85, period: 5000, annual: 60000 }],
  [1000, 'period', null, 'S', { weekly: 461.54, period: 1000, annual: 24000 }],
  [25, 'hourly', 80, 'D', { hourly: 25 }],
] as const)('%d %s at %d hours in the pay period %s', (rate, frequency, scheduledHours, payPeriodCode, expected) => {
  // The rates that can't be calculated have to be absent; a 0 in their place would fail here.
  expect(ratesFrom(rate, frequency, { scheduledHours, payPeriodCode })).toEqual(expected);
});

// The yearly factor is taken from the rates that are already known, not from a fixed 2080 hours.
// For daily periods, 52200 / 200 is 261 days, so 30 an hour for 8 hours gives 62640. 52175 / 25 is
// 2087 hours, which gives 62610. Without scheduled hours, 52000 / 25 is 2080 hours, which gives
// 62400.
test.each([
  ['daily pay periods', { scheduledHours: 8, payPeriodCode: 'D' }, { period: 200, annual: 52200 }, { annual: 62640 }],
  ['2087 hours a year', TWO_WEEKS, { annual: 52175 }, { annual: 62610 }],
  ['no scheduled hours', { scheduledHours: null, payPeriodCode: 'M' }, { annual: 52000 }, { annual: 62400 }],
])('rates are converted as the server does it: %s', (_, schedule, known, expected) => {
  // The known rates belong to the same schedule as the new rate, and that is what makes their
  // ratio usable.
  const rates = { hourly: 25, ...known };
  expect(ratesFrom(30, 'hourly', schedule, { ...schedule, rates })).toMatchObject(expected);
});

// The raise is rounded to cents: 21.3333 * 1.035 is 22.07997, which becomes 22.08. If no pay is
// known, the result is null and not 0, as a percentage of nothing says nothing.
test.each([
  ['an hourly rate', { hourly: 21.3333, annual: 44372.66 }, 'hourly', 22.08],
  ['an annual salary without scheduled hours', { hourly: 0, annual: 60000 }, 'annual', 62100],
  ['nobody paid so far', { hourly: 0, annual: 0 }, 'annual', null],
] as const)('a raise of 3.5 percent for %s', (_, rates, frequency, expected) => {
  expect(rateAfterRaise({ weekly: 0, period: 0, ...rates }, frequency, 3.5)).toBe(expected);
});

// A rate of 0 counts as unknown. The second argument is the wish, and it gives way when the other
// rate is the one that is known.
test('a pay is shown as usual, by the hour or by the year, unless only the other rate is known', () => {
  const pays: PayRates[] = [hourlyPay(32), { ...hourlyPay(32), annual: 0 }, { ...hourlyPay(32), hourly: 0 }];
  expect(pays.map(rates => [basisOf(rates, 'annual'), basisOf(rates, 'hourly')])).toEqual([
    ['annual', 'hourly'],
    ['hourly', 'hourly'],
    ['annual', 'annual'],
  ]);
});

test('percents have ten decimals, and the last change needs two salaries in one currency', () => {
  // A fall is measured against the old amount as well: from 300 to 100 is minus two thirds.
  expect([percentChange(100, 110), percentChange(300, 100)]).toEqual([10, -66.6666666667]);
  // In order: a raise, a cut, a start from 0, a single entry, and a change of currency. The start
  // from 0 is a rise of 0 percent, since there is nothing to divide by; the last two give no
  // change at all.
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
  // With the same hours on both sides, the hourly and the annual rate tell the same story, and the
  // change is then told by the year.
  expect(changes[0]?.isOfHourlyRate).toBe(false);
  const [raise] = salaryAt([20], [19.5]).historicalSalaryInfo!;
  // 19.5 for 85 hours is 43095 a year, more than the 41600 that 20 for 80 hours brings. The hourly
  // rate rises here while the annual pay falls.
  const before = { ...raise, rates: hourlyPay(19.5, 85) };
  // Without hourly rates on both sides, the annual ones have to be compared.
  const withoutHours = salaries[0].historicalSalaryInfo!.map(one => ({ ...one, rates: { ...one.rates, hourly: 0 } }));
  expect(lastSalaryChange({ ...salaries[0], historicalSalaryInfo: withoutHours })).toMatchObject({
    percent: 25,
    isRise: true,
    isOfHourlyRate: false,
  });
  const [byHour, byYear] = [
    { hourly: 32, annual: 0 },
    { hourly: 0, annual: 65_000 },
  ];
  // The newest pay comes first. The given rates are laid over those of 20 an hour, so a test sets
  // a rate to 0 to make it unknown.
  const changeOf = (...pays: Partial<PayRates>[]) =>
    lastSalaryChange({
      ...salaries[0],
      historicalSalaryInfo: pays.map(rates => ({ ...raise, rates: { ...raise.rates, ...rates } })),
    });
  // One pay is known by the hour and the other by the year. They have no rate in common, so there
  // is no change to show, in either direction.
  expect([changeOf(byHour, byYear), changeOf(byYear, byHour)]).toEqual([null, null]);
  // Both annual rates are known, and 58500 is 10 percent less than 65000. The hourly rate is known
  // on one side and is left out.
  expect(changeOf({ annual: 58_500 }, byYear)).toMatchObject({ percent: -10, isRise: false });
  // When the two rates disagree, the hourly one decides: this is a rise, though the year brings
  // less.
  const withFewerHours = lastSalaryChange({ ...salaryAt([20]), historicalSalaryInfo: [raise, before] });
  expect(withFewerHours).toMatchObject({ isRise: true, isOfHourlyRate: true });
  // The hourly rate stays at 19.5 while the hours are halved. The halved annual pay must not be
  // shown as a cut.
  const halved = [before, { ...before, rates: hourlyPay(19.5, 170) }];
  expect(lastSalaryChange({ ...salaryAt([20]), historicalSalaryInfo: halved })).toMatchObject({ isOfHourlyRate: true });
});

test('the request holds only what the user has changed, in the parts that are switched on', () => {
  const { editor, formToggle, rate } = edit({ jobInfo: { altJobTitle: 'Night baker' } });
  const { alternateTitle, orgLevels } = editor.form.controls.job.controls;
  expect(editor.toRequest()).toMatchObject({ job: {}, payroll: {} });
  // An emptied title is sent as null, which differs from a field that isn't sent and so stays as
  // it is.
  alternateTitle.setValue('');
  orgLevels.controls['2'].setValue([optionOf({ code: 'BK', description: 'Bakery' })]);
  // The empty rate doesn't block the request as long as the salary part is off. It does once the
  // part is switched on below.
  rate.setValue(null);
  const { job, payroll, salary } = editor.toRequest()!;
  // The salary is undefined here, which toEqual treats like a missing field.
  expect({ job, payroll, salary }).toEqual({ job: { alternateTitle: null, orgLevels: { 2: 'BK' } }, payroll: {} });
  formToggle.setValue(true);
  expect(editor.toRequest()).toBeNull();
  rate.setValue(21);
  expect(editor.toRequest()?.salary).toEqual(pay(21, 'hourly'));
});

/**
 * Counted from today, so that planned changes stay in the future whenever the tests run.
 */
const inDays = (days: number) => isoDay(addDays(new Date(), days));
/**
 * The complete salary part of a request. Once a pay is changed, the scale and step are sent too,
 * as null for those who have none, and not left out.
 */
const pay = (rate: number, frequency: keyof PayRates, more: Partial<JobTerms['salary']> = {}): JobTerms['salary'] => ({
  rate,
  frequency,
  currencyCode: 'USD',
  payScaleCode: null,
  stepNo: null,
  ...more,
});
/** A record of the history. Unchanged fields may be there or not. */
const record = (
  days: number,
  {
    rates,
    currencyCode,
    ...job
  }: { rates?: [number, number]; currencyCode?: string } & JobHistoryRecord['jobHistoryDetail'],
): JobHistoryRecord => ({
  effectiveDate: inDays(days),
  historyTypes: [],
  jobHistoryDetail: job,
  salaryHistoryDetail: {
    rates: rates
      ? { changed: true, oldValue: hourlyPay(rates[0]), newValue: hourlyPay(rates[1]) }
      : { changed: false, oldValue: null, newValue: null },
    ...(currencyCode && { currencyCode: { changed: true, oldValue: 'USD', newValue: currencyCode } }),
  },
});
/**
 * A change that leaves the pay alone. Its record says nothing about rates, and the form has to
 * look past it for the pay of that day.
 */
const transfer = { orgLevels: [{ label: 'Department', changed: true }] };
/**
 * Hours of -1 stand for none: the form shows an empty field for them.
 */
const salaried = { payType: 'S', scheduledHours: -1 };
/**
 * The hourly rate of 0 is unknown, as there are no hours to calculate it from. 60000 / 26 is
 * 2307.69.
 */
const salary = { hourly: 0, weekly: 1153.85, period: 2307.69, annual: 60000 };

type Form = ReturnType<typeof edit>;
/** What the form shows: the rate, its frequency, and the change in percent. */
type Shown = [number | null, keyof PayRates | null, number | null];

describe('the pay that the form shows is the one that is sent, and is never a guess', () => {
  // Takes the place of the salary when there is no request, so that a row can tell "can't be sent"
  // from an empty part, which means "nothing has changed".
  const unknown = 'nothing: the user has to enter the pay';

  // Each row has the person, the edits, what the form then shows, and what is sent. A different
  // frequency alone sends nothing, because the pay is the same: 20 * 2080 is 41600. Where the
  // server knows a round 62000, that is shown and not 29.8077 * 2080, which is 62000.016.
  test.each<[string, Person, (form: Form) => void, Shown, JobTerms['salary'] | object | typeof unknown]>([
    ['hourly', {}, form => form.percent.setValue(5), [21, 'hourly', 5], pay(21, 'hourly')],
    ['hourly, untouched', {}, () => {}, [20, 'hourly', 0], {}],
    [
      'a raise that was typed and cleared again',
      {},
      form => {
        form.percent.setValue(5);
        // An empty percentage takes the raise back and shows the current rate, rather than an
        // empty one.
        form.percent.setValue(null);
      },
      [20, 'hourly', null],
      {},
    ],
    [
      'a raise, and a pay group in another currency that was changed back',
      {},
      form => {
        form.percent.setValue(5);
        // The other currency clears the rate. The typed raise has to be remembered for the way
        // back.
        form.payGroup.setValue('CANADA');
        form.payGroup.setValue('G');
      },
      [21, 'hourly', 5],
      pay(21, 'hourly'),
    ],
    ['hourly, the same pay by the year', {}, form => form.frequency.setValue('annual'), [41600, 'annual', 0], {}],
    [
      'hourly, but a round salary was agreed',
      { rates: { hourly: 29.8077, annual: 62000 } },
      form => form.frequency.setValue('annual'),
      [62000, 'annual', 0],
      {},
    ],
    [
      'a raise is planned, and a later transfer leaves the pay alone',
      { history: [record(60, transfer), record(30, { rates: [20, 30] })] },
      form => {
        form.percent.setValue(5);
        // The transfer on day 60 says nothing about pay, so the raise of day 30 holds on day 90.
        // The 5 percent then apply to 30 and give 31.5.
        form.effectiveDate.setValue(inDays(90));
      },
      [31.5, 'hourly', 5],
      pay(31.5, 'hourly'),
    ],
    [
      'the percentage stays exact, although the first rate was rounded',
      { rates: { hourly: 21.3333 }, history: [record(30, { rates: [21.3333, 30] })] },
      form => {
        // 3.5 percent on 21.3333 is rounded to 22.08, which would be 3.50016 percent if it were
        // calculated back. The typed percentage is therefore what is kept and applied to the 30 of
        // the new day.
        form.percent.setValue(3.5);
        form.effectiveDate.setValue(inDays(60));
      },
      [31.05, 'hourly', 3.5],
      pay(31.05, 'hourly'),
    ],
    [
      'a transfer and a raise are planned for one day',
      { history: [record(30, transfer), record(30, { rates: [20, 40] })] },
      form => {
        // Of the two records for day 30, one has no rates. Taking the first one found would miss
        // the raise to 40.
        form.effectiveDate.setValue(inDays(60));
        form.percent.setValue(5);
      },
      [42, 'hourly', 5],
      pay(42, 'hourly'),
    ],
    [
      'two raises for one day, listed in any order',
      { history: [record(30, { rates: [20, 25] }), record(30, { rates: [25, 30] })] },
      form => form.effectiveDate.setValue(inDays(60)),
      [30, 'hourly', 0],
      {},
    ],
    [
      'two raises for one day, of which nobody knows the last',
      { history: [record(30, { rates: [20, 25] }), record(30, { rates: [20, 30] })] },
      form => form.effectiveDate.setValue(inDays(60)),
      [null, 'hourly', null],
      unknown,
    ],
    [
      'a raise was given after the chosen day',
      { history: [record(-30, { rates: [18, 20] }), record(-400, { rates: [15, 18] })] },
      form => {
        // On that day the raise from 18 to 20 was still to come. The old value of the later record
        // gives 18, and 10 percent more is 19.8.
        form.effectiveDate.setValue(inDays(-60));
        form.percent.setValue(10);
      },
      [19.8, 'hourly', 10],
      pay(19.8, 'hourly'),
    ],
    [
      'the manager may not see what is planned',
      { history: null },
      form => form.effectiveDate.setValue(inDays(60)),
      [null, 'hourly', null],
      unknown,
    ],
    [
      'the amount of a planned raise is withheld',
      { history: [{ ...record(30, {}), historyTypes: [HistoryType.Compensation], salaryHistoryDetail: null }] },
      form => form.effectiveDate.setValue(inDays(60)),
      [null, 'hourly', null],
      unknown,
    ],
    [
      'fewer hours are planned',
      { history: [record(30, { scheduledWorkHours: { changed: true, oldValue: 80, newValue: 60 } })] },
      form => {
        // The hourly rate stays and the planned hours count: 20 * 60 * 26 is 31200. The base of
        // the percentage uses the same hours, so it is 0.
        form.effectiveDate.setValue(inDays(60));
        form.frequency.setValue('annual');
      },
      [31200, 'annual', 0],
      {},
    ],
    [
      'a move to Canada is planned',
      { history: [record(30, { currencyCode: 'CAD' })] },
      form => {
        form.effectiveDate.setValue(inDays(60));
        // The planned currency goes into the request. There is no percentage, as 27 in one
        // currency can't be compared with 20 in the other.
        form.rate.setValue(27);
      },
      [27, 'hourly', null],
      pay(27, 'hourly', { currencyCode: 'CAD' }),
    ],
    [
      'a pay group in another currency',
      {},
      form => {
        form.percent.setValue(5);
        // The raise was on an amount in the old currency. There is no exchange rate to go by, so
        // the rate is cleared.
        form.payGroup.setValue('CANADA');
      },
      [null, 'hourly', null],
      unknown,
    ],
    [
      'a pay group with another pay period',
      {},
      form => {
        // 80 hours were meant for two weeks and say nothing about a month, so the field is emptied
        // and becomes required.
        form.payGroup.setValue('MONTHLY');
        expect([form.scheduledHours.value, form.scheduledHours.valid]).toEqual([null, false]);
        form.frequency.setValue('annual');
        // Without hours, the annual pay can't be worked out from the hourly rate.
        expect(form.rate.value).toBeNull();
        // These are the values that the field goes through while 173.33 is typed. The rate follows
        // from the known pay each time, not from the last result, so no error builds up. 20 *
        // 173.33 * 12 is 41599.2, a little below 41600, yet the hourly pay is unchanged and
        // nothing is sent.
        for (const typed of [1, 17, 173, 173.33]) form.scheduledHours.setValue(typed);
      },
      [41599.2, 'annual', -0.0019230769],
      {},
    ],
    [
      'a salary for each pay period, and a pay group with another one',
      {},
      form => {
        // A period is now a month, so the amount is 20 * 173.33. The percentage stays near 0
        // because it isn't measured against the 1600 of two weeks.
        form.frequency.setValue('period');
        form.payGroup.setValue('MONTHLY');
        form.scheduledHours.setValue(173.33);
      },
      [3466.6, 'period', expect.closeTo(0, 2)],
      {},
    ],
    [
      'the same, but with a raise',
      {},
      form => {
        form.frequency.setValue('period');
        form.percent.setValue(5);
        // The raised amount was agreed for two weeks. Unlike the unchanged pay above, it isn't
        // carried over to a month, and the user has to enter it again.
        form.payGroup.setValue('MONTHLY');
      },
      [null, 'period', null],
      unknown,
    ],
    [
      'salaried without scheduled hours',
      { jobInfo: salaried, rates: salary },
      form => form.percent.setValue(5),
      [63000, 'annual', 5],
      pay(63000, 'annual'),
    ],
    [
      'salaried without scheduled hours, to be paid by the hour',
      { jobInfo: salaried, rates: salary },
      form => form.frequency.setValue('hourly'),
      [null, 'hourly', null],
      unknown,
    ],
    [
      'salaried, with half the hours for the same salary',
      { jobInfo: { payType: 'S' }, rates: { ...salary, hourly: 28.8462 } },
      form => {
        form.frequency.setValue('hourly');
        // The salary stays at 60000. Divided by 40 * 26 hours it is 57.6923 an hour, twice the old
        // rate, but as the salary itself hasn't changed, nothing is sent.
        form.scheduledHours.setValue(40);
      },
      [57.6923, 'hourly', expect.closeTo(100, 2)],
      {},
    ],
    [
      'on call, with 0 hours',
      { jobInfo: { scheduledHours: 0 }, rates: { hourly: 20, weekly: 0, period: 0, annual: 0 } },
      form => form.percent.setValue(5),
      [21, 'hourly', 5],
      pay(21, 'hourly'),
    ],
  ])('%s', (_, person, change, shown, sent) => {
    // The salary part is open from the start, so a missing salary can't come from a part that is
    // switched off.
    const form = edit(person, JobSalaryFormState.Salary);
    change(form);
    expect([form.rate.value, form.frequency.value, form.percent.value]).toEqual(shown);
    expect(form.editor.toRequest()?.salary ?? unknown).toEqual(sent);
  });

  test('a pay group in another currency needs the salary part, also when only the job is changed', () => {
    const { editor, formToggle, payGroup, rate } = edit();
    payGroup.setValue('CANADA');
    // The known pay is in the old currency, so the part is switched on and locked until the user
    // has entered a new one.
    expect([formToggle.value, formToggle.disabled, editor.toRequest()]).toEqual([true, true, null]);
    rate.setValue(27);
    expect(editor.toRequest()).toMatchObject({
      payroll: { payGroupCode: 'CANADA' },
      salary: pay(27, 'hourly', { currencyCode: 'CAD' }),
    });
    // With the old currency back, the reason for the salary part is gone: it is switched off and
    // unlocked, and the 27 isn't sent.
    payGroup.setValue('G');
    expect([formToggle.value, formToggle.enabled]).toEqual([false, true]);
    expect(editor.toRequest()).toMatchObject({ payroll: {}, job: {} });
    expect(editor.toRequest()).not.toHaveProperty('salary');
  });

  test('after a change from salaried to hourly, the pay is by the hour, and entered anew if it can’t be converted', () => {
    const payType = { salaryOrHourlyCode: { code: 'S', description: 'Salaried' } };
    // Switches the pay type in a form whose salary part is still off.
    const becomeHourly = (person: Person) => {
      const form = edit(person);
      form.editor.form.controls.job.controls.hourlySalaried.setValue('H');
      return form;
    };
    // The hourly rate is known here, so the form shows it and has nothing to ask for.
    const converted = becomeHourly({ jobInfo: { payType: 'S', ...payType }, rates: { ...salary, hourly: 28.8462 } });
    expect([converted.rate.value, converted.frequency.value]).toEqual([28.8462, 'hourly']);
    expect(converted.editor.toRequest()).not.toHaveProperty('salary');
    // The user has yet to enter the hours of the new pay period. Those entered for the old one don't count.
    for (const oldHours of [80, 40]) {
      converted.payGroup.setValue('G');
      converted.scheduledHours.setValue(oldHours);
      // The second round enters 40 hours first, which doubles the hourly rate. That must not leave
      // the salary part on once the hours no longer count.
      converted.payGroup.setValue('MONTHLY');
      expect([converted.formToggle.value, converted.scheduledHours.value]).toEqual([false, null]);
    }
    // Without hours or an hourly rate, 60000 a year can't be converted. The salary is then
    // required, and nothing can be sent before it is entered.
    const { editor, formToggle, rate } = becomeHourly({ jobInfo: { ...salaried, ...payType }, rates: salary });
    expect([formToggle.value, formToggle.disabled, editor.toRequest()]).toEqual([true, true, null]);
    rate.setValue(32);
    expect(editor.toRequest()).toMatchObject({ job: { salaryOrHourlyCode: 'H' }, salary: pay(32, 'hourly') });
  });

  test('after a change from salaried to hourly with half the hours, the form shows the doubled rate', () => {
    const { editor, formToggle, rate, percent, scheduledHours } = edit({
      jobInfo: { payType: 'S', salaryOrHourlyCode: { code: 'S', description: 'Salaried' } },
      rates: { ...salary, hourly: 28.8462 },
    });
    editor.form.controls.job.controls.hourlySalaried.setValue('H');
    // Half the hours for the same salary double the hourly rate, so the form opens the salary part
    // by itself to show it.
    scheduledHours.setValue(40);
    expect([formToggle.value, rate.value, percent.value]).toEqual([true, 57.6923, expect.closeTo(100, 2)]);
    // The form had opened the part and nobody typed a rate, so it closes the part again.
    scheduledHours.setValue(80);
    expect(formToggle.value).toBe(false);

    scheduledHours.setValue(40);
    rate.setValue(32);
    // This time the user has typed a rate. It must not vanish with the reason for which the part
    // was opened, so the part stays on and can be switched off by hand.
    scheduledHours.setValue(80);
    expect([formToggle.value, formToggle.enabled]).toEqual([true, true]);
    expect(editor.toRequest()?.salary).toEqual(pay(32, 'hourly'));
  });

  // An undefined salary means that the part is off, and an empty one that it is on without a
  // change. A part that the form opened closes again with the old pay type, but one that the user
  // switched on stays and keeps the 32.
  test.each<[string, (form: Form) => void, JobTerms['salary'] | object | undefined]>([
    ['the old pay type', form => form.hourlySalaried.setValue('S'), undefined],
    [
      'another job, and the old job and pay type',
      form => {
        form.choose(trainer);
        form.choose(baker);
        form.hourlySalaried.setValue('S');
      },
      undefined,
    ],
    ['the salary switched off', form => form.formToggle.setValue(false), undefined],
    [
      'the salary switched off and on again, and the old pay type',
      form => {
        form.formToggle.setValue(false);
        form.formToggle.setValue(true);
        form.hourlySalaried.setValue('S');
      },
      pay(32, 'hourly'),
    ],
    [
      'the salary switched off, and another rate for fewer hours again',
      form => {
        form.formToggle.setValue(false);
        form.scheduledHours.setValue(40);
        form.rate.setValue(33);
        form.scheduledHours.setValue(80);
      },
      pay(33, 'hourly'),
    ],
    ['a raise that begins with 0', form => form.percent.setValue(0), {}],
  ])('after an hourly rate for fewer hours, and the old hours: %s', (_, change, sent) => {
    const form = edit({
      jobInfo: { payType: 'S', salaryOrHourlyCode: { code: 'S', description: 'Salaried' } },
      rates: { ...salary, hourly: 28.8462 },
    });
    // The order matters: the fewer hours open the salary part, the rate is typed into it, and the
    // old hours then take away the reason for opening it.
    form.hourlySalaried.setValue('H');
    form.scheduledHours.setValue(40);
    form.rate.setValue(32);
    form.scheduledHours.setValue(80);
    change(form);
    expect(form.editor.toRequest()?.salary).toEqual(sent);
  });

  test('a new rate doesn’t bring back a job change that was switched off', () => {
    const { editor, formToggle, hourlySalaried, rate } = edit({}, JobSalaryFormState.Salary);
    formToggle.setValue(true);
    // The changed pay type stays in the control after the job part is switched off, so a later
    // edit of the rate could bring it back by mistake.
    hourlySalaried.setValue('S');
    formToggle.setValue(false);
    rate.setValue(21);
    expect(editor.toRequest()).not.toHaveProperty('job');
  });

  test('with fewer scheduled hours, a raise by the hour is shown as the cut that it is by the year', () => {
    const { rate, percent, frequency, scheduledHours } = edit({}, JobSalaryFormState.Salary);
    // The raise gives 20.6 an hour. For 75 hours that is 40170 a year, 3.4375 percent less than
    // 41600; for 80 hours it is 42848, the 3 percent that were typed.
    percent.setValue(3);
    scheduledHours.setValue(75);
    frequency.setValue('annual');
    expect([rate.value, percent.value]).toEqual([40_170, -3.4375]);
    scheduledHours.setValue(80);
    expect([rate.value, percent.value]).toEqual([42_848, 3]);
  });
});

test('hours and a pay group are only required from people who have them', () => {
  // This person has neither hours nor a pay group, and the form must not ask for them before
  // something else can be changed.
  const { editor, scheduledHours, payGroup } = edit({ jobInfo: { scheduledHours: -1, payGroupCode: null } });
  expect([scheduledHours.value, editor.toRequest()?.payroll]).toEqual([null, {}]);
  scheduledHours.setValue(40);
  expect(editor.toRequest()?.payroll).toEqual({ scheduledHours: 40 });
  const others = edit();
  // The default employee has both, so emptying them is an error here.
  others.scheduledHours.setValue(null);
  others.payGroup.setValue(null);
  expect([others.scheduledHours.valid, others.payGroup.valid, payGroup.valid]).toEqual([false, false, true]);
});

test('the hours of another pay period are sent, also if they are as many as before', () => {
  const { editor, scheduledHours, payGroup } = edit();
  payGroup.setValue('MONTHLY');
  // The number equals the old one, but it now counts for a month. Comparing the numbers alone
  // would drop it from the request.
  scheduledHours.setValue(80);
  expect(editor.toRequest()?.payroll).toEqual({ payGroupCode: 'MONTHLY', scheduledHours: 80 });
});

test('people can keep a job, a pay group and a type that the company no longer offers', () => {
  const employeeTypeCode = { code: 'OLD', description: 'Seasonal' };
  // None of the three codes is in the lists of the company.
  const { editor, payGroup } = edit({ jobInfo: { jobCode: 'GONE', payGroupCode: 'OLD', employeeTypeCode } });
  const { data, form } = editor;
  form.controls.job.controls.alternateTitle.setValue('Night baker');
  expect(editor.toRequest()).toMatchObject({ payroll: {}, job: { alternateTitle: 'Night baker' } });
  // The old job isn't sent again when another field changes.
  expect(editor.toRequest()?.job).not.toHaveProperty('jobCode');
  // There is no job to take a description from, so the title in the profile is shown.
  expect(form.controls.job.controls.job.value[0].label).toEqual({ value: 'Baker' });
  // The person's own entry is put in front of the offered ones, so that the field can show it.
  const offered = [data.payGroups, data.employeeTypes].map(list => list.map(({ code }) => code));
  expect([payGroup.value, ...offered]).toEqual(['OLD', ['OLD', 'G', 'MONTHLY', 'CANADA'], ['OLD']]);
});

describe('pay scales', () => {
  const step = (stepNo: number, stepAmount: number) => ({ stepNo, stepAmount });
  // The terms of a lead on step 1, as the server reports them.
  const onStep = { jobCode: 'LEAD', payScaleCode: scale, payScalesStepDetails: step(1, 30) };
  // The scale has to be set first, as the steps on offer depend on it and on the effective date.
  const chooseStep = ({ editor, payScales, payScalesStepDetails }: Form, chosen = scale) => {
    payScales.setValue(chosen);
    payScalesStepDetails.setValue(editor.rules.paySteps()![0]);
  };

  test('another job with pay scales locks the salary part on and needs a step; one without frees it', () => {
    const form = edit();
    const { editor, choose, formToggle } = form;
    choose(lead);
    // The new job is paid by its scale, so the salary can't be left out. A scale without a step,
    // as set next, is still not enough.
    expect([formToggle.value, formToggle.disabled, editor.toRequest()]).toEqual([true, true, null]);
    form.payScales.setValue(scale);
    expect(editor.toRequest()).toBeNull();
    chooseStep(form);
    expect(editor.toRequest()?.salary).toEqual(pay(30, 'hourly', { payScaleCode: 'L', stepNo: 1 }));

    choose(baker);
    // The part stays on but can be switched off now. Both parts are empty, as everything is back
    // to what it was.
    expect([formToggle.value, formToggle.disabled]).toEqual([true, false]);
    expect(editor.toRequest()).toMatchObject({ job: {}, salary: {} });
    choose(trainer);
    // The job needs a scale and has none, so the error is shown at the job, where the user can
    // solve it.
    expect(editor.form.controls.job.controls.job.errors).toEqual({ payScaleEmpty: true });
  });

  test('without the list of pay scales, only other jobs that need one can’t be chosen', () => {
    const { editor, choose } = edit({ payScales: [] });
    expect(editor.toRequest()).not.toBeNull();
    choose(lead);
    expect(editor.form.controls.job.controls.job.errors).toEqual({ payScaleEmpty: true });
    // Somebody who already has the job keeps the scale and step from their own terms, and both are
    // sent with the new rate although the list is empty.
    const own = edit({ payScales: [], jobInfo: onStep }, JobSalaryFormState.Salary);
    own.rate.setValue(31);
    expect(own.editor.toRequest()?.salary).toEqual(pay(31, 'hourly', { payScaleCode: 'L', stepNo: 1 }));
  });

  test('after a job with pay scales, the salary is again what it was before, not that of the pay step', () => {
    const form = edit();
    const { editor, choose, rate, frequency, percent } = form;
    // The step pays 30, which is 50 percent more than 20. That amount must not remain once the job
    // is changed back.
    const tryLead = () => {
      choose(lead);
      chooseStep(form);
      expect([rate.value, frequency.value, percent.value]).toEqual([30, 'hourly', 50]);
      choose(baker);
    };
    tryLead();
    expect([rate.value, frequency.value, percent.value]).toEqual([20, 'hourly', 0]);
    frequency.setValue('annual');
    // A typed salary has to survive the detour as well, together with its frequency.
    form.rate.setValue(52000);
    form.formToggle.setValue(true);
    tryLead();
    expect(editor.toRequest()?.salary).toEqual(pay(52000, 'annual'));
  });

  test.each([
    ['on a step', onStep, 30],
    ['above the top step', { ...onStep, payScalesStepDetails: null }, 40],
  ])('%s: the pay stays until another step is chosen', (_, jobInfo, hourly) => {
    const rates = hourlyPay(hourly);
    // Runs with either part open from the start. Where the salary part is off, the missing salary
    // is read as an empty one.
    for (const state of Object.values(JobSalaryFormState)) {
      const form = edit({ jobInfo, rates }, state);
      const { editor, choose, rate, effectiveDate } = form;
      expect([rate.value, rate.disabled, editor.toRequest()?.salary ?? {}]).toEqual([hourly, true, {}]);
      effectiveDate.setValue(inDays(30));
      // On this day no step of the scale was in force yet. Going there and back must neither clear
      // the pay nor replace it by the amount of a step.
      effectiveDate.setValue('2021-01-01');
      expect([rate.value, editor.toRequest()?.salary ?? {}]).toEqual([hourly, {}]);
      effectiveDate.setValue(inDays(30));
      // The rest changes the job first and then switches the salary on, which is the order of the
      // other state.
      if (state === JobSalaryFormState.Salary) continue;
      choose(baker);
      form.formToggle.setValue(true);
      // Leaving the scale is a change even if the amount stays: the pay is sent whole, now without
      // scale and step.
      expect(editor.toRequest()?.salary).toEqual(pay(hourly, 'hourly'));
      choose(lead);
      expect([form.formToggle.enabled, editor.toRequest()?.salary]).toEqual([true, {}]);
    }
  });

  test.each([
    ['above the top step', { ...onStep, payScalesStepDetails: null }, true],
    ['not on a pay scale yet', { jobCode: 'LEAD' }, true],
    ['on a step', onStep, false],
  ])('%s: a chosen step can be cleared only by those who have none', (_, jobInfo, canClear) => {
    const other = { ...scale, stepInfos: [{ effectiveDate: '2021-07-01', paySteps: [step(1, 30), step(2, 35)] }] };
    const person = { jobInfo, rates: hourlyPay(40), payScales: [other] };
    const { editor, payScales, payScalesStepDetails, rate } = edit(person, JobSalaryFormState.Salary);
    const { rules } = editor;
    // Tells the two kinds apart: those who have a scale clear the step, and those without one
    // clear the scale.
    const own = payScales.value;
    const clearable = () => (own ? rules.canClearStep() : rules.canClearScale());
    // Nothing has been chosen yet, so there is nothing to clear.
    expect(clearable()).toBe(false);
    payScales.setValue(other);
    payScalesStepDetails.setValue(rules.paySteps()![1]);
    expect([rate.value, clearable()]).toEqual([35, canClear]);
    if (!canClear) return;
    // Clearing goes back to the 40 that the person has now, not to an empty rate. Those already on
    // a step have no such state to return to.
    (own ? payScalesStepDetails : payScales).setValue(null);
    expect([rate.value, clearable(), editor.toRequest()?.salary]).toEqual([40, false, {}]);
  });

  test.each([
    ['the new amount of their step, from the day on which it holds', 28, [28, 30], { rate: 30, stepNo: 1 }],
    ['never a cut', 31, [31, 31], {}],
  ])('employees on a step get %s', (_, hourly, shown, sent) => {
    // The step rises from 28 to 30 on day 20. Somebody with 31 already has more than that and
    // keeps it.
    const stepInfos = [
      { effectiveDate: inDays(20), paySteps: [step(1, 30)] },
      { effectiveDate: '2021-07-01', paySteps: [step(1, 28)] },
    ];
    const person = { jobInfo: onStep, rates: hourlyPay(hourly), payScales: [{ ...scale, stepInfos }] };
    const { editor, effectiveDate, rate } = edit(person, JobSalaryFormState.Salary);
    const today = rate.value;
    // The step itself isn't touched. The date alone brings its new amount, and today's date takes
    // it back below.
    effectiveDate.setValue(inDays(30));
    expect([today, rate.value]).toEqual(shown);
    expect(editor.toRequest()?.salary).toMatchObject(sent);
    effectiveDate.setValue(inDays(0));
    expect([rate.value, editor.toRequest()?.salary]).toEqual([today, {}]);
  });

  test('steps are in force from the day after they begin, and another date clears the chosen one', () => {
    const form = edit();
    const { choose, editor, effectiveDate, payScales, payScalesStepDetails, rate } = form;
    choose(lead);
    chooseStep(form);
    // On the very day on which the step of 30 begins, the older 28 still holds. The choice is
    // cleared because its amount no longer fits the date.
    effectiveDate.setValue('2022-07-01');
    expect([payScalesStepDetails.value, rate.value, editor.rules.paySteps()?.[0].stepAmount]).toEqual([null, null, 28]);
    // This is the first day of the oldest steps, so none is in force yet. The error appears at the
    // date and at the scale, as changing either may solve it.
    effectiveDate.setValue('2021-07-01');
    expect([effectiveDate.errors, payScales.errors]).toEqual([{ effectiveDate: true }, { payScaleDate: true }]);
  });

  // The amount is compared with what the person earns. 27 is near 24.5 an hour, and 65000 is near
  // 60000 a year. For salaried staff, 27 is near the hourly 28.85 but not in line with their usual
  // frequency, so the result is null, as it is when no pay is known.
  test.each([
    ['hourly staff', 27, 'hourly', { hourly: 24.5, annual: 50960 }, 'hourly'],
    ['salaried staff, a salary', 65000, 'annual', { hourly: 0, annual: 60000 }, 'annual'],
    ['salaried staff, an hourly rate', 27, 'annual', { hourly: 28.85, annual: 60000 }, null],
    ['nobody knows what they earn', 27, 'hourly', {}, null],
  ] as const)('a scale doesn’t say for what it pays: %s', (_, stepAmount, usual, rates, frequency) => {
    const known = { ...TWO_WEEKS, rates };
    const own = { ...scale, frequency: undefined };
    expect(payOfStep(own, step(1, stepAmount), usual, known, known)).toEqual({ rate: stepAmount, frequency });
  });

  test('if a scale doesn’t say for what it pays, and it can’t be told, the user does', () => {
    const form = edit({
      jobInfo: { payType: 'S', salaryOrHourlyCode: { code: 'S', description: 'Salaried' } },
      rates: { hourly: 28.85, annual: 60000 },
      payScales: [{ ...scale, frequency: undefined }],
    });
    const { editor, choose, frequency, rate } = form;
    choose(lead);
    chooseStep(form, editor.data.payScales[0]);
    // The amount of the step is shown, but without a frequency it can't be sent, so the field is
    // left open for the user.
    expect([rate.value, frequency.value, frequency.enabled, editor.toRequest()]).toEqual([30, null, true, null]);
    // Picking a frequency here says what the 30 stands for. It must not convert the amount, or the
    // way from year to hour would change it.
    frequency.setValue('annual');
    frequency.setValue('hourly');
    expect(editor.toRequest()?.salary).toEqual(pay(30, 'hourly', { payScaleCode: 'L', stepNo: 1 }));
    frequency.setValue(null);
    // The pay type answers the question too: for hourly staff, 30 is by the hour.
    editor.form.controls.job.controls.hourlySalaried.setValue('H');
    expect(editor.toRequest()?.salary).toEqual(pay(30, 'hourly', { payScaleCode: 'L', stepNo: 1 }));
  });
});

describe('a change for a day on which another one will hold', () => {
  // The history gives names, not codes, so the job and the scale have to be found by their
  // descriptions. The step comes as a number.
  const toLead = record(20, {
    rates: [20, 30],
    jobCode: { changed: true, newValue: { description: 'LEAD' } },
    payScaleCode: { changed: true, newValue: { description: 'Leads' } },
    payScaleStepNumber: { changed: true, newValue: 1 },
  });

  test('a typed rate stays, and the form says what it builds on', () => {
    const history = [record(20, { rates: [20, 21.6] }), record(-400, { rates: [18, 20] })];
    const { editor, effectiveDate, rate, percent } = edit({ history }, JobSalaryFormState.Salary);
    rate.setValue(27);
    // Before the raise of 400 days ago the pay was 18, so the typed 27 is 50 percent more. Against
    // today's 20 it is 35 percent, and there are no other terms to point out.
    effectiveDate.setValue(inDays(-500));
    expect([rate.value, percent.value, editor.rules.otherTerms()?.rates?.hourly]).toEqual([27, 50, 18]);
    effectiveDate.setValue(inDays(0));
    expect([rate.value, percent.value, editor.rules.otherTerms()]).toEqual([27, 35, undefined]);
  });

  test('the other fields of the job are those of that day, too, and can be changed back', () => {
    const from = (oldValue: string, newValue: string) => ({
      changed: true,
      oldValue: { description: oldValue },
      newValue: { description: newValue },
    });
    // "Distribution" isn't among the departments on offer, yet the form has to show it for the
    // days after the change.
    const history = [
      record(20, { manager: from('José', 'Ruth'), orgLevels: [{ label: '1', ...from('Bakery', 'Distribution') }] }),
    ];
    const { editor, effectiveDate } = edit({ history });
    const { manager, orgLevels } = editor.form.controls.job.controls;
    effectiveDate.setValue(inDays(30));
    // The keys are the levels, so the first control is that of level 1.
    const [department] = Object.values(orgLevels.controls);
    expect([manager, department].map(({ value }) => value[0].label.value)).toEqual(['Ruth', 'Distribution']);
    expect(editor.toRequest()?.job).toEqual({});
    department.setValue([optionOf({ code: 'BK', description: 'Bakery' })]);
    // Bakery is the department today, but on day 30 it is a change and has to be sent.
    expect(editor.toRequest()?.job).toEqual({ orgLevels: { 1: 'BK' } });
    // On a day on which this is the department anyway, nothing is left to change.
    effectiveDate.setValue(inDays(10));
    expect(editor.toRequest()?.job).toEqual({});
  });

  test('the pay type of that day is found by its name; if it is unknown, the user enters the whole pay', () => {
    const editWith = (payType: string) => {
      // The record names the pay type without a code, so it can be used when the list of pay types
      // has the same name.
      const change = record(20, { salaryOrHourly: { changed: true, newValue: { description: payType } } });
      const rates = { changed: true, oldValue: hourlyPay(20), newValue: salary };
      // The rates are put in here because record() builds hourly paid rates, while this person
      // changes to a salary.
      const form = edit({ history: [{ ...change, salaryHistoryDetail: { rates } }] }, JobSalaryFormState.Salary);
      form.effectiveDate.setValue(inDays(30));
      return form;
    };
    const known = editWith('Salaried');
    expect([known.rate.value, known.frequency.value, known.editor.toRequest()?.salary]).toEqual([60000, 'annual', {}]);
    const { editor, rate, frequency } = editWith('Commission');
    // "Commission" isn't in the list. Neither the amount nor its frequency can be told then, and
    // both are left empty.
    expect([rate.value, frequency.value, editor.toRequest()]).toEqual([null, null, null]);
    rate.setValue(30);
    frequency.setValue('hourly');
    expect(editor.toRequest()?.salary).toEqual(pay(30, 'hourly'));
  });

  test('the next change after the effective date is known, as it stays the same', () => {
    // Day 20 has two records, the transfer and the promotion. They have to be told as one change,
    // with the job from one and the rates up to 30.
    const history = [record(60, { rates: [30, 33] }), record(20, transfer), toLead, record(-400, { rates: [18, 20] })];
    const { editor, effectiveDate } = edit({ history }, JobSalaryFormState.Salary);
    const next = { day: inDays(20), job: { description: 'LEAD' }, rates: { hourly: 30 } };
    expect(editor.rules.laterChange()).toMatchObject(next);
    // A change on the effective date itself is no longer a later one, so the next is that of day
    // 60, which has no new job.
    effectiveDate.setValue(inDays(20));
    expect(editor.rules.laterChange()).toMatchObject({ day: inDays(60), job: undefined, rates: { hourly: 33 } });
    effectiveDate.setValue(inDays(60));
    expect(editor.rules.laterChange()).toBeUndefined();
  });

  test.each(Object.values(JobSalaryFormState))(
    '%s: after a planned promotion, the pay scale is that of the new job',
    state => {
      const { editor, effectiveDate, payScales, payScalesStepDetails, rate } = edit({ history: [toLead] }, state);
      // On day 30 the promotion holds: its scale, step and pay are filled in, and as they are
      // already planned, nothing is sent.
      effectiveDate.setValue(inDays(30));
      expect([payScales.value, payScalesStepDetails.value?.stepNo, rate.value]).toEqual([scale, 1, 30]);
      expect(editor.toRequest()?.salary ?? {}).toEqual({});
      expect(editor.toRequest()?.job ?? {}).toEqual({});
      // Ten days from now the promotion is still ahead. The scale has to go again, and the rate
      // can be typed as for a baker.
      effectiveDate.setValue(inDays(10));
      expect([payScales.value, rate.value, rate.enabled]).toEqual([null, 20, true]);
      expect(editor.toRequest()?.salary ?? {}).toEqual({});
    },
  );
});
