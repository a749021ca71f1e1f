import type { ProductId } from '@frame/contracts/lumeno-tenant';

export type Role = 'employee' | 'manager' | 'administrator';

/** The product with which a company keeps its working time inside the main product. */
export type TimeProduct = 'VAQ' | 'PTA' | 'PTM';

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
}

export interface Person {
  eeid: string;
  firstName: string;
  lastName: string;
  preferredName?: string;
  jobTitle: string;
  /** `eeid` of the manager; none for the head of the company. */
  managerEeid?: string;
  email: string;
  phone?: string;
  hiredOn: string;
  terminatedOn?: string;
  hasPhoto?: true;
  /** The language that the person reads, as the main product names it. */
  language: string;
  /** Present for those who can sign in. */
  account?: Account;
}

export interface Account {
  userName: string;
  password: string;
  role: Role;
  timeProduct: TimeProduct;
}

/** A person who can sign in. */
export type User = Person & { account: Account };

export function fullName(person: Pick<Person, 'firstName' | 'lastName'>): string {
  return `${person.firstName} ${person.lastName}`;
}

export function isUser(person: Person): person is User {
  return person.account !== undefined;
}
