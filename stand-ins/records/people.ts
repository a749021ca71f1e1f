import { PAY_PERIODS_A_YEAR, today } from './calendar';
import { type Company, isUser, type Job, type Person, type DemoTimeProduct, type User } from './types';

export function findPerson({ people }: Company, eeid: string | undefined): Person | undefined {
  return people.find(person => person.eeid === eeid);
}

/** A demo user by user name, for records that are made for one of them. */
export function demoUser(companies: readonly Company[], userName: string): { company: Company; user: User } {
  for (const company of companies) {
    const user = company.people.filter(isUser).find(({ account }) => account.userName === userName);
    if (user) return { company, user };
  }
  throw new Error(`There is no demo user "${userName}".`);
}

/** A person's managers, up to the head of the company. */
export function managersOf(company: Company, person: Person): Person[] {
  const manager = findPerson(company, person.managerEeid);
  return manager ? [manager, ...managersOf(company, manager)] : [];
}

export function directReports({ people }: Company, manager: Person): Person[] {
  return people.filter(person => person.managerEeid === manager.eeid && !hasLeft(person));
}

export const hasLeft = ({ terminatedOn }: Person): boolean => !!terminatedOn && terminatedOn < today();

/** A manager's direct and indirect reports. */
export function wholeTeam(company: Company, manager: Person): Person[] {
  return directReports(company, manager).flatMap(person => [person, ...wholeTeam(company, person)]);
}

/** Whether a user has a manager's rights for a person. Administrators have them for everybody. */
export function manages(company: Company, user: User, person: Person): boolean {
  return user.account.role === 'administrator' || managersOf(company, person).includes(user);
}

/**
 * The person who approves an employee's requests: the nearest manager who can sign in, or else an administrator, or
 * nobody.
 */
export function approverOf(company: Company, person: Person): User | undefined {
  const administrators = company.people.filter(isUser).filter(({ account }) => account.role === 'administrator');
  return [...managersOf(company, person), ...administrators].filter(isUser).find(user => user !== person);
}

/** People who can't sign in use the same time product as their approver. */
export function timeProductOf(company: Company, person: Person): DemoTimeProduct | undefined {
  return (person.account ?? approverOf(company, person)?.account)?.timeProduct;
}

/** The ids of the companies for which a person works, starting with the home company. */
export function coidsOf(company: Company, person: Person): string[] {
  return [company.coid, ...(person.otherJobs ?? []).map(({ coid }) => coid)];
}

const affiliatesEmployees = new WeakMap<Job, Person>();

/**
 * The person as the employee of one of their companies, with the job that they have there. Records are kept by
 * `Person`, so those for an affiliate are separate.
 */
export function employeeAt(person: Person, coid: string | undefined): Person {
  const job = person.otherJobs?.find(other => other.coid === coid);
  if (!job) return person;
  // Inherits the name and everything else that belongs to the person and not to the job.
  if (!affiliatesEmployees.has(job)) affiliatesEmployees.set(job, Object.create(person) as Person);
  return Object.assign(affiliatesEmployees.get(job)!, { earlierHours: undefined }, job);
}

/** The person as the employee of each of their companies, starting with the home company. */
export const employeesOf = (company: Company, person: Person): Person[] =>
  coidsOf(company, person).map(coid => employeeAt(person, coid));

const toCents = (amount: number) => Math.round(amount * 100) / 100;

function annualPay({ payBasis, payRate, weeklyHours }: Job): number {
  return payBasis === 'salaried' ? payRate : toCents(payRate * weeklyHours * 52);
}

export function hourlyPay({ payBasis, payRate, weeklyHours }: Job): number {
  return payBasis === 'hourly' ? payRate : toCents(payRate / (weeklyHours * 52));
}

/** Gross pay of a pay period without overtime. */
export function periodPay(job: Job): number {
  return toCents(annualPay(job) / PAY_PERIODS_A_YEAR);
}

export function currencyOf({ country }: Pick<Company, 'country'>): string {
  return { USA: 'USD', CAN: 'CAD', GBR: 'GBP' }[country];
}
