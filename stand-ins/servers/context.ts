import { type Company, COMPANIES, type User } from '@stand-ins/records';
import { Faults } from './faults';
import { Identity } from './identity';
import { Inbox } from './inbox';
import { WorkforceSessions } from './workforce-sessions';

export type FlagRule = (user: User, company: Company) => Record<string, boolean>;

/** What the servers share: the companies as they are now, who is signed in, and what has been told to go wrong. */
export interface Context {
  companies: Company[];
  faults: Faults;
  /** What the gateway's areas say about feature flags. */
  flagRules: FlagRule[];
  identity: Identity;
  inbox: Inbox;
  workforceSessions: WorkforceSessions;
  /** Address of all servers, such as "http://localhost:8100"; known once the port is. */
  origin(): string;
}

export function createContext(origin: () => string): Context {
  const companies = structuredClone([...COMPANIES]);
  const faults = new Faults(companies);
  return {
    companies,
    faults,
    identity: new Identity(companies, origin, () => faults.tokenSeconds),
    flagRules: [],
    inbox: new Inbox(),
    workforceSessions: new WorkforceSessions(),
    origin,
  };
}
