/*
 * Builds the sample data of the timesheet specs and opens a page against a fake server that
 * answers with it. Small builders such as entry, punch and day fill in defaults and let the
 * caller's fields win; timesheetFor combines them into the period around the requested date.
 * openTimesheets registers the default answers first and then lets the scene replace some of them.
 * As the hours differ between personas, the total on the screen tells whose timesheet was read.
 */
import type { FeatureFlagId } from '@frame/feature-flags';
import { openPage, type FakeGateway, type ReceivedRequest } from '@tovira/testing';
import {
  VAQ_LABOR_METRICS_PATH,
  VaqPath,
  VaqTimesheetPath,
  type VaqPersona,
  type VaqTimeCode,
  type VaqTimeEdit,
  type VaqTimesheet,
  type VaqTimesheetConfigGroup,
  type VaqTimesheetDay,
  type VaqTimesheetPunch,
} from '@tovira/time/vaq';
import { dayAfter } from '@tovira/ui/formats/local-days';
import * as area from '../../timesheets.area';

const Path = VaqTimesheetPath;

export const ZONE = 'America/New_York';
/**
 * The order matters: specs drop the right to unapprove with slice(0, -1), so that flag has to stay
 * last.
 */
export const MANAGER: FeatureFlagId[] = [
  'VAQ_MYSELF_TIMESHEETS_VIEW',
  'VAQ_TEAM_TIMESHEET_APPROVAL_VIEW',
  'VAQ_TEAM_EMPLOYEE_TIMESHEET_VIEW',
  'VAQ_TEAM_EMPLOYEE_TIMESHEET_EDIT',
  'VAQ_TEAM_TIMESHEET_UNAPPROVE',
];

export const choice = (code: string, description = code) => ({ id: `id-${code}`, code, description });
export const REG = { ...choice('REG', 'Regular'), paid: true };
export const TRAINING: VaqTimeCode = { ...choice('TRN', 'Training'), timeCodeDataType: 'TIME' };
export const TRAVEL: VaqTimeCode = { ...choice('TRV', 'Travel'), timeCodeDataType: 'TIME' };
export const MILES: VaqTimeCode = {
  ...choice('MILE'),
  timeCodeDataType: 'NUMERIC',
  numericUnit: 'miles',
  decimalPlaces: 2,
};
export const note = (text: string) => ({
  text,
  creator: { firstName: 'Ida', lastName: 'Ito' },
  createdTimestamp: '2024-03-05T12:00:00Z',
});

export const entry = (more: Partial<VaqTimeEdit> = {}): VaqTimeEdit => ({
  id: 'e1',
  timeEditType: 'DURATION_EDIT',
  timeCode: TRAINING,
  payType: REG,
  duration: 90,
  notes: [],
  ...more,
});

export const punch = (more: Partial<VaqTimesheetPunch> = {}): VaqTimesheetPunch => ({
  id: 'p1',
  type: 'CHECK_IN',
  timestamp: '2024-03-05T19:30:45Z',
  time: '2024-03-05T19:30:45Z',
  timeZone: ZONE,
  ...more,
});

export const day = (date: string, more: Partial<VaqTimesheetDay> = {}): VaqTimesheetDay => ({
  date,
  type: 'TIME_CLOCK',
  timeZone: ZONE,
  notes: [],
  parts: [{}],
  details: [],
  canEdit: true,
  canEditPunches: true,
  ...more,
});

/**
 * The value type is the last segment of a translation key, so 'choice' becomes
 * 'domain.laborMetric.valueType.choice'.
 */
const metric = (code: string, valueType: string) => ({
  laborMetric: { id: `m-${code}`, code, nameKey: code, valueTypeNameKey: `domain.laborMetric.valueType.${valueType}` },
  required: false,
});

export const CONFIG: VaqTimesheetConfigGroup = {
  id: 'c1',
  name: 'Staff',
  timeCodeSettings: [
    { timeCode: TRAINING, timeCodeEntryType: 'DURATION' },
    { timeCode: TRAVEL, timeCodeEntryType: 'HOURLY' },
    { timeCode: MILES, timeCodeEntryType: 'DURATION' },
  ],
  laborMetricSettings: [metric('JOB', 'choice'), metric('ORDER', 'text'), metric('TOOLS', 'multiChoice')],
  laborMetricDisplayType: 'DESCRIPTION',
  punchTypes: ['CHECK_IN', 'BREAK_START', 'TRANSFER'],
  defaultLaborMetrics: {},
};

