/*
 * Turns raw history records into what the timeline and the details show.
 * transformHistoryItemDetails gathers the changed fields that the switches allow,
 * transformHistoryData builds a timeline entry on top of it, and detailRows and timelineRows
 * prepare the rows. withCurrencies works on the whole list and has to run before these, because a
 * record alone may not say its currency. The functions leave their input as it is.
 */
import type { PayRates } from '@tovira/core/people';
import { basisOf, percentChange } from '../job/pay-rates';
import { HistoryType, type Change, type JobHistoryRecord } from './history-api';

/** Which groups of fields the viewer may see. */
export interface HistorySwitches {
  salary: boolean;
  job: boolean;
  status: boolean;
}

/** One entry of the timeline. */
export interface EmploymentHistoryItem {
  /** Undefined for a status change, which has no details page. */
  id?: string;
  title: string;
  effectiveDate: string;
  summaryType: HistoryType;
  subtitle?: string;
  newSalary?: PayRates;
  newSalaryCurrency?: string;
  /** In percent. */
  deltaSalary: number;
}

/** What one record has changed. Unchanged fields are absent; -1 and "" mean that the field was cleared. */
export interface HistoryItemDetails {
  id?: string;
  title: string;
  effectiveDate: string;
  /**
   * Looks only at what the switches let through: a record that changed just the pay has true here
   * if salary is off.
   */
  noChangesDetected: boolean;
  ratesData?: PayRates;
  /**
   * Null if the old rates are missing or all 0; absent if there is no change of pay to show.
   */
  prevRatesData?: PayRates | null;
  /**
   * An amount in the basis of the new pay, such as per hour; absent if old and new can't be
   * compared.
   */
  deltaSalary?: number;
  percentageSalaryChange?: number;
  /** The currency before the change. */
  salaryCurrency?: string;
  newSalaryCurrency?: string;
  otherRates?: { rate: Change<number>; translationStr: string }[];
  jobTitle?: string;
  prevJobTitle?: string;
  altJobTitle?: string;
  prevAltJobTitle?: string | null;
  employeeStatus?: string;
  prevEmployeeStatus?: string;
  scheduledWorkHours?: number;
  prevScheduledWorkHours?: number;
  payPeriod?: string;
  prevPayPeriod?: string;
  fullOrPartTime?: string;
  prevFullOrPartTime?: string;
  salaryOrHourly?: string;
  prevSalaryOrHourly?: string;
  payScale?: string;
  prevPayScale?: string;
  payScaleStepNumber?: number;
  prevPayScaleStepNumber?: number | null;
  manager?: string;
  prevManager?: string;
  orgLevels?: { label: string; value: string; prevValue?: string }[];
}

/**
 * Within this module it hides TypeScript's own Extract. A function that returns it must leave out
 * the key of an unchanged field, not set it to undefined, because noChangesDetected counts keys.
 */
type Extract = Partial<HistoryItemDetails>;
type CodeChange = Change<{ description?: string | null }>;

const OTHER_RATES = [
  ['otherRate1', 'pellora.OtherRate1'],
  ['otherRate2', 'pellora.OtherRate2'],
  ['otherRate3', 'pellora.OtherRate3'],
  ['otherRate4', 'pellora.OtherRate4'],
] as const;

/** In the timeline, a record is named after the first of these that is among its types. */
const SUMMARY_ORDER = [HistoryType.Hire, HistoryType.Rehire, HistoryType.Termination, HistoryType.Promotion];

/**
 * A cleared value gives "", which keeps it apart from the undefined of an unchanged field.
 */
const newText = ({ newValue }: CodeChange) => newValue?.description?.trim() ?? '';
const oldText = ({ oldValue }: CodeChange) => oldValue?.description?.trim();

/**
 * A status change is named after its new status, or after the reason if that has no description.
 * Only null and undefined fall through, so a status description of "" stays the title.
 */
function titleOf({ isStatusChange, statusHistoryDetailDto, reasonCode }: JobHistoryRecord): string {
  const status = isStatusChange ? statusHistoryDetailDto?.employeeStatusCode?.newValue?.description : null;
  return status ?? reasonCode?.description ?? '';
}

