/*
 * Checks how raw history records become listed entries, detail rows, currencies and timeline rows.
 * The helpers build small records, and a case overrides just the part it is about. Lists are
 * written newest first, as withCurrencies and timelineRows expect. Some cases go through two
 * functions, such as transformHistoryItemDetails and then detailRows, so a failure may lie in
 * either.
 */
import { basisOf } from '../job/pay-rates';
import { HistoryType, type JobHistoryRecord } from './history-api';
import {
  detailRows,
  isListed,
  timelineRows,
  transformHistoryItemDetails,
  withCurrencies,
  type EmploymentHistoryItem,
} from './history-items';

const ALL = { salary: true, job: true, status: true };
/**
 * Listed under All and Job by default, thanks to its id, reason and type.
 */
const record = (more: Partial<JobHistoryRecord>): JobHistoryRecord => ({
  historyId: '1',
  effectiveDate: '2024-03-01',
  reasonCode: { description: 'Review' },
  historyTypes: [HistoryType.Job],
  ...more,
});
const change = <Value>(oldValue: Value | null, newValue: Value | null, changed = true) => ({
  changed,
  oldValue,
  newValue,
});
/**
 * The other rates stay 0, so a comparison based on one of them would give no percentage.
 */
const yearly = (annual: number) => ({ hourly: 0, weekly: 0, period: 0, annual });

// A reason of "" doesn't count, and a status change needs its detail object, though an empty one
// will do.
test.each<[Partial<JobHistoryRecord>, HistoryType, boolean]>([
  [{}, HistoryType.All, true],
  [{}, HistoryType.Compensation, false],
  [{ reasonCode: { description: '' } }, HistoryType.All, false],
  [{ reasonCode: null, isStatusChange: true }, HistoryType.All, false],
  [{ reasonCode: null, isStatusChange: true, statusHistoryDetailDto: {} }, HistoryType.All, true],
])('%j under %s is listed: %s', (more, type, expected) => {
  expect(isListed(record(more), type)).toBe(expected);
});

// A step or hours cleared to null become -1 and show as "", while a new step of 0 shows as "0". An
// old value of 0 shows as "0" for hours but as "" for the step.
test.each<[JobHistoryRecord['jobHistoryDetail'], string[][]]>([
  [{ altJobTitle: change(' Chef ', null) }, [['', 'Chef']]],
  [{ payScaleStepNumber: change(3, 0) }, [['0', '3']]],
  [{ payScaleStepNumber: change(0, 2) }, [['2', '']]],
  [{ payScaleStepNumber: change(2, null) }, [['', '2']]],
  [{ scheduledWorkHours: change(0, null) }, [['', '0']]],
  [{ altJobTitle: change('a', 'b', false) }, []],
])('the job details %j show %j', (jobHistoryDetail, expected) => {
  const details = transformHistoryItemDetails(record({ jobHistoryDetail }), ALL)!;
  expect(detailRows(details).map(({ value, previous }) => [value, previous])).toEqual(expected);
  expect(details.noChangesDetected).toBe(!expected.length);
});

// From the oldest up: GBP is found as the old value of the only change, so the two oldest records
// get GBP. The change then sets CAD, which the newest inherits.
test('records without a currency have that of the record before, or the one from which it changed', () => {
  const records = [{ changed: false }, change('GBP', 'CAD'), null, { changed: false }].map(currencyCode =>
    record({ salaryHistoryDetail: currencyCode && { currencyCode } }),
  );
  const currencies = withCurrencies(records).map(({ salaryHistoryDetail }) => salaryHistoryDetail?.currencyCode);
  expect(currencies.map(code => code?.newValue)).toEqual(['CAD', 'CAD', 'GBP', 'GBP']);
});

// In the older record both currencies end up as GBP, so 100 - 95 = 5 is given although changed is
// true. In the latest, GBP from the record before meets CAD, so there is no difference.
test('if a change of currency lacks the old one, the previous pay has the currency of the record before', () => {
  const pay = (from: number, to: number, newValue: string) =>
    record({
      salaryHistoryDetail: { rates: change(yearly(from), yearly(to)), currencyCode: { changed: true, newValue } },
    });
  const [latest, before] = withCurrencies([pay(100, 120, 'CAD'), pay(95, 100, 'GBP')]).map(one =>
    transformHistoryItemDetails(one, ALL)!,
  );
  expect([latest.salaryCurrency, latest.newSalaryCurrency, latest.deltaSalary]).toEqual(['GBP', 'CAD', undefined]);
  expect([before.salaryCurrency, before.newSalaryCurrency, before.deltaSalary]).toEqual(['GBP', 'GBP', 5]);
});

