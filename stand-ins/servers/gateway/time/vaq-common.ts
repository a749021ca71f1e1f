/*
 * Settles what the vaq routes have in common: which company a request is about, which person a
 * persona id stands for, and which teams the user leads. A persona id joins an employee id and a
 * company id with a dash; vaqPersona builds it and vaqPersonOf takes it apart. vaqCompanyId checks
 * the company header, and vaqPersonFor, vaqEmployeeFor and vaqTeamsOf call it themselves, so a
 * route using one of them has made that check. The area at the end serves companies, personas,
 * teams, pay rules and roles with these helpers.
 */
import {
  coidsOf,
  type Company,
  directReports,
  employeeAt,
  findPerson,
  isDay,
  type Person,
  wholeTeam,
} from '@stand-ins/records';
import {
  VAQ_COMPANY_HEADER,
  type VaqChoice,
  type VaqComponentCompany,
  type VaqError,
  VaqPath,
  type VaqPayRuleConfiguration,
  type VaqPersona,
  type VaqProductComponentCompanies,
  type VaqRole,
  type VaqTeam,
} from '@tovira/time/vaq/vaq-api';
import type { FastifyReply, FastifyRequest } from 'fastify';
import { badRequest, forbidden, notFound } from '../../problem';
import type { MakeGatewayArea } from '../area';
import { type Caller, selfOrManaged, usesProduct, userOf } from './access';
import type { LaborChoice } from './labor';
import { listOf, pageOf } from './record-keeping';

/**
 * An id that matches no affiliate gets the name of the company itself, so the name is filled in
 * for the main company too.
 */
function componentCompany(company: Company, coId: string): VaqComponentCompany {
  return { coId, name: company.affiliates?.find(({ coid }) => coid === coId)?.name ?? company.name };
}

/**
 * Without a coId, the persona belongs to the person's own company, or to the main one if the
 * record names none. Employee 1042 at ABC gets the id "1042-ABC". Neither part may contain a dash,
 * because the readers of the id split it there.
 */
export function vaqPersona(company: Company, person: Person, coId = person.coid ?? company.coid): VaqPersona {
  const { eeid, firstName, lastName, preferredName } = person;
  return {
    id: `${eeid}-${coId}`,
    employee: {
      eeId: eeid,
      coId,
      firstName,
      lastName,
      preferredFirstName: preferredName,
    },
    componentCompany: componentCompany(company, coId),
  };
}

export const fullNameOf = ({ firstName, lastName, preferredName }: Person) =>
  `${preferredName ?? firstName} ${lastName}`;

/** The person with this persona id, without checking the user's permissions. */
export function vaqPersonOf(company: Company, personaId: unknown): Person | undefined {
  const [eeid, coId] = String(personaId).split('-');
  const person = findPerson(company, eeid);
  // Both halves must fit: a known employee with a company where they do not work gives undefined,
  // just like an unknown employee.
  return person && coidsOf(company, person).includes(coId) ? person : undefined;
}

/** Where the user works, and where they lead somebody. */
function vaqCompaniesOf({ company, user }: Caller): string[] {
  // Reports without VAQ add no company. The user is not filtered here, so callers check the user
  // with userOf first.
  const reports = wholeTeam(company, user).filter(person => usesProduct(company, person, 'VAQ'));
  return [...new Set([user, ...reports].flatMap(person => coidsOf(company, person)))];
}

/** The company in the request's header. Every route of an area must call this first. */
export function vaqCompanyId(request: Caller & Pick<FastifyRequest, 'headers'>): string {
  userOf(request, 'VAQ');
  // Node delivers header names in lower case, so the constant must be lowered to find the value.
  const coId = request.headers[VAQ_COMPANY_HEADER.toLowerCase()];
  if (typeof coId !== 'string') throw badRequest(`The header ${VAQ_COMPANY_HEADER} is missing.`);
  if (!vaqCompaniesOf(request).includes(coId)) throw forbidden('You do not work for this company.');
  return coId;
}

/** The person with this persona id, if that is the user or one of their reports. */
export function vaqPersonFor(request: Caller & Pick<FastifyRequest, 'headers'>, personaId: unknown): Person {
  const coId = vaqCompanyId(request);
  // The header is checked before the persona, so a bad header is reported first. An unknown
  // persona reaches selfOrManaged as undefined.
  const person = selfOrManaged(request, vaqPersonOf(request.company, personaId));
  // A person may work for several companies. With the header ABC, "1042-XYZ" is refused even if
  // 1042 works for both.
  if (coId !== String(personaId).split('-')[1]) throw forbidden('This persona belongs to another company.');
  return person;
}

/** The same person as the employee of the persona's company, for time records. */
export const vaqEmployeeFor = (request: Caller & Pick<FastifyRequest, 'headers'>, personaId: unknown): Person =>
  employeeAt(vaqPersonFor(request, personaId), String(personaId).split('-')[1]);

