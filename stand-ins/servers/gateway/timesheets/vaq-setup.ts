/** How the companies have configured their vaq timesheets. */
import type { Company, Person } from '@stand-ins/records';
import type { VaqLaborMetricMap } from '@tovira/time/vaq/labor-metrics/labor-metrics-api';
import * as Api from '@tovira/time/vaq/timesheets/vaq-timesheets-api';
import { homeLabor } from '../time/labor';
import { vaqLaborMetricMap } from '../time/vaq-time-clock';
import type { PunchKind } from '../time/working-time';

/**
 * The id equals the code. Pay types count as paid unless the last argument says otherwise, as for
 * UNP.
 */
const payType = (code: string, description: string, paid = true): Api.VaqPayType => ({
  id: code,
  code,
  description,
  paid,
});

export const PAY_TYPES = {
  REG: payType('REG', 'Regular'),
  OT: payType('OT', 'Overtime'),
  HOL: payType('HOL', 'Holiday'),
  PTO: payType('PTO', 'Paid time off'),
  UNP: payType('UNP', 'Unpaid', false),
  EXP: payType('EXP', 'Expenses'),
};

/**
 * The spread comes last so that a code can replace the TIME data type, as the meal allowance and
 * mileage do.
 */
const timeCode = (code: string, description: string, more?: Partial<Api.VaqTimeCode>): Api.VaqTimeCode => ({
  id: code,
  code,
  description,
  timeCodeDataType: 'TIME',
  ...more,
});

/** Codes without an entry type are used for punches, holidays and time off. */
const CODES: [timeCode: Api.VaqTimeCode, payType: Api.VaqPayType, entryType?: 'HOURLY' | 'DURATION'][] = [
  [timeCode('TRN', 'Training'), PAY_TYPES.REG, 'DURATION'],
  [timeCode('MTG', 'Meeting'), PAY_TYPES.REG, 'DURATION'],
  [timeCode('TRV', 'Travel'), PAY_TYPES.REG, 'HOURLY'],
  [timeCode('UNP', 'Unpaid Leave'), PAY_TYPES.UNP, 'DURATION'],
  [
    timeCode('MEAL', 'Meal Allowance', { timeCodeDataType: 'CURRENCY', currencyFormat: 'US' }),
    PAY_TYPES.EXP,
    'DURATION',
  ],
  [
    timeCode('MILE', 'Mileage', { timeCodeDataType: 'NUMERIC', numericUnit: 'miles', decimalPlaces: 1 }),
    PAY_TYPES.EXP,
    'DURATION',
  ],
  [timeCode('WRK', 'Work'), PAY_TYPES.REG],
  [timeCode('HOL', 'Holiday'), PAY_TYPES.HOL],
  [timeCode('VAC', 'Vacation'), PAY_TYPES.PTO],
  [timeCode('SICK', 'Sick Leave'), PAY_TYPES.PTO],
  [timeCode('PERS', 'Personal Day'), PAY_TYPES.PTO],
];

/**
 * An unknown code falls back to the first row, Training with regular pay, so the order of the rows
 * matters and a caller gets no sign of the miss. Code that must refuse unknown codes has to check
 * first, as valuesOf does for entries.
 */
export function codeOf(code: string) {
  const [timeCode, payType] = CODES.find(([known]) => known.code === code) ?? CODES[0];
  return { timeCode, payType };
}

/**
 * Keeps the six codes that have an entry type, the ones that can be entered by hand. Returning an
 * empty array from flatMap drops a row.
 */
export const TIME_CODE_SETTINGS = CODES.flatMap(([timeCode, , timeCodeEntryType]) =>
  timeCodeEntryType ? { timeCode, timeCodeEntryType } : [],
);

/**
 * JOB, for example, gets the id metric-JOB and a value type key that ends in choice.
 */
const metric = (code: string, nameKey: string, valueType = 'choice'): Api.VaqLaborMetric => ({
  id: `metric-${code}`,
  code,
  nameKey,
  valueTypeNameKey: `domain.laborMetric.valueType.${valueType}`,
});

/** A metric that the companies have added, with free text. */
const WORK_ORDER = metric('WORKORDER', 'domain.laborMetric.workOrder', 'text');
/**
 * The history lists labor fields from this array too, so a metric added here also shows up in the
 * recorded changes.
 */
export const LABOR_METRICS = [
  metric('JOB', 'page.manager.team.filters.job'),
  metric('LOCATION', 'page.manager.team.filters.location'),
  metric('PROJECT', 'domain.employee.job.project'),
  WORK_ORDER,
];

/**
 * Turns a labor map into the separate fields of an entry. Job, location and project count only as
 * objects with a code, so plain text in their place becomes undefined. The work order is free text
 * and goes into the custom values, with the id of its metric; without one there is no list at all.
 */
export function bookedLabor({ JOB, LOCATION, PROJECT, WORKORDER }: VaqLaborMetricMap): Api.VaqBookedLabor {
  const choice = (value?: VaqLaborMetricMap[string]) =>
    typeof value === 'object' && 'code' in value ? value : undefined;
  const customLmValues = WORKORDER
    ? [{ value: WORKORDER, laborMetric: { id: WORK_ORDER.id, code: WORK_ORDER.code } }]
    : undefined;
  return { job: choice(JOB), location: choice(LOCATION), project: choice(PROJECT), customLmValues };
}