export const persona = (id: string, firstName: string, coId = 'A'): VaqPersona => ({
  id,
  employee: { eeId: id, coId, firstName, lastName: 'Ito', preferredName: `${firstName} Ito` },
  componentCompany: { coId, name: coId },
  timeZone: ZONE,
});

export interface Scene {
  flags?: FeatureFlagId[];
  /** Overrides for each day and each timesheet. */
  day?: Partial<VaqTimesheetDay>;
  sheet?: Partial<VaqTimesheet>;
  /**
   * Gets the fake server after the defaults are registered, to replace an answer or add one for a
   * path that has none.
   */
  server?: (server: FakeGateway) => unknown;
}

/** Two weeks that begin on a Monday. The user ("me") has one hour on each day, the employee ("tom") two. */
export function timesheetFor({ params: { personaId, date } }: ReceivedRequest, scene: Scene = {}): VaqTimesheet {
  // Counts whole fortnights from Monday, Feb 19. For 2024-03-05 that is floor(15 / 14) * 14 = 14
  // days, so the period starts on Mar 4. Rounding down also works before the anchor: Feb 18 is day
  // -1, which gives -14 and Feb 5.
  const startDate = dayAfter(
    '2024-02-19',
    Math.floor((Date.parse(date) - Date.parse('2024-02-19')) / 86_400_000 / 14) * 14,
  );
  // Over 14 days this adds up to 28h 0m for "tom" and 14h 0m for any other id, a second job of his
  // included.
  const details = [entry({ duration: personaId === 'tom' ? 120 : 60 })];
  // The order of the spreads decides who wins: scene.day can replace the details of a day, and
  // scene.sheet comes last, so its days replace the whole generated list.
  return {
    persona: persona(personaId, personaId === 'tom' ? 'Tom' : 'Ida'),
    startDate,
    endDate: dayAfter(startDate, 13),
    status: 'NOT_SUBMITTED',
    days: Array.from({ length: 14 }, (_, index) => day(dayAfter(startDate, index), { details, ...scene.day })),
    earlierPeriods: [{ startDate: dayAfter(startDate, -14), endDate: dayAfter(startDate, -1) }],
    ...scene.sheet,
  };
}

export function openTimesheets(route: string, scene: Scene = {}) {
  const companies = [{ coId: 'A', name: 'A' }];
  return openPage(route, {
    area,
    flags: scene.flags ?? MANAGER,
    server: server => {
      server
        .on('GET', VaqPath.componentCompanies, { toa: companies, ta: companies, sched: companies })
        .on('GET', VaqPath.myPersonas, [persona('me', 'Ida'), persona('me-at-b', 'Ida', 'B')])
        .on('GET', VaqPath.employeePersona, persona('tom', 'Tom'))
        .on('GET', VAQ_LABOR_METRICS_PATH, { choices: { JOB: [choice('COOK')] }, cascades: [], cascadeData: {} })
        .on('GET', Path.preferences, { durationTimeFormatDisplayOption: 'HOURS_AND_MINUTES' })
        .on('GET', Path.issueTypes, [{ code: 'OUT', nameKey: 'vaq.ta.domain.issue.type.missingOut' }])
        .on('GET', Path.resolutionTypes, [])
        .on('GET', Path.configGroup, CONFIG)
        .on('GET', Path.timesheet, (request: ReceivedRequest) => timesheetFor(request, scene));
      // An empty object is enough of an answer for a write to succeed. Writes by PUT or DELETE
      // have no default here, so a spec that needs one registers it.
      for (const path of [Path.edits, Path.punches, Path.notes, Path.submit, Path.resolutions])
        server.on('POST', path, {});
      // Runs last, because a later handler for the same path takes the place of the earlier one.
      scene.server?.(server);
    },
  });
}
