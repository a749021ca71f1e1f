/*
 * Answers requests for employee records: a profile, a picture and a search by name or job title.
 * All of them read the people of the company that comes with the request, and nothing is changed.
 * Search results and profiles are built on the same summary, so a field added there appears in
 * both. The word 'myself' stands for the signed-in user in the profile and picture paths.
 */
import type { FastifyRequest } from 'fastify';
import {
  EMPLOYEES_PATH,
  EMPLOYEES_WITH_TERMINATED_PATH,
  employeePhotoPath,
  type EmployeePage,
  type EmployeeSummary,
} from '@frame/contracts/search-api';
import { type Company, fullName, type Person } from '@stand-ins/records';
import type { MakeGatewayArea } from './area';
import { notFound } from '../problem';
import { drawPortrait } from './portrait';
import { foldText } from './text';

const PAGE_SIZE = 30;

interface SearchQuery {
  query?: string;
  page?: string;
  limit?: string;
}

/** The employee records, as far as every user needs them: oneself, and whom a search finds. */
export const peopleArea: MakeGatewayArea = () => ({
  routes(gateway) {
    gateway.get<{ Params: { eeid: string }; Querystring: { coid?: string } }>(
      `${EMPLOYEES_PATH}/:eeid/profile`,
      ({ company, user, params: { eeid }, query: { coid = company.coid } }) => {
        const person = company.people.find(candidate => candidate.eeid === (eeid === 'myself' ? user.eeid : eeid));
        // The company in the query is optional, but if it is given, it must be the one of the
        // request. Another company gets the same answer as an unknown employee.
        if (!person || coid !== company.coid) throw notFound('No such employee.');
        return profile(person, company);
      },
    );

    gateway.get<{ Params: { eeid: string } }>(
      EMPLOYEES_PATH + employeePhotoPath(':eeid'),
      ({ company, user, params: { eeid } }, reply) => {
        const person = company.people.find(candidate => candidate.eeid === (eeid === 'myself' ? user.eeid : eeid));
        // Agrees with the summary, which gives a `photoId` only to people who have a photo.
        if (!person?.hasPhoto) throw notFound('No such picture.');
        return reply.type('image/svg+xml').send(drawPortrait(person.eeid));
      },
    );

    // Makes one handler for each path, so that the path alone decides whether people who have left
    // are included.
    const search = (withTerminated: boolean) => (request: FastifyRequest<{ Querystring: SearchQuery }>) =>
      searchPeople(request.company, request.query, withTerminated);
    gateway.get(`${EMPLOYEES_PATH}/search`, search(false));
    gateway.get(`${EMPLOYEES_WITH_TERMINATED_PATH}/search`, search(true));
  },
});

/** People of whom every word of the query begins a name or a word of the job title. */
function searchPeople(company: Company, { query = '', ...paging }: SearchQuery, withTerminated: boolean): EmployeePage {
  // Empty parts are dropped, since spaces around the query or an empty query would otherwise leave
  // a word that begins everything.
  const words = foldText(query).split(/\s+/).filter(Boolean);
  const found = company.people.filter(person => {
    if (person.terminatedOn && !withTerminated) return false;
    const text = foldText([fullName(person), person.preferredName, person.jobTitle].join(' '));
    // Hyphens split names too, so "mar" finds "anna-maria", but "ria" doesn't, because only
    // beginnings count.
    const beginnings = text.split(/[\s-]+/);
    // The check of the length is needed because `every` is true for an empty list. Without it, an
    // empty query would return the whole company.
    return words.length > 0 && words.every(word => beginnings.some(beginning => beginning.startsWith(word)));
  });
  // A missing or unreadable page, zero and negative numbers all become page 1.
  const page = Math.max(1, Number(paging.page) || 1);
  // Missing, unreadable or 0 gives 30, while -5 becomes 1 and 500 becomes 100.
  const limit = Math.min(100, Math.max(1, Number(paging.limit) || PAGE_SIZE));
  // With 75 people found and a limit of 30, page 2 holds numbers 31 to 60 and has more, and page 3
  // holds the last 15. A page past the end is empty but still reports the total.
  return {
    employees: found.slice((page - 1) * limit, page * limit).map(person => summary(person, company)),
    page,
    totalCount: found.length,
    hasMore: found.length > page * limit,
  };
}

/**
 * Goes through the whole company to count the direct reports, leaving out those who have left. The
 * search therefore calls it only for the people on the page.
 */
export function summary(person: Person, { coid, people }: Company): EmployeeSummary {
  return {
    eeid: person.eeid,
    coid,
    fullName: fullName(person),
    firstName: person.firstName,
    lastName: person.lastName,
    preferredName: person.preferredName ?? null,
    jobTitle: person.jobTitle,
    directReports: people.filter(({ managerEeid, terminatedOn }) => managerEeid === person.eeid && !terminatedOn)
      .length,
    photoId: person.hasPhoto ? `photo-${person.eeid}` : null,
    employmentStatus: person.terminatedOn ? 'T' : 'A',
    terminationInfo: person.terminatedOn ? { terminationDate: person.terminatedOn } : null,
  };
}

function profile(person: Person, company: Company) {
  // Takes `coid` out of the shared fields, because a profile names the company as `companyId` and
  // `homeCompanyId` instead.
  const { coid, ...shared } = summary(person, company);
  return {
    ...shared,
    employeeId: person.eeid,
    companyId: coid,
    homeCompanyId: coid,
    otherCompanies: [],
    companyCountryCode: company.country,
    employeeNumber: person.eeid,
    employeeStatus: { description: person.terminatedOn ? 'Terminated' : 'Active' },
    fullOrPartTime: 'F',
    hireDate: person.hiredOn,
    languageCode: person.language,
    phoneNumbers: person.phone ? [{ type: 'Work', number: person.phone, countryCode: company.country }] : [],
    emails: [{ type: 'Work', address: person.email }],
    addresses: [],
    orgLevels: [],
  };
}
