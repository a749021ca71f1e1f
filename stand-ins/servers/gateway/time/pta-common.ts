/*
 * Answers pta's requests for the user, locale, permissions, employees and lookup lists, and holds
 * the record shapes that the clock and time-off routes share. Those routes import ptaEmployee,
 * ptaPage and others from here, so a change to the name format or the paging shows there too. The
 * handlers call userOf with 'PTA' to get or check the user. A lookup list is built from the
 * company for the request, filtered by the search term and only then cut to a page.
 */
import { type Company, type Day, directReports, fullName, type Person, type User } from '@stand-ins/records';
import {
  type PtaAccessibleElementsAnswer,
  type PtaEmployeeLookup,
  type PtaFormName,
  PtaLookupPath,
  type PtaNamedRecord,
  type PtaPageAnswer,
  PtaPath,
  ptaPath,
  PtaService,
  type PtaTeam,
  type PtaTransactionType,
  type PtaUser,
  type PtaUserLocale,
} from '@tovira/time/pta/pta-api';
import { badRequest } from '../../problem';
import { cultureOf, dayFor, inLanguageOf, usesAmPm } from '../../reader-language';
import type { MakeGatewayArea } from '../area';
import { userOf } from './access';
import { laborChoices, type LaborKind } from './labor';
import { PTA_FORM_ELEMENTS } from './pta-form-elements';
import { listOf } from './record-keeping';
import { TIME_OFF_PLANS } from './time-off';
import { wallClock } from './working-time';

/**
 * An eeid of '100234' gives the id 100234 and the name 'E100234'. The name keeps leading zeros
 * that the numeric id loses, and it is the name by which people are looked up.
 */
export const ptaEmployee = (person: Person): PtaEmployeeLookup => ({
  id: Number(person.eeid),
  name: `E${person.eeid}`,
  fullname: fullName(person),
});

/**
 * Compares names built afresh by ptaEmployee, so both directions keep one format. An unknown name,
 * or a value that is not a string, gives undefined.
 */
export const ptaPersonNamed = ({ people }: Company, empName: unknown) =>
  people.find(person => ptaEmployee(person).name === empName);

/** The product writes the company's local time as if it were UTC, and a day as its midnight: `${day}T00:00:00Z`. */
export const ptaDateTime = (time: Date) => `${wallClock(time)}Z`;

/** A manager's direct reports form a team. */
export const ptaTeamLedBy = (manager: Person): PtaTeam => ({
  id: Number(manager.eeid),
  name: `TEAM_${manager.eeid}`,
  locName: manager.department,
});

/**
 * Cuts one page from a complete list. Callers must filter and sort first, because index counts
 * entries of the list given here; an index past the end gives an empty page.
 */
export function ptaPage<T>(
  all: readonly T[],
  query: { index?: unknown; max?: unknown },
): PtaPageAnswer<T> & { entities: T[] } {
  // Query values arrive as text. An index of '30' and a max of '30' give entries 31 to 60; without
  // either, the first 30 are sent.
  const [index, max] = [Number(query.index ?? 0), Number(query.max ?? 30)];
  // The condition is negated as a whole so that NaN is refused too: Number('abc') is NaN, and each
  // comparison with it is false.
  if (!(index >= 0 && max > 0)) throw badRequest('index and max must be numbers.');
  return { entities: all.slice(index, index + max) };
}

/**
 * The ids follow the order of the entries, from 1: ON is 1, OFF is 2, JOB is 3. An entry inserted
 * in the middle would renumber those after it. ptaClock finds its type by name.
 */
export const PTA_TRANSACTION_TYPES: PtaTransactionType[] = Object.entries({
  ON: 'Clock on',
  OFF: 'Clock off',
  JOB: 'Job',
  DEPARTMENT: 'Department',
  DOCKET: 'Docket',
  PROJECT: 'Project',
  TIMECODE: 'Time Code',
}).map(([name, locName], index) => ({ id: index + 1, name, locName }));

/** The app shows both parts of such a message. */
export const datedMessage = (reader: Person, day: Day, message: string) =>
  `Date: ${dayFor(reader, day)} Message: ${inLanguageOf(reader, message)}`;

/**
 * The code becomes the record's name and the readable name its locName. The list is built when the
 * inner function is called, so jobs and departments follow the company's people at that moment.
 */
const laborList = (kind: LaborKind) => (company: Company) =>
  laborChoices(company, kind).map(({ code, name }) => ({ name: code, locName: name }));

/**
 * The keys are those of PtaLookupPath, so a path without a list fails the type check. The loop at
 * the end of the routes registers one route for each entry.
 */
