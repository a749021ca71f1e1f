import type { ProductId } from '@frame/contracts/lumeno-tenant';

export type Role = 'employee' | 'manager' | 'administrator';

/** The product with which working time is kept inside the main product; CORE is the main product's own time off. */
export type TimeProduct = 'VAQ' | 'PTA' | 'PTM' | 'CORE';

export interface Company {
  /** Id of the tenant. */
  id: string;
  /** What employees type to find their company. */
  accessCode: string;
  /** Short name used in the company's own addresses. */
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

/** The one place that says what somebody earns and works: pay, employment and time records are all made from it. */
export interface Job {
  jobTitle: string;
  department: string;
  hiredOn: string;
  payBasis: 'hourly' | 'salaried';
  /** For an hour or for a year, by `payBasis`, in the company's currency. */
  payRate: number;
  /** Worked in equal parts from Monday to Friday. */
  weeklyHours: number;
  /** When the working day begins, "HH:mm". */
  startsAt: string;
}

export interface Person extends Job {
  eeid: string;
  firstName: string;
  lastName: string;
  preferredName?: string;
  /** `eeid` of the manager; none for the head of the company. */
  managerEeid?: string;
  email: string;
  phone?: string;
  terminatedOn?: string;
  hasPhoto?: true;
  /** The language that the person reads, as the main product names it. */
  language: string;
  /** Jobs at the company's affiliates. */
  otherJobs?: (Job & { coid: string })[];
  /** Hired today: no area has any record of this person yet. */
  isNewHire?: true;
  /** Present for those who can sign in. */
  account?: Account;
}

export interface Account {
  userName: string;
  password: string;
  role: Role;
  timeProduct: TimeProduct;
  /** Further products in which the user has time off. */
  otherTimeProducts?: TimeProduct[];
  /** Sees the hidden features: the playground. */
  isDeveloper?: boolean;
  /** What is special about this user, for those who choose one to try. */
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