/**
 * Under All the type isn't checked, but the second test still applies: a record needs an id and a
 * reason, or must be a status change with its detail object.
 */
export function isListed(record: JobHistoryRecord, type: HistoryType): boolean {
  if (type !== HistoryType.All && !record.historyTypes?.includes(type)) return false;
  return !!(
    (record.historyId && record.reasonCode?.description) ||
    (record.isStatusChange && record.statusHistoryDetailDto)
  );
}

/**
 * Fills in the currency of records that lack it, because they don't change it: it is that of the record before.
 *
 * @param current the employee's currency today, used if no record has one
 */
export function withCurrencies(records: JobHistoryRecord[], current?: string): JobHistoryRecord[] {
  // The oldest comes first in this array. map has already made a new one, so reverse doesn't touch
  // the order of records.
  const currencies = records.map(({ salaryHistoryDetail }) => salaryHistoryDetail?.currencyCode).reverse();
  // The oldest records may lack it, too. They have that of the first one that says.
  let known = currencies.map(currency => currency?.oldValue || currency?.newValue).find(Boolean) ?? current;
  // The newest record comes first.
  return records.reduceRight<JobHistoryRecord[]>((later, record) => {
    // A record without salary details ends up with an object that holds just the currency.
    const { currencyCode, ...salary } = record.salaryHistoryDetail ?? {};
    // Must come before known moves on, as it is still the currency of the older record here. With
    // GBP known and a change that says only CAD, the old value becomes GBP and known becomes CAD.
    const oldValue = currencyCode?.oldValue || known;
    known = currencyCode?.newValue || known;
    // changed keeps the record's own value and is false only if it has none; the two currencies
    // always replace the record's own.
    const change = { changed: false, ...currencyCode, oldValue, newValue: known };
    return [{ ...record, salaryHistoryDetail: { ...salary, currencyCode: change } }, ...later];
  }, []);
}

export function transformHistoryData(records: JobHistoryRecord[], switches: HistorySwitches): EmploymentHistoryItem[] {
  return records.map(record => {
    // The summary type is taken from SUMMARY_ORDER if one of these is present, so Job with
    // Promotion gives Promotion. Otherwise it is the first type, or Status for an empty or absent
    // list.
    const types = record.historyTypes ?? [];
    const details = transformHistoryItemDetails(record, switches);
    return {
      id: record.historyId,
      title: titleOf(record),
      effectiveDate: record.effectiveDate,
      summaryType: SUMMARY_ORDER.find(type => types.includes(type)) ?? types[0] ?? HistoryType.Status,
      subtitle: details?.jobTitle,
      newSalary: details?.ratesData,
      newSalaryCurrency: details?.newSalaryCurrency,
      deltaSalary: details?.percentageSalaryChange ?? 0,
    };
  });
}

export function transformHistoryItemDetails(
  record: JobHistoryRecord,
  { salary, job, status }: HistorySwitches,
): HistoryItemDetails | null {
  if (!salary && !job && !status) return null;
  // A switch that is off spreads false, which adds no key.
  const changes: Extract = {
    ...(salary && { ...extractSalaryDetails(record), ...getOtherRatesInfo(record) }),
    ...(job && { ...extractTitleDetails(record), ...extractJobDetails(record), ...extractPayScalesDetails(record) }),
    ...(status && extractStatusDetails(record)),
  };
  // The currencies stay out of changes, so a record doesn't count as changed for having one. If
  // only one of the two is known, it serves for both.
  const { oldValue, newValue } = record.salaryHistoryDetail?.currencyCode ?? {};
  return {
    id: record.historyId,
    title: titleOf(record),
    effectiveDate: record.effectiveDate,
    noChangesDetected: Object.keys(changes).length === 0,
    salaryCurrency: oldValue ?? newValue ?? undefined,
    newSalaryCurrency: newValue ?? oldValue ?? undefined,
    ...changes,
  };
}