/**
 * The keys are also the punch types that configGroupOf offers, so a new row becomes available
 * there at once. A request type that has no row yields undefined.
 */
export const PUNCH_KINDS: Partial<Record<Api.VaqPunchRequest['type'], PunchKind>> = {
  CHECK_IN: 'in',
  CHECK_OUT: 'out',
  MEAL_START: 'meal-start',
  MEAL_END: 'meal-end',
  BREAK_START: 'break-start',
  BREAK_END: 'break-end',
  TRANSFER: 'transfer',
};

/**
 * Every pay basis other than hourly ends up in the salaried groups.
 */
export const groupsOf = ({ payBasis }: Person) =>
  payBasis === 'hourly'
    ? {
        payGroup: { id: 'biweekly-hourly', description: 'Biweekly hourly' },
        configGroup: { id: 'hourly', name: 'Hourly staff' },
      }
    : {
        payGroup: { id: 'biweekly-salaried', description: 'Biweekly salaried' },
        configGroup: { id: 'salaried', name: 'Salaried staff' },
      };

/**
 * Within a group the settings are the same for everybody except for the default labor, which comes
 * from the person's home labor. Job and location are required, project and work order are
 * optional. Salaried staff have no attestation text.
 */
export function configGroupOf(company: Company, person: Person): Api.VaqTimesheetConfigGroup {
  return {
    ...groupsOf(person).configGroup,
    timeCodeSettings: TIME_CODE_SETTINGS,
    laborMetricSettings: LABOR_METRICS.map(laborMetric => ({
      laborMetric,
      required: ['JOB', 'LOCATION'].includes(laborMetric.code),
    })),
    laborMetricDisplayType: 'DESCRIPTION',
    timeCodeDisplayType: 'DESCRIPTION',
    payTypeDisplayType: 'DESCRIPTION',
    punchTypes: Object.keys(PUNCH_KINDS) as Api.VaqPunchRequest['type'][],
    defaultLaborMetrics: vaqLaborMetricMap(company, homeLabor(person)),
    attestationText:
      person.payBasis === 'hourly'
        ? 'These are all the hours that I worked, and I was able to take my meals and breaks.'
        : undefined,
  };
}

/**
 * The times are clock times without a date. The night shift ends at an earlier clock time than it
 * starts, so its end has to be read as the next day: 22:00 to 06:00 is 8 hours.
 */
export const SHIFTS: Api.VaqTaShift[] = [
  { id: 'early', code: 'EARLY', description: 'Early shift', startTime: '06:00', endTime: '14:30' },
  { id: 'day', code: 'DAY', description: 'Day shift', startTime: '09:00', endTime: '17:30' },
  { id: 'late', code: 'LATE', description: 'Late shift', startTime: '14:00', endTime: '22:30' },
  { id: 'night', code: 'NIGHT', description: 'Night shift', startTime: '22:00', endTime: '06:00' },
];

/**
 * The first four codes are keys of MISSING_PUNCHES and the last three are in EXCEPTIONS. A new
 * code has to go into one of the two, or no resolution will list it.
 */
export const ISSUE_TYPES: Api.VaqIssueType[] = [
  { code: 'MISSING_IN', nameKey: 'vaq.ta.domain.issue.type.missingIn' },
  { code: 'MISSING_OUT', nameKey: 'vaq.ta.domain.issue.type.missingOut' },
  { code: 'MISSING_MEAL_START', nameKey: 'vaq.ta.domain.issue.type.missingMealStart' },
  { code: 'MISSING_MEAL_END', nameKey: 'vaq.ta.domain.issue.type.missingMealEnd' },
  { code: 'LATE_IN', nameKey: 'vaq.ta.domain.issue.type.lateIn' },
  { code: 'EARLY_OUT', nameKey: 'vaq.ta.domain.issue.type.earlyOut' },
  { code: 'ABSENT', nameKey: 'vaq.ta.domain.issue.type.absent' },
];

/** The missing punch for each error. */
export const MISSING_PUNCHES: Record<string, PunchKind> = {
  MISSING_IN: 'in',
  MISSING_OUT: 'out',
  MISSING_MEAL_START: 'meal-start',
  MISSING_MEAL_END: 'meal-end',
};

/**
 * Issues where no punch is missing; they can be excused or covered with booked time.
 */
const EXCEPTIONS = ['LATE_IN', 'EARLY_OUT', 'ABSENT'];

/**
 * Adding a punch takes its issue types from the keys of MISSING_PUNCHES, so each issue it lists
 * has a punch kind to add. An excuse has no supplies value, as it needs neither a time nor a time
 * code.
 */
export const RESOLUTION_TYPES: Api.VaqResolutionType[] = [
  {
    code: 'ADD_PUNCH',
    nameKey: 'vaq.ta.domain.resolution.addPunch',
    issueTypes: Object.keys(MISSING_PUNCHES),
    supplies: 'TIME',
  },
  { code: 'EXCUSE', nameKey: 'vaq.ta.domain.resolution.excuse', issueTypes: EXCEPTIONS },
  { code: 'BOOK_TIME', nameKey: 'vaq.ta.domain.resolution.bookTime', issueTypes: EXCEPTIONS, supplies: 'TIME_CODE' },
];
