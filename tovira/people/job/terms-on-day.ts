import { haveSameContents } from '@tovira/core/http/contents-of';
import type { Code } from '@tovira/core/people';
import type { SelectorOption } from '@tovira/ui/option-selector';
import { isoDay } from '@tovira/ui/formats/local-days';
import { HistoryType, type Change, type JobHistoryRecord } from '../history/history-api';
import type { RateFrequency, JobRecord, OrgLevel, OrgLevelValue } from './job-api';
import { frequencyOf, managerOption, presetOrgLevel, type JobSalaryData } from './job-salary-form';
import { ratesFrom, type KnownRates, type PaySchedule } from './pay-rates';

/** An employee's job and pay on a day. */
export interface TermsOnDay extends PaySchedule {
  job: JobRecord | undefined;
  alternateTitle: string | null;
  payType: string | null;
  manager: SelectorOption<string> | undefined;
  /** By level. */
  orgLevels: Record<string, OrgLevelValue | undefined>;
  /** Undefined if the pay on that day can't be known. */
  rates: KnownRates | undefined;
  currencyCode: string | undefined;
  /** By the hour or by the year, as the employee is paid. Null if that can't be known, nor then the `rates`. */
  frequency: RateFrequency | null;
  payGroupCode: string | null;
  payScaleCode: string | undefined;
  stepNo: number | undefined;
}

/** What a later change sets. */
export interface LaterChange {
  day: string;
  /** Undefined if the job stays. */
  job: { description: string } | undefined;
  /** Undefined if the pay stays, or can't be known. */
  rates: KnownRates | undefined;
  currencyCode: string | undefined;
}

type Read<Value> = (record: JobHistoryRecord) => Change<Value> | null | undefined;
type Named = { description?: string | null };

const readJob: Read<Named> = ({ jobHistoryDetail }) => jobHistoryDetail?.jobCode;
const readTitle: Read<string> = ({ jobHistoryDetail }) => jobHistoryDetail?.altJobTitle;
const readManager: Read<Named> = ({ jobHistoryDetail }) => jobHistoryDetail?.manager;
const readPayType: Read<Named> = ({ jobHistoryDetail }) => jobHistoryDetail?.salaryOrHourly;
const readPayPeriod: Read<Named> = ({ jobHistoryDetail }) => jobHistoryDetail?.payPeriod;
const readPayScale: Read<Named> = ({ jobHistoryDetail }) => jobHistoryDetail?.payScaleCode;
const readStep: Read<number> = ({ jobHistoryDetail }) => jobHistoryDetail?.payScaleStepNumber;
const readHours: Read<number> = ({ jobHistoryDetail }) => jobHistoryDetail?.scheduledWorkHours;
const readCurrency: Read<string> = ({ salaryHistoryDetail }) => salaryHistoryDetail?.currencyCode;
const readOrgLevel =
  ({ label }: OrgLevel): Read<Named> =>
  ({ jobHistoryDetail }) =>
    jobHistoryDetail?.orgLevels?.find(level => level.label === label);
/**
 * After a change of the currency, the old amount means nothing, even if the record says that it stays. And the server may
 * withhold the amounts of a change of pay.
 */
const readRates: Read<KnownRates> = ({ historyTypes, salaryHistoryDetail }) => {
  const { rates, currencyCode } = salaryHistoryDetail ?? {};
  const isUnknown = rates ? !rates.changed && currencyCode?.changed : historyTypes?.includes(HistoryType.Compensation);
  return isUnknown ? { changed: true } : rates;
};

/** Records may also have the values that they leave as they are, or lack them: only `changed` tells. */
const changesIn = <Value>(history: JobHistoryRecord[], read: Read<Value>) =>
  history.flatMap(record => {
    const change = read(record);
    return change?.changed ? [{ ...change, day: record.effectiveDate }] : [];
  });

/** The value after all changes of one day, in whatever order they are listed. Undefined if that can't be told. */
function valueAfter<Value>(changes: Change<Value>[]): Value | undefined {
  const [last, ...others] = changes.filter(
    one => !changes.some(other => other !== one && haveSameContents(other.oldValue, one.newValue)),
  );
  const isClear = others.every(other => haveSameContents(other.newValue, last.newValue));
  return isClear ? (last?.newValue ?? undefined) : undefined;
}

const valueBefore = <Value>(changes: Change<Value>[]) =>
  valueAfter(changes.map(({ changed, oldValue, newValue }) => ({ changed, oldValue: newValue, newValue: oldValue })));

/** @param current today's value, which is also that of other days if nothing changes in between */
function valueOn<Value>(
  day: string,
  history: JobHistoryRecord[],
  read: Read<Value>,
  current: Value | undefined,
): Value | undefined {
  const changes = changesIn(history, read);
  const today = isoDay();
  const changesOn = (one: string | undefined) => changes.filter(change => change.day === one);
  const days = changes.map(change => change.day).sort();
  const lastDay = days.filter(one => one <= day).at(-1);
  if (day < today) {
    const nextDay = days.find(one => one > day && one <= today);
    return nextDay ? (valueBefore(changesOn(nextDay)) ?? valueAfter(changesOn(lastDay))) : current;
  }
  // Where the server is, it may still be yesterday: today's changes count, too.
  if (!lastDay || lastDay < today) return current;
  return valueAfter(changesOn(lastDay)) ?? (lastDay === today ? current : undefined);
}

/**
 * The next change of job or pay after this day, with all that changes on that day. It stays as it is, so it may undo a
 * raise that begins on this day.
 */