function extractSalaryDetails({ salaryHistoryDetail }: JobHistoryRecord): Extract {
  const { rates, currencyCode } = salaryHistoryDetail ?? {};
  if (!rates?.changed || !rates.newValue) return {};
  // The new rates set the basis for both sides, so an hourly amount is never set against an annual
  // one.
  const basis = basisOf(rates.newValue);
  // If the old amount is 0 or missing, neither difference nor percentage is given. From 41600 to 0
  // a year the difference is -41600 and the percentage -100.
  const [before, after] = [rates.oldValue?.[basis], rates.newValue[basis]];
  // Amounts in different currencies cannot be compared.
  const isComparable = before && !(currencyCode?.changed && currencyCode.oldValue !== currencyCode.newValue);
  return {
    ratesData: rates.newValue,
    // Before a first pay, all rates may be 0.
    prevRatesData: Object.values(rates.oldValue ?? {}).some(Boolean) ? rates.oldValue : null,
    ...(isComparable && { deltaSalary: after - before, percentageSalaryChange: percentChange(before, after) }),
  };
}

function getOtherRatesInfo({ salaryHistoryDetail }: JobHistoryRecord): Extract {
  const otherRates = OTHER_RATES.flatMap(([name, translationStr]) => {
    const rate = salaryHistoryDetail?.otherRates?.[name];
    if (!rate?.changed) return [];
    // The empty string stands for no amount. So 5 to "" gives 5 and -1, while null to 0 gives null
    // and 0.
    const amount = (value: typeof rate.newValue) => (value === '' ? null : value);
    return {
      rate: { changed: true, oldValue: amount(rate.oldValue), newValue: amount(rate.newValue) ?? -1 },
      translationStr,
    };
  });
  return otherRates.length ? { otherRates } : {};
}

function extractTitleDetails({ jobHistoryDetail }: JobHistoryRecord): Extract {
  const { jobCode, altJobTitle } = jobHistoryDetail ?? {};
  // Needs a new description: without one, the title and the previous title both stay absent,
  // whereas a cleared altJobTitle is kept as "".
  const jobTitle = jobCode?.changed && jobCode.newValue?.description;
  return {
    ...(jobTitle && { jobTitle, prevJobTitle: jobCode.oldValue?.description ?? undefined }),
    ...(altJobTitle?.changed && {
      altJobTitle: altJobTitle.newValue?.trim() ?? '',
      prevAltJobTitle: altJobTitle.oldValue?.trim() || null,
    }),
  };
}

function extractJobDetails({ jobHistoryDetail }: JobHistoryRecord): Extract {
  const { scheduledWorkHours: hours, payPeriod, fullOrPartTime, salaryOrHourly, manager } = jobHistoryDetail ?? {};
  // The key is left out below if no level has changed, as even an empty array would count as a
  // change.
  const orgLevels = (jobHistoryDetail?.orgLevels ?? [])
    .filter(({ changed }) => changed)
    .map(level => ({ label: level.label, value: newText(level), prevValue: oldText(level) }));
  // Hours of 0 are a real value and stay 0; only null and undefined become -1.
  return {
    ...(hours?.changed && { scheduledWorkHours: hours.newValue ?? -1, prevScheduledWorkHours: hours.oldValue ?? -1 }),
    ...(payPeriod?.changed && { payPeriod: newText(payPeriod), prevPayPeriod: oldText(payPeriod) }),
    ...(fullOrPartTime?.changed && {
      fullOrPartTime: newText(fullOrPartTime),
      prevFullOrPartTime: oldText(fullOrPartTime),
    }),
    ...(salaryOrHourly?.changed && {
      salaryOrHourly: newText(salaryOrHourly),
      prevSalaryOrHourly: oldText(salaryOrHourly),
    }),
    ...(manager?.changed && { manager: newText(manager), prevManager: oldText(manager) }),
    ...(orgLevels.length > 0 && { orgLevels }),
  };
}

