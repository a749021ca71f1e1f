import { type Company, COMPANIES, type User } from '@stand-ins/records';
import { Faults } from './faults';
import { Identity } from './identity';
import { Inbox } from './inbox';
import { WorkforceSessions } from './workforce-sessions';

export type FlagRule = (user: User, company: Company) => Record<string, boolean>;

/** State shared by all servers: the companies' current data, the signed-in users, and the active faults. */
export interface Context {
  companies: Company[];
  faults: Faults;
  /** The areas' rules for feature flags. */
  flagRules: FlagRule[];
  identity: Identity;
  inbox: Inbox;
  workforceSessions: WorkforceSessions;
  /** The origin of all servers, such as "http://localhost:8100". Set once the port is known. */
  origin(): string;
}

export function createContext(origin: () => string, pageOrigins: string[]): Context {
  const companies = structuredClone([...COMPANIES]);
  const faults = new Faults(companies);
  return {
    companies,
    faults,
    identity: new Identity(companies, origin, pageOrigins, () => faults.tokenSeconds),
    flagRules: [],
    inbox: new Inbox(),
    workforceSessions: new WorkforceSessions(),
    origin,
  };
}