export const PTA_LOOKUPS: Record<keyof typeof PtaLookupPath, (company: Company) => PtaNamedRecord[]> = {
  jobs: laborList('job'),
  departments: laborList('department'),
  dockets: laborList('docket'),
  projects: laborList('project'),
  timecodes: laborList('timeCode'),
  hourTypes: () => [
    { name: 'REG', locName: 'Regular' },
    { name: 'OT1', locName: 'Overtime' },
    { name: 'OT2', locName: 'Double Time' },
    { name: 'UNPAID', locName: 'Unpaid' },
  ],
  // Whoever has at least one direct report leads a team; a length of 0 drops the person.
  teams: company => company.people.filter(person => directReports(company, person).length).map(ptaTeamLedBy),
  // These are the same plan codes that the time-off routes use as names of their types.
  absenceCodes: () => TIME_OFF_PLANS.map(({ code, name }) => ({ name: code, locName: name })),
  premiumCodes: () => [
    { name: 'EVE', locName: 'Evening Shift' },
    { name: 'LEAD', locName: 'Lead Hand' },
    { name: 'CALL', locName: 'On Call' },
  ],
};

function localeOf(user: User): PtaUserLocale {
  // Formats a sample number and picks the separators out of its parts. It has five digits before
  // the decimal because some languages, such as Spanish, do not group four-digit numbers.
  const parts = new Intl.NumberFormat(cultureOf(user)).formatToParts(12_345.6);
  // Gives undefined if the culture's format has no such part.
  const separator = (name: 'group' | 'decimal') => parts.find(({ type }) => type === name)?.value;
  return {
    time12h: usesAmPm(user),
    firstDayOfTheWeekName: 'Monday',
    currencySymbol: '$',
    currencyThousandsSeparator: separator('group'),
    currencyDecimalsSeparator: separator('decimal'),
  };
}

/** The user, permissions, employees and lookup lists of pta. */
export const ptaCommonArea: MakeGatewayArea = () => ({
  routes(gateway) {
    gateway.get(PtaPath.currentUser, (request): PtaUser => {
      const user = userOf(request, 'PTA');
      return { name: user.account.userName, employee: ptaEmployee(user) };
    });

    gateway.get(PtaPath.userLocale, request => localeOf(userOf(request, 'PTA')));

    gateway.get<{ Querystring: { formName: PtaFormName } }>(
      PtaPath.accessibleElements,
      (request): PtaAccessibleElementsAnswer => {
        const { formName } = request.query;
        // Only the table's own keys count. A plain lookup would also find inherited names such as
        // 'constructor' and call them as if they were forms.
        if (!Object.hasOwn(PTA_FORM_ELEMENTS, formName)) throw badRequest('No such form.');
        return { mapOfAccessibleFormElements: { [formName]: PTA_FORM_ELEMENTS[formName](userOf(request, 'PTA')) } };
      },
    );

    // An unknown name gives an empty object instead of an error. A person found is keyed by the
    // name that was asked for.
    gateway.get<{ Querystring: { empName: string } }>(PtaPath.employeeLookup, request => {
      userOf(request, 'PTA');
      const person = ptaPersonNamed(request.company, request.query.empName);
      return person ? { [request.query.empName]: ptaEmployee(person) } : {};
    });

    gateway.get<{ Querystring: { id?: string | string[] } }>(PtaPath.employeeIdentities, request => {
      userOf(request, 'PTA');
      const { people, coid } = request.company;
      // Ids that match nobody are left out of the answer without an error.
      const known = people.filter(({ eeid }) => listOf(request.query.id).includes(eeid));
      return Object.fromEntries(known.map(({ eeid }) => [eeid, { eeid, coid }]));
    });

    // The user is only checked here; the value sent is the list after the &&.
    gateway.get(PtaPath.transactionTypes, request => userOf(request, 'PTA') && PTA_TRANSACTION_TYPES);

    for (const [list, recordsOf] of Object.entries(PTA_LOOKUPS)) {
      const path = ptaPath(PtaService.TIMESHEET, PtaLookupPath[list as keyof typeof PtaLookupPath]);
      gateway.get<{ Querystring: { index?: string; max?: string; searchTerm?: string } }>(path, request => {
        userOf(request, 'PTA');
        const searched = request.query.searchTerm?.toLowerCase() ?? '';
        // Searches the name as the reader sees it, in their language and regardless of case, not
        // the code or the stored name.
        const isFound = ({ locName }: PtaNamedRecord) =>
          inLanguageOf(request.user, locName).toLowerCase().includes(searched);
        return ptaPage(recordsOf(request.company).filter(isFound), request.query);
      });
    }
  },
});