export function changeAfter(day: string, { history, salaryInfo }: JobSalaryData): LaterChange | undefined {
  const isLater = (change: { day: string }) => change.day > day;
  const jobs = changesIn(history ?? [], readJob).filter(isLater);
  const pay = changesIn(history ?? [], readRates).filter(isLater);
  const next = [...jobs, ...pay].map(change => change.day).sort()[0];
  if (!next) return undefined;
  const isNext = (change: { day: string }) => change.day === next;
  const description = valueAfter(jobs.filter(isNext))?.description;
  return {
    day: next,
    job: description ? { description } : undefined,
    rates: valueAfter(pay.filter(isNext)),
    currencyCode: valueOn(next, history ?? [], readCurrency, salaryInfo?.currencyCode),
  };
}

/**
 * A change is based on these, and not on today's: otherwise, a small raise would undo a larger one planned before it.
 */
export function termsOnDay(day: string, data: JobSalaryData): TermsOnDay {
  const { history, jobInfo, jobs, manager, orgLevels, payGroups, payScales, profile, salaryInfo } = data;
  const current: TermsOnDay = {
    job: jobs.find(({ code }) => code === jobInfo.jobCode),
    alternateTitle: jobInfo.altJobTitle ?? null,
    payType: jobInfo.salaryOrHourlyCode?.code ?? null,
    manager: manager ? managerOption(manager) : undefined,
    orgLevels: Object.fromEntries(orgLevels.map(level => [level.level, presetOrgLevel(level, profile)])),
    rates: salaryInfo?.rates,
    currencyCode: salaryInfo?.currencyCode,
    frequency: frequencyOf(jobInfo.payType),
    scheduledHours: jobInfo.scheduledHours > 0 ? jobInfo.scheduledHours : null,
    payPeriodCode: jobInfo.payPeriodCode ?? null,
    payGroupCode: jobInfo.payGroupCode ?? null,
    payScaleCode: jobInfo.payScaleCode?.code,
    stepNo: jobInfo.payScalesStepDetails?.stepNo,
  };
  if (!history) return day === isoDay() ? current : { ...current, rates: undefined };

  const on = <Value>(read: Read<Value>, now: Value | undefined) => valueOn(day, history, read, now);
  /** The history has descriptions instead of codes. */
  const itemOn = <Item extends Code>(read: Read<Named>, items: Item[], now: Item | undefined) => {
    const unchanged: Named = {};
    const value = on(read, unchanged);
    return value === unchanged ? now : itemNamed(value?.description, items);
  };
  const period: Code = { code: current.payPeriodCode ?? '', description: '' };
  const payPeriods = payGroups.flatMap(({ payFrequency }) => payFrequency ?? []);
  const ownManager: Code = { code: '', description: '' };
  const nextManager = itemOn(readManager, [], ownManager);
  const ownPayType = jobInfo.salaryOrHourlyCode ?? undefined;
  const payTypes = [ownPayType ?? [], data.hourlySalariedList].flat();
  const payType = itemOn(readPayType, payTypes, ownPayType);
  const frequency = payTypes.includes(payType!) ? frequencyOf(payType!.code) : null;
  const scheduledHours = on(readHours, current.scheduledHours ?? undefined) ?? 0;
  const terms: TermsOnDay = {
    ...current,
    job: itemOn(readJob, jobs, current.job) ?? current.job,
    alternateTitle: on(readTitle, current.alternateTitle ?? undefined) ?? null,
    payType: payType?.code ?? null,
    frequency: payType === ownPayType ? current.frequency : frequency,
    manager:
      nextManager === ownManager
        ? current.manager
        : nextManager && { value: nextManager.code, label: { value: nextManager.description } },
    orgLevels: Object.fromEntries(
      orgLevels.map(level => [level.level, itemOn(readOrgLevel(level), level.values, current.orgLevels[level.level])]),
    ),
    rates: payType === ownPayType || frequency ? on(readRates, current.rates) : undefined,
    currencyCode: on(readCurrency, current.currencyCode),
    scheduledHours: scheduledHours > 0 ? scheduledHours : null,
    payPeriodCode: itemOn(readPayPeriod, payPeriods, period)?.code || null,
    payScaleCode: itemOn<Code>(readPayScale, payScales, jobInfo.payScaleCode ?? undefined)?.code,
    stepNo: on(readStep, current.stepNo),
  };
  const isSame = (...names: (keyof TermsOnDay)[]) => names.every(name => terms[name] === current[name]);
  // The pay group isn't in the history, but must be another one.
  if (!isSame('payPeriodCode', 'currencyCode')) terms.payGroupCode = null;
  if (!isSame('payPeriodCode', 'scheduledHours')) terms.rates = ratesWith(terms, current);
  return terms;
}

/** What is no longer offered, or has the name of something else, gets a code of its own: it can be kept, but not sent. */
function itemNamed<Item extends Code>(description: string | null | undefined, items: Item[]): Item | undefined {
  if (!description) return undefined;
  const [item, ...others] = items.filter(one => one.description === description);
  return item && others.every(({ code }) => code === item.code) ? item : ({ code: description, description } as Item);
}

/** With other hours or pay periods, only the hourly rate or the annual salary stays as it was. */
function ratesWith({ frequency, rates, ...schedule }: TermsOnDay, current: TermsOnDay): KnownRates | undefined {
  const rate = frequency && rates?.[frequency];
  return rate ? ratesFrom(rate, frequency, schedule, current.rates && { ...current, rates: current.rates }) : undefined;
}
