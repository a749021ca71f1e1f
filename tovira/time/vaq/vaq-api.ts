/** What all clients of the workforce-management product and its server agree on. Plain data, shared with the server. */
import type { VaqProduct } from './vaq-values';

/** Names the company in which a request is made. */
export const VAQ_COMPANY_HEADER = 'COID';

export const VaqPath = {
  /** Answers `VaqProductComponentCompanies`. */
  componentCompanies: '/api/v1/vaq/companies/:alias/component-companies',
  /** Answers the user's `VaqPersona[]`, one for each company. */
  myPersonas: '/api/v1/vaq/my-personas',
  /** Query `eeid` and `coid`; answers that employee's `VaqPersona`. */
  employeePersona: '/api/v1/vaq/employee-persona',
  /** Query `date`, `page`, `per_page`, `include_delegate_team`; answers `VaqTeam[]`. */
  timeOffTeams: '/api/v1/toa/teams',
  /** Answers `VaqPayRuleConfiguration[]`. */
  payRules: '/api/v1/vaq/pay-rule-groups/persona/:personaId/active-payrule-configurations',
  /** Followed by "/getAll"; answers the user's `VaqRole[]`. */
  roles: '/api/v1/ta/roles',
} as const;

export interface VaqComponentCompany {
  coId: string;
  name: string;
}

export type VaqProductComponentCompanies = Record<VaqProduct, VaqComponentCompany[]>;

export interface VaqEmployee {
  eeId: string;
  coId: string;
  firstName: string;
  lastName: string;
  preferredFirstName?: string;
  /** The whole name, with the preferred first name. */
  preferredName: string;
}

/** An employee in one company. */
export interface VaqPersona {
  id: string;
  employee: VaqEmployee;
  componentCompany: VaqComponentCompany;
  /** The zone in which they work, such as "America/Chicago". */
  timeZone: string;
}

export interface VaqTeam {
  id: string;
  name: string;
  /** Another manager has handed the team to the user. */
  delegatedTeam: boolean;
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

/** The body of a refusal. The key lacks its area's prefix. */
export interface VaqError {
  translationKey?: string;
  arguments?: Record<string, string | number>;
}
