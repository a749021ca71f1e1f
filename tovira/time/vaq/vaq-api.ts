/** What all clients of vaq and its server agree on. Plain data, shared with the server. */
import type { VaqProduct } from './vaq-values';

/** The header with the company that a request is for. */
export const VAQ_COMPANY_HEADER = 'COID';

export const VaqPath = {
  /** Returns `VaqProductComponentCompanies`. */
  componentCompanies: '/api/v1/vaq/companies/:alias/component-companies',
  /** Returns the user's `VaqPersona[]`, one for each company. */
  myPersonas: '/api/v1/vaq/my-personas',
  /** Query `eeid` and `coid`; returns that employee's `VaqPersona`. */
  employeePersona: '/api/v1/vaq/employee-persona',
  /** Query `date`, `page`, `per_page`, `include_delegate_team`; returns `VaqTeam[]`. */
  timeOffTeams: '/api/v1/toa/teams',
  /** Returns `VaqPayRuleConfiguration[]`. */
  payRules: '/api/v1/vaq/pay-rule-groups/persona/:personaId/active-payrule-configurations',
  /** Followed by "/getAll"; returns the user's `VaqRole[]`. */
  roles: '/api/v1/ta/roles',
} as const;

export interface VaqComponentCompany {
  coId: string;
  name?: string;
}

export type VaqProductComponentCompanies = Record<VaqProduct, VaqComponentCompany[]>;

/** Schedules have only the `eeId` and the `preferredName`, time off only the other names. */
export interface VaqEmployee {
  eeId?: string;
  coId?: string;
  firstName?: string;
  lastName?: string;
  preferredFirstName?: string;
  /** The whole name, with the preferred first name. */
  preferredName?: string;
}

export const vaqNameOf = ({ preferredName, preferredFirstName, firstName, lastName }: VaqEmployee = {}): string =>
  preferredName || [preferredFirstName || firstName, lastName].filter(Boolean).join(' ');

/** An employee in one company. */
export interface VaqPersona {
  id: string;
  employee?: VaqEmployee;
  componentCompany?: VaqComponentCompany;
  /** The zone in which they work, such as "America/Chicago". */
  timeZone?: string;
}

export interface VaqTeam {
  id: string;
  name: string;
  /** Another manager has delegated the team to the user. */
  delegatedTeam?: boolean;
}

/** A time code, a pay type or a choice of a labor metric. */
export interface VaqChoice {
  id: string;
  code: string;
  description: string;
}

export interface VaqPayRuleConfiguration {
  id: string;
  name: string;
  payRuleType: string;
}

export interface VaqRole {
  id: string;
  name: string;
  permissions: string[];
}

/** The response body if a request is refused. The key comes without its area's prefix. */
export interface VaqError {
  translationKey?: string;
  arguments?: Record<string, string | number>;
}
