import type { ProductId } from '@frame/contracts/lumeno-tenant';
import { BRACKEN } from './bracken';
import { CALDER } from './calder';
import { HAUTRIVE } from './hautrive';
import { type Company, fullName, isUser, type Role, type DemoTimeProduct } from './types';

export * from './calendar';
export * from './people';
export * from './types';

/** The made-up companies. Each server works on its own copy, so changes are lost when it stops. */
export const COMPANIES: readonly Company[] = [BRACKEN, HAUTRIVE, CALDER];

export interface DemoCompany {
  name: string;
  /** What users enter to find the company: its access code, or its URL if it has only the workforce product. */
  accessCode: string;
  products: ProductId[];
  /** `name` is the user name to sign in with. */
  users: {
    name: string;
    password: string;
    role: Role;
    fullName: string;
    timeProduct: DemoTimeProduct;
    otherTimeProducts?: DemoTimeProduct[];
    note?: string;
  }[];
}

/** The companies and users for signing in, for testers and tests. */
export function demoCompanies(origin: string, companies = COMPANIES): { companies: DemoCompany[] } {
  return {
    companies: companies.map(company => ({
      name: company.name,
      accessCode: company.products.includes('tov') ? company.accessCode : workforceAddress(company, origin),
      products: [...company.products],
      users: company.people.filter(isUser).map(person => ({
        name: person.account.userName,
        password: person.account.password,
        role: person.account.role,
        fullName: fullName(person),
        timeProduct: person.account.timeProduct,
        otherTimeProducts: person.account.otherTimeProducts,
        note: person.account.note,
      })),
    })),
  };
}

/** The workforce product has a separate host name for each company. */
export function workforceAddress(company: Company, origin: string): string {
  return onOwnHost(origin, `${company.alias}.velquist`);
}

/** The messaging product also has a separate host name for each company. */
export function messagingAddress(company: Company, origin: string): string {
  return onOwnHost(origin, `${company.alias}.vocora`);
}

function onOwnHost(origin: string, name: string): string {
  return origin.replace('://', `://${name}.`);
}
