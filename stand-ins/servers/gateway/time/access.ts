import type { FastifyRequest } from 'fastify';
import {
  type Company,
  manages,
  type Person,
  type TimeProduct,
  timeProductOf,
  type User,
  wholeTeam,
} from '@stand-ins/records';
import { forbidden, notFound } from '../../problem';

export type Caller = Pick<FastifyRequest, 'company' | 'user'>;

export function usesProduct(company: Company, person: Person, product: TimeProduct): boolean {
  return timeProductOf(company, person) === product || !!person.account?.otherTimeProducts?.includes(product);
}

/** The signed-in user, who must have the product. */
export function userOf({ company, user }: Caller, product: TimeProduct): User {
  if (!usesProduct(company, user, product)) throw forbidden('This product is not set up for you.');
  return user;
}

/** Those who work for the signed-in user and keep their time in the product. Refuses a user who leads nobody. */
export function teamOf(caller: Caller, product: TimeProduct): Person[] {
  const user = userOf(caller, product);
  if (user.account.role === 'employee') throw forbidden('This is for managers.');
  return wholeTeam(caller.company, user).filter(person => usesProduct(caller.company, person, product));
}

/** The person, when that is the signed-in user or somebody whom they manage. */
export function selfOrManaged({ company, user }: Caller, person: Person | undefined): Person {
  if (!person) throw notFound('No such employee.');
  if (person !== user && !manages(company, user, person)) throw forbidden('This employee is not in your team.');
  return person;
}