/**
 * The user's direct reports, and the direct reports of each manager below them, as employees of the company in the
 * header.
 */
export function vaqTeamsOf(request: Caller & Pick<FastifyRequest, 'headers'>): (VaqTeam & { members: Person[] })[] {
  const { company, user } = request;
  const coId = vaqCompanyId(request);
  // The user comes first, so their own team leads the list. Managers without a matching member
  // drop out in the last filter, which also removes people who lead nobody.
  return [user, ...wholeTeam(company, user)]
    .map(manager => ({
      id: `team-${manager.eeid}-${coId}`,
      name: manager.department,
      delegatedTeam: manager !== user,
      members: directReports(company, manager)
        .filter(person => usesProduct(company, person, 'VAQ') && coidsOf(company, person).includes(coId))
        .map(person => employeeAt(person, coId)),
    }))
    .filter(({ members }) => members.length);
}

export const vaqChoice = ({ id, code, name }: LaborChoice): VaqChoice => ({ id: String(id), code, description: name });

/**
 * Refuses a request with a translation key, for which the app has the text: `return vaqRefusal(reply,
 * 'error.timeOffRequest.belowMinimum', { minimum: 2 })`.
 */
export function vaqRefusal(reply: FastifyReply, translationKey: string, values?: VaqError['arguments']) {
  // Handlers return this reply, which ends the request with status 400. Without values, JSON
  // leaves out the arguments.
  return reply.code(400).send({ translationKey, arguments: values } satisfies VaqError);
}

const PAY_RULES: VaqPayRuleConfiguration[] = [
  { id: 'rule-1', name: 'Weekly overtime after 40 hours', payRuleType: 'OVERTIME' },
  { id: 'rule-2', name: 'Unpaid meal of 30 minutes', payRuleType: 'MEAL' },
  { id: 'rule-3', name: 'Paid holidays', payRuleType: 'HOLIDAY' },
];

/** The vaq companies, personas, teams and roles. */
export const vaqCommonArea: MakeGatewayArea = () => ({
  routes(gateway) {
    gateway.get(VaqPath.componentCompanies, (request): VaqProductComponentCompanies => {
      const { company } = request;
      // Just the user is checked here, so this route answers without a company header.
      userOf(request, 'VAQ');
      const companies = vaqCompaniesOf(request).map(coId => componentCompany(company, coId));
      return { toa: companies, ta: companies, sched: companies };
    });

    gateway.get(VaqPath.myPersonas, request => {
      const user = userOf(request, 'VAQ');
      return coidsOf(request.company, user).map(coId => vaqPersona(request.company, user, coId));
    });

    gateway.get<{ Querystring: { eeid?: string; coid: string } }>(VaqPath.employeePersona, request => {
      userOf(request, 'VAQ');
      const { company, query } = request;
      const person = selfOrManaged(request, findPerson(company, query.eeid));
      // Being allowed to see the person is not enough: the persona would otherwise name a company
      // where they do not work.
      if (!coidsOf(company, person).includes(query.coid)) throw notFound('No such employee.');
      return vaqPersona(company, person, query.coid);
    });

    gateway.get<{ Querystring: Record<string, string | undefined> }>(VaqPath.timeOffTeams, (request): VaqTeam[] => {
      vaqCompanyId(request);
      const { date, page, per_page, include_delegate_team } = request.query;
      if (!isDay(date)) throw badRequest('The date is missing.');
      // Teams of managers below the user appear only on the exact text "true".
      const teams = vaqTeamsOf(request).filter(team => !team.delegatedTeam || include_delegate_team === 'true');
      // The members are full person records, so they are taken out before the teams are sent.
      return pageOf(teams, page, per_page).items.map(({ members, ...team }) => team);
    });

    gateway.get<{ Params: { personaId: string }; Querystring: { payRuleTypes?: string | string[] } }>(
      VaqPath.payRules,
      request => {
        vaqPersonFor(request, request.params.personaId);
        const types = listOf(request.query.payRuleTypes);
        // An empty list of types means no filter, and all rules are returned.
        return PAY_RULES.filter(({ payRuleType }) => !types.length || types.includes(payRuleType));
      },
    );

    gateway.get(`${VaqPath.roles}/getAll`, (request): VaqRole[] => {
      vaqCompanyId(request);
      const employee = { id: 'employee', name: 'Employee', permissions: ['TIMESHEET_SUBMIT'] };
      const manager = {
        id: 'manager',
        name: 'Manager',
        permissions: ['TIMESHEET_EDIT', 'TIMESHEET_APPROVE', 'TIMESHEET_UNAPPROVE'],
      };
      return request.user.account.role === 'employee' ? [employee] : [employee, manager];
    });
  },
  flags: (user, company) => ({ EMPLOYEE_TEAM_CALENDAR: usesProduct(company, user, 'VAQ') }),
});
