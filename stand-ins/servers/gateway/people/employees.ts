/*
 * Answers requests about employees: profiles, pictures, reports and managers, companies and
 * searches. A requested eeid is resolved to a subject, which holds the person, the company, the
 * job there and the asker's relation to the person. Lists of people pass through pageOf, which
 * cuts out one page and summarizes each person on it. A profile starts from the same summary and
 * gains private data only if the asker is the person or manages them.
 */
import type { FastifyRequest } from 'fastify';
import {
  type Company,
  coidsOf,
  directReports,
  fullName,
  hasLeft,
  managersOf,
  type Person,
  timeProductOf,
  today,
} from '@stand-ins/records';
import {
  type CompanyAnswer,
  type EmployeePageAnswer,
  EmployeePath,
  type EmployeeSummary,
  type ProfileAnswer,
  type TeamAssociation,
} from '@tovira/core/people/employees-api';
import { notFound } from '../../problem';
import type { MakeGatewayArea } from '../area';
import { personById } from '../performance/people';
import { drawPortrait } from '../portrait';
import { foldText } from '../text';
import { ptmEmpId } from '../time/ptm-common';
import { Career } from './career';
import { personnelFile, type Subject, subjectOf, workAddressOf } from './personnel-file';

const PAGE_SIZE = 30;

export type EmployeeRequest = FastifyRequest<{ Params: { eeid: string }; Querystring: { coid?: string } }>;
interface Paging {
  page?: string;
  limit?: string;
  focusEeid?: string;
}

export const subjectOfRequest = (request: EmployeeRequest) =>
  subjectOf(request, request.params.eeid, request.query.coid);

/** Pictures can also be requested with the performance product's ids. */
function pictured(request: EmployeeRequest): Pick<Subject, 'company' | 'person'> {
  const { company } = request;
  // The performance id is tried first; only if it finds nobody is the parameter resolved as an
  // eeid, together with the coid of the query.
  const person = personById(company, request.params.eeid);
  return person ? { company, person } : subjectOfRequest(request);
}

/** The company's employees and their managers. */
export const employeesArea: MakeGatewayArea = () => ({
  routes(gateway) {
    gateway.get(EmployeePath.profile, (request: EmployeeRequest) => profile(subjectOfRequest(request)));

    gateway.get(EmployeePath.photo, (request: EmployeeRequest, reply) => {
      const { company, person } = pictured(request);
      if (!person.hasPhoto) throw notFound('No such picture.');
      const { photo } = personnelFile(company, person);
      // A person can be marked as having a photo while the file holds none. Type and content then
      // both fall back, to a drawn SVG, so the two defaults must be changed together.
      return reply.type(photo?.contentType ?? 'image/svg+xml').send(photo?.content ?? drawPortrait(person.eeid));
    });

    // Both relations share one handler and must have the same signature, company first.
    // reportsByName is a constant declared further down, which works because this loop runs when
    // routes is called, not while the module loads.
    for (const [relation, related] of Object.entries({ directreports: reportsByName, managers: managersOf })) {
      gateway.get<{ Params: { eeid: string }; Querystring: Paging & { employeeCoid?: string } }>(
        EmployeePath.relation.replace(':relation', relation),
        request => {
          const { company, person } = subjectOf(request, request.params.eeid, request.query.employeeCoid);
          return pageOf(company, related(company, person), request.query);
        },
      );
    }

    gateway.get<{ Params: { eeid: string; coid: string } }>(EmployeePath.company, (request): CompanyAnswer => {
      const { eeid, coid: asked } = request.params;
      // '_home' is a placeholder in the path, not a coid; as undefined, it leaves the choice of
      // company to subjectOf.
      const { company, coid } = subjectOf(request, eeid, asked === '_home' ? undefined : asked);
      return { companyId: coid, companyName: companyName(company, coid), country: company.country };
    });

    gateway.get(EmployeePath.teamAssociation, (request: EmployeeRequest): TeamAssociation => {
      const { person, isManaged } = subjectOfRequest(request);
      // The two flags can differ: the second is true only for the person's immediate manager, by
      // eeid.
      return { isManager: isManaged, isDirectReport: person.managerEeid === request.user.eeid };
    });

    const search =
      (withTerminated: boolean) =>
      ({ company, query }: FastifyRequest<{ Querystring: Paging & { query?: string } }>) =>
        pageOf(company, findPeople(company, query.query ?? '', withTerminated), query);
    gateway.get(EmployeePath.search, search(false));
    gateway.get(EmployeePath.searchWithTerminated, search(true));
  },
});

/**
 * The locale is fixed so that the order, and with it the pages, doesn't depend on the machine's
 * settings.
 */
const reportsByName = (company: Company, manager: Person) =>
  directReports(company, manager).sort((a, b) => fullName(a).localeCompare(fullName(b), 'en'));

/**
 * A coid that belongs to no affiliate gets the name of the company itself.
 */
