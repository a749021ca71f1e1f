import { type Company, COMPANIES } from '@stand-ins/records';
import { Faults } from './faults';
import { Identity } from './identity';
import { WorkforceSessions } from './workforce-sessions';

/** What the servers share: the companies as they are now, who is signed in, and what has been told to go wrong. */
export interface Context {
  companies: Company[];
  faults: Faults;
  identity: Identity;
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
    workforceSessions: new WorkforceSessions(),
    origin,
  };
}
