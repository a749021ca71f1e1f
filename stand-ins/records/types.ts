import type { ProductId } from '@frame/contracts/lumeno-tenant';
import type { WorkforceLocalAuthentication } from '@frame/contracts/workforce-api';

export type Role = 'employee' | 'manager' | 'administrator';

/** The product in which a demo user keeps time. CORE is the main product, which has only time off. */
export type DemoTimeProduct = 'VAQ' | 'PTA' | 'PTM' | 'CORE';

export interface Company {
  /** Id of the tenant. */
  id: string;
  /** What employees enter to find their company. */
  accessCode: string;
  /** Short name in the company's URLs. */
  alias: string;
  name: string;
  /** Company id of its employees. */
  coid: string;
  country: 'USA' | 'CAN' | 'GBR';
  products: ProductId[];
  colors: { header: string; onHeader: string; accent: string };
  people: Person[];
  /** Further companies of the same tenant. */
  affiliates?: { coid: string; name: string }[];
}

/** A person's pay and working hours. Pay, employment and time records are all generated from this. */
export interface Job {
  jobTitle: string;
  department: string;
  hiredOn: string;
  payBasis: 'hourly' | 'salaried';
  /** Hourly or yearly pay, depending on `payBasis`, in the company's currency. */
  payRate: number;
  /** Weekly hours, divided equally from Monday to Friday. */
  weeklyHours: number;
  /** The weekly hours before each change of the job, the oldest first. */
  earlierHours?: { until: string; weeklyHours: number }[];
  /** When the working day begins, "HH:mm". */
  startsAt: string;
  /** What the employment pages show about few people. */
  unusual?: {
    hasNoScheduledHours?: true;
    /** The company no longer offers this job to others. */
    isJobGone?: true;
    payGroupCode?: string;
    /** They earn more than its highest step. */
    payScaleCode?: string;
    plannedChanges?: { inDays: number; reason: string; payRate?: number; department?: string }[];
  };
}

export interface Person extends Job {
  eeid: string;
  firstName: string;
  lastName: string;
  preferredName?: string;
  /** `eeid` of the manager. Not set for the head of the company. */
  managerEeid?: string;
  email: string;
  phone?: string;
  /** The last day of their employment. It may be a later one. */
  terminatedOn?: string;
  /** When an earlier employment ended, for somebody who has come back. */
  leftBefore?: string;
  hasPhoto?: true;
  /** The person's language, as the main product's language code. */
  language: string;
  /** Set for the employee of an affiliate; see `employeeAt`. */
  coid?: string;
  /** Jobs at the company's affiliates. */
  otherJobs?: (Job & { coid: string })[];
  /** A company that the person has left, which is still in their profile. */
  formerCoid?: string;
  /** Whether the person was hired today, so that no area has any data about them yet. */
  isNewHire?: true;
  /** Set for people who can sign in. */
  account?: Account;
}

export interface Account {
  userName: string;
  password: string;
  role: Role;
  timeProduct: DemoTimeProduct;
  /** Other products in which the user has time off. */
  otherTimeProducts?: DemoTimeProduct[];
  /** Whether the user can see hidden features, such as the playground. */
  isDeveloper?: boolean;
  /** How users of only the workforce product confirm their identity after each sign-on. Not at all if missing. */
  localAuthentication?: WorkforceLocalAuthentication;
  /** What is special about this user, to help testers choose one. */
  note?: string;
}

/** A person who can sign in. */
export type User = Person & { account: Account };

export function fullName(person: Pick<Person, 'firstName' | 'lastName'>): string {
  return `${person.firstName} ${person.lastName}`;
}

export function isUser(person: Person): person is User {
  return person.account !== undefined;
}