const companyName = (company: Company, coid: string) =>
  company.affiliates?.find(affiliate => affiliate.coid === coid)?.name ?? company.name;

/** Finds people if each word of the query is the beginning of a word in their name or job title. */
function findPeople(company: Company, query: string, withTerminated: boolean): Person[] {
  // Empty strings must go, because every word starts with ''. Without the filter, a blank query
  // would match everyone.
  const words = foldText(query).split(/\s+/).filter(Boolean);
  return company.people.filter(person => {
    if (hasLeft(person) && !withTerminated) return false;
    // Splitting at hyphens lets the second half of a double name be found by itself. A missing
    // preferred name is joined as an empty string.
    const beginnings = foldText([fullName(person), person.preferredName, person.jobTitle].join(' ')).split(/[\s-]+/);
    // The order of the words doesn't matter: "baker ann" finds an Ann whose job title is Baker.
    // The length is tested because every is true for an empty list, so an empty query finds
    // nobody.
    return words.length > 0 && words.every(word => beginnings.some(beginning => beginning.startsWith(word)));
  });
}

function pageOf(company: Company, people: Person[], paging: Paging): EmployeePageAnswer {
  // A limit that is missing, zero or not a number becomes 30; others are held between 1 and 100,
  // so 500 gives 100 and -5 gives 1.
  const limit = Math.min(100, Math.max(1, Number(paging.limit) || PAGE_SIZE));
  const focus = people.findIndex(({ eeid }) => eeid === paging.focusEeid);
  // A focused person who is in the list overrides the requested page. At index 65 with a limit of
  // 30, the page is floor(65 / 30) + 1 = 3, which holds the indexes 60 to 89.
  const page = focus < 0 ? Math.max(1, Number(paging.page) || 1) : Math.floor(focus / limit) + 1;
  return {
    employees: people.slice((page - 1) * limit, page * limit).map(person => summary(person, company)),
    page,
    limit,
    totalCount: people.length,
  };
}

export function summary(person: Person, company: Company): EmployeeSummary {
  // The date and the status are derived separately: terminationInfo depends on this date alone,
  // employmentStatus on hasLeft.
  const terminationDate = person.terminatedOn ?? person.leftBefore;
  return {
    eeid: person.eeid,
    coid: company.coid,
    fullName: fullName(person),
    firstName: person.firstName,
    lastName: person.lastName,
    preferredName: person.preferredName ?? null,
    jobTitle: person.jobTitle,
    directReports: directReports(company, person).length,
    photoId: person.hasPhoto ? (personnelFile(company, person).photo?.id ?? `photo-${person.eeid}`) : null,
    employmentStatus: hasLeft(person) ? 'T' : 'A',
    terminationInfo: terminationDate ? { terminationDate } : null,
  };
}

function profile(subject: Subject): ProfileAnswer {
  const { company, person, coid, job, isSelf, isManaged } = subject;
  // The summary's coid is the company's own, so it is renamed and kept out of the spread;
  // companyId below is the coid of the subject, which can differ.
  const { coid: homeCompanyId, ...shared } = summary(person, company);
  const { middleName, phoneNumbers, emails, addresses } = personnelFile(company, person);
  // What any colleague may see. The job title after the spread replaces the summary's, so it fits
  // the job at the requested company. Phones are limited to work numbers that aren't private,
  // emails to primary ones, and the only address is the company's.
  const forColleagues: ProfileAnswer = {
    ...shared,
    jobTitle: job.jobTitle,
    employeeId: person.eeid,
    companyId: coid,
    homeCompanyId,
    otherCompanies: [...coidsOf(company, person), ...(person.formerCoid ? [person.formerCoid] : [])]
      .filter(other => other !== coid)
      .map(companyId => ({ companyId })),
    companyCountryCode: company.country,
    hireDate: job.hiredOn,
    phoneNumbers: phoneNumbers.filter(phone => phone.type === 'Work' && !phone.private),
    emails: emails.filter(({ type }) => type === 'Primary'),
    addresses: [workAddressOf(company)],
    orgLevels: job.department ? [{ level: '1', label: 'Department', value: job.department }] : [],
  };
  // This is the border between public and private data: a field that colleagues mustn't see
  // belongs below it.
  if (!isSelf && !isManaged) return forColleagues;
  // The spread must come first, so that the complete phones, emails and addresses replace the
  // filtered ones. As for hours, 29.5 a week is part time and 30 is full time.
  return {
    ...forColleagues,
    middleName,
    phoneNumbers,
    emails,
    addresses: [...addresses, workAddressOf(company)],
    employeeNumber: Career.of(subject).termsOn(today()).employeeNumber ?? undefined,
    employeeStatus: { description: hasLeft(person) ? 'Terminated' : 'Active' },
    fullOrPartTime:
      job.weeklyHours < 30 ? { code: 'P', description: 'Part time' } : { code: 'F', description: 'Full time' },
    ptmEmpId: timeProductOf(company, person) === 'PTM' ? String(ptmEmpId(person)) : null,
  };
}
