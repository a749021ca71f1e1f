import type { FastifyRequest } from 'fastify';
import {
  type Company,
  manages,
  type Person,
  type DemoTimeProduct,
  timeProductOf,
  type User,
  wholeTeam,
} from '@stand-ins/records';
import { forbidden, notFound } from '../../problem';

export type Caller = Pick<FastifyRequest, 'company' | 'user'>;

export function usesProduct(company: Company, person: Person, product: DemoTimeProduct): boolean {
  return timeProductOf(company, person) === product || !!person.account?.otherTimeProducts?.includes(product);
}

/** The signed-in user. Refuses users without the product. */
export function userOf({ company, user }: Caller, product: DemoTimeProduct): User {
  if (!usesProduct(company, user, product)) throw forbidden('This product is not set up for you.');
  return user;
}

/** The signed-in user's reports who use this time product. Refuses users without reports. */
export function teamOf(caller: Caller, product: DemoTimeProduct): Person[] {
  const user = userOf(caller, product);
  if (user.account.role === 'employee') throw forbidden('This is for managers.');
  return wholeTeam(caller.company, user).filter(person => usesProduct(caller.company, person, product));
}

/** Returns the person if they are the signed-in user or one of their reports. */
export function selfOrManaged({ company, user }: Caller, person: Person | undefined): Person {
  if (!person) throw notFound('No such employee.');
  if (person !== user && !manages(company, user, person)) throw forbidden('This employee is not in your team.');
  return person;
}