function extractPayScalesDetails({ jobHistoryDetail }: JobHistoryRecord): Extract {
  // The old step is passed on as it is, null included, and detailRows decides how to show it.
  const { payScaleCode: scale, payScaleStepNumber: step } = jobHistoryDetail ?? {};
  return {
    ...(scale?.changed && { payScale: newText(scale), prevPayScale: oldText(scale) }),
    ...(step?.changed && { payScaleStepNumber: step.newValue ?? -1, prevPayScaleStepNumber: step.oldValue }),
  };
}

function extractStatusDetails({ statusHistoryDetailDto }: JobHistoryRecord): Extract {
  const status = statusHistoryDetailDto?.employeeStatusCode;
  return status?.changed ? { employeeStatus: newText(status), prevEmployeeStatus: oldText(status) } : {};
}

/**
 * Has labelKey for a fixed field and label for an organisation level, which brings its own text.
 */
interface DetailRow {
  labelKey?: string;
  label?: string;
  /** Empty if the field was cleared. */
  value: string;
  /** Empty if there was no previous value to show. */
  previous: string;
}

/** The changed fields below the salary, in the order in which they are shown. */
export function detailRows(item: HistoryItemDetails): DetailRow[] {
  // Undefined means unchanged and gives no row; "" means cleared and gives a row with an empty
  // value.
  const text = (labelKey: string, value?: string, previous?: string | null) =>
    value === undefined ? [] : [{ labelKey, value, previous: previous ?? '' }];
  // -1 becomes "", 0 becomes "0" and null becomes undefined. For a new value undefined drops the
  // row; for a previous one it turns into "".
  const count = (value?: number | null) => (value == null ? undefined : value < 0 ? '' : String(value));
  return [
    ...text('pellora.Title', item.jobTitle, item.prevJobTitle),
    ...text('pellora.AlternateTitle', item.altJobTitle, item.prevAltJobTitle),
    ...text('pellora.Status', item.employeeStatus, item.prevEmployeeStatus),
    ...text('pellora.ScheduledHours', count(item.scheduledWorkHours), count(item.prevScheduledWorkHours)),
    ...text('pellora.Payperiod', item.payPeriod, item.prevPayPeriod),
    ...text('pellora.FullPartTime', item.fullOrPartTime, item.prevFullOrPartTime),
    ...text('pellora.HourlySalaried', item.salaryOrHourly, item.prevSalaryOrHourly),
    ...text('pellora.PayScale', item.payScale, item.prevPayScale),
    ...text(
      'mobile.people.payScaleStepNumber',
      count(item.payScaleStepNumber),
      count(item.prevPayScaleStepNumber || null),
    ),
    ...text('pellora.Manager', item.manager, item.prevManager),
    ...(item.orgLevels ?? []).map(({ label, value, prevValue }) => ({ label, value, previous: prevValue ?? '' })),
  ];
}

interface TimelineRow {
  /** Undefined for the row that stands for the omitted entries. */
  item?: EmploymentHistoryItem;
  hasLineAbove: boolean;
  hasLineBelow: boolean;
}

/**
 * The longest list that a summary shows whole. Three entries all stay, while five become the
 * first, the second, a gap and the fifth.
 */
const SUMMARY_LENGTH = 3;

/** The newest entry comes first. The line breaks below a hire, where an employment began. */
export function timelineRows(items: readonly EmploymentHistoryItem[], isSummary: boolean): TimelineRow[] {
  const shown = isSummary && items.length > SUMMARY_LENGTH ? [items[0], items[1], undefined, items.at(-1)] : items;
  const begins = (item?: EmploymentHistoryItem) =>
    item?.summaryType === HistoryType.Hire || item?.summaryType === HistoryType.Rehire;
  return shown.map((item, index) => {
    // The gap is undefined, so the entry after it looks one step further back. Two steps are
    // enough, as there is only one gap, at index 2.
    const before = shown[index - 1] ?? shown[index - 2];
    // The gap has no item and takes the answer of the entry before it, so after a hire or rehire
    // it has no line on either side.
    return {
      item,
      hasLineAbove: index > 0 && !begins(before),
      hasLineBelow: index < shown.length - 1 && !begins(item ?? before),
    };
  });
}