test('if no record has a currency, all have the employee’s', () => {
  const raise = record({ salaryHistoryDetail: { rates: change(yearly(100), yearly(105)) } });
  const [details] = withCurrencies([raise], 'CAD').map(one => transformHistoryItemDetails(one, ALL)!);
  expect([details.salaryCurrency, details.newSalaryCurrency]).toEqual(['CAD', 'CAD']);
});

// An other rate of 0 stays 0, while "" becomes -1. From CAD to USD the amounts 100 and 105 aren't
// compared, so the 5 percent is missing.
test('salaries are compared within one currency only, and hidden from users without the right to see them', () => {
  const otherRates = { otherRate2: change<number | ''>(null, 0), otherRate4: change<number | ''>(5, '') };
  const raise = (from: string) =>
    record({
      salaryHistoryDetail: {
        rates: change(yearly(100), yearly(105)),
        currencyCode: change(from, 'USD', from !== 'USD'),
        otherRates,
      },
    });
  expect(transformHistoryItemDetails(raise('USD'), ALL)).toMatchObject({
    percentageSalaryChange: 5,
    otherRates: [{ rate: { newValue: 0 } }, { rate: { newValue: -1 }, translationStr: 'pellora.OtherRate4' }],
  });
  const converted = transformHistoryItemDetails(raise('CAD'), ALL)!;
  expect([converted.percentageSalaryChange, converted.salaryCurrency, converted.newSalaryCurrency]).toEqual([
    undefined,
    'CAD',
    'USD',
  ]);
  expect(transformHistoryItemDetails(raise('USD'), { ...ALL, salary: false })?.ratesData).toBeUndefined();
});

// The basis comes from the new rates. With 65000 a year before and only 32 an hour after, the old
// hourly rate is 0, so no percentage is possible; from 32 to 35.2 an hour it is 10.
test.each([
  ['unknown annual pay', { hourly: 32, annual: 0 }, { hourly: 35.2, annual: 0 }, 'hourly', 10],
  [
    'a change from annual to unknown annual pay',
    { hourly: 0, annual: 65000 },
    { hourly: 32, annual: 0 },
    'hourly',
    undefined,
  ],
  ['no pay any more', { hourly: 20, annual: 41600 }, { hourly: 0, annual: 0 }, 'annual', -100],
  ['a first pay', { hourly: 0, annual: 0 }, { hourly: 20, annual: 41600 }, 'annual', undefined],
])('%s: %j and %j are compared and shown correctly', (_, before, after, basis, percent) => {
  const [old, rates] = [before, after].map(known => ({ ...yearly(0), ...known }));
  const raise = record({ salaryHistoryDetail: { rates: change(old, rates) } });
  expect(basisOf(rates)).toBe(basis);
  const details = transformHistoryItemDetails(raise, ALL);
  expect([details?.percentageSalaryChange, details?.prevRatesData]).toEqual([
    percent,
    before.annual || before.hourly ? old : null,
  ]);
});

// In the summary the gap hides the termination. It takes the rehire as the entry before it, so no
// line touches it, and the hire below it loses its upper line, too.
test('the line breaks below a hire, and a summary keeps the first two entries and the last', () => {
  const { Job, Rehire, Termination, Hire } = HistoryType;
  const items = [Job, Rehire, Termination, Hire].map(summaryType => ({ summaryType }) as EmploymentHistoryItem);
  const drawn = (isSummary: boolean) =>
    timelineRows(items, isSummary).map(
      row => `${row.hasLineAbove ? '|' : ''}${row.item?.summaryType ?? '…'}${row.hasLineBelow ? '|' : ''}`,
    );
  expect(drawn(false)).toEqual(['JobChange|', '|Rehire', 'Termination|', '|Hire']);
  expect(drawn(true)).toEqual(['JobChange|', '|Rehire', '…', 'Hire']);
});
