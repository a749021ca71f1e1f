/** What all clients of pta and its server agree on. Plain data, shared with the server. */

const PTA_API_ROOT = '/api/v1/pta';

/** The segment that follows the root. */
export const PtaService = {
  USER: 'user',
  EMPLOYEES: 'employees',
  TIMESHEET: 'timesheet',
  SCHEDULE: 'schedule',
  CLOCK: 'clock',
  TIME_OFF: 'time-off',
} as const;
export type PtaService = (typeof PtaService)[keyof typeof PtaService];

/** The path of an endpoint under the gateway: `ptaPath(PtaService.TIMESHEET, '/work-summaries')`. */
export const ptaPath = (service: PtaService, endpoint: string) =>
  `${PTA_API_ROOT}/${service}/${endpoint.replace(/^\//, '')}` as const;

export const PtaPath = {
  /** Query `force`; returns `PtaUser`. */
  currentUser: ptaPath(PtaService.USER, 'current'),
  /** Returns `PtaUserLocale`. */
  userLocale: ptaPath(PtaService.USER, 'locale'),
  /** Query `formName`; returns `PtaAccessibleElementsAnswer`. */
  accessibleElements: ptaPath(PtaService.USER, 'accessible-elements'),
  /** Query `empName`; returns `PtaEmployeeLookup` by `empName`. */
  employeeLookup: ptaPath(PtaService.EMPLOYEES, 'lookup'),
  /** Query `id`, once for each employee; returns `PtaEmployeeIdentities`. */
  employeeIdentities: ptaPath(PtaService.EMPLOYEES, 'identities'),
  /** Returns `PtaTransactionType[]`. */
  transactionTypes: ptaPath(PtaService.TIMESHEET, 'transaction-types'),
} as const;

/** Lookup lists of the timesheet service; each returns a `PtaPageAnswer` of `PtaNamedRecord`. */
export const PtaLookupPath = {
  jobs: '/lookup/jobs',
  departments: '/lookup/departments',
  dockets: '/lookup/dockets',
  projects: '/lookup/projects',
  timecodes: '/lookup/timecodes',
  hourTypes: '/lookup/hour-types',
  teams: '/lookup/teams',
  absenceCodes: '/lookup/absence-codes',
  premiumCodes: '/lookup/premium-codes',
} as const;

export const PtaFormName = {
  TIMESHEET: 'MOB_TIMESHEET',
  SCHEDULE: 'MOB_SCHEDULE',
  HOME_CLOCKS: 'MOB_HOME_CLOCKS',
  TIME_OFF_CALENDAR: 'MOB_TIME_OFF_CALENDAR',
} as const;
export type PtaFormName = (typeof PtaFormName)[keyof typeof PtaFormName];

/** What the user may do with the elements of one form, by element key. An element that is missing is hidden. */
export type PtaAccessibleElements = Record<string, 'ACT' | 'VIEW' | undefined>;

export interface PtaAccessibleElementsAnswer {
  mapOfAccessibleFormElements: Partial<Record<PtaFormName, PtaAccessibleElements>>;
}

export interface PtaEmployeeLookup {
  id: number;
  /** The `empName` by which the product knows the employee. */
  name: string;
  fullname: string;
}

export interface PtaUser {
  name: string;
  employee: PtaEmployeeLookup;
}

export interface PtaCurrencyFormat {
  currencySymbol?: string;
  currencyThousandsSeparator?: string;
  currencyDecimalsSeparator?: string;
}

export interface PtaUserLocale extends PtaCurrencyFormat {
  time12h: boolean;
  /** "Sunday", "MONDAY", or in the user's language. */
  firstDayOfTheWeekName?: string | null;
}

/** Who the product's employees are in the main product, by their `id`. */
export type PtaEmployeeIdentities = Record<string, { eeid: string; coid: string } | undefined>;

/** A job, a department, a time code and the like: `name` is its code, `locName` what the user reads. */
export interface PtaNamedRecord {
  name: string;
  locName: string;
  locDesc?: string;
}

export interface PtaTeam extends PtaNamedRecord {
  id: number;
}

export interface PtaTransactionType extends PtaNamedRecord {
  id: number;
}

/** `max` entries of a list, from the position `index` (0 is the first) on. The server needn't say whether there are more. */
export interface PtaPageAnswer<T> {
  entities?: T[] | null;
  hasMore?: boolean | null;
}

/** The same as the client returns it. */
export interface PtaPage<T> {
  entities: T[];
  index: number;
  hasMore: boolean;
}
