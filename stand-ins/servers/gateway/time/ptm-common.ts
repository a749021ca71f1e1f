/*
 * Translates the shared company records into the employee ids and labor groups of ptm, and answers
 * its routes for ids, manager access, group links and groups. An employee's defaults come from
 * their home labor; a request's own selection is laid over them, and ptmGroupsOf then lists what
 * each group offers for that combination. laborOfPtmOptions goes the other way, from option ids
 * back to labor codes. Nothing is stored here, and the clock and time off areas of ptm import the
 * same helpers, so that their ids agree.
 */
import { type Company, findPerson, type Person } from '@stand-ins/records';
import {
  type PtmAnswer,
  type PtmEmployeeGroup,
  type PtmEmployeeGroupsRequest,
  type PtmGroupLinkageSettings,
  type PtmManagerAccess,
  PtmPath,
} from '@tovira/time/ptm/ptm-api';
import { badRequest } from '../../problem';
import type { MakeGatewayArea } from '../area';
import { selfOrManaged, teamOf, userOf } from './access';
import { homeLabor, type Labor, laborChoice, laborChoices, type LaborKind } from './labor';

export const ptmAnswer = <T>(responses: T): PtmAnswer<T> => ({ responses });

/**
 * Shifts the eeid by a fixed offset: eeid 42 becomes 9000042. ptmPerson compares with the same
 * formula, so both directions change together.
 */
export const ptmEmpId = ({ eeid }: Person) => Number(eeid) + 9_000_000;
/**
 * A missing or non-numeric empId becomes NaN, which equals nothing, so the result is undefined.
 */
export const ptmPerson = ({ people }: Company, empId: unknown) =>
  people.find(person => ptmEmpId(person) === Number(empId));

export const PTM_GROUPS: { groupId: number; groupName: string; kind: LaborKind }[] = [
  { groupId: 1, groupName: 'Location', kind: 'location' },
  { groupId: 2, groupName: 'Department', kind: 'department' },
  { groupId: 3, groupName: 'Job', kind: 'job' },
  { groupId: 4, groupName: 'Project', kind: 'project' },
];

/** Converts option ids by group id to labor codes. Refuses options that aren't in their group. */
export function laborOfPtmOptions(company: Company, selected: Record<number, number>): Partial<Labor> {
  return Object.fromEntries(
    Object.entries(selected).map(([groupId, optionId]) => {
      // Object.entries gives the group ids as strings, hence Number. An unknown group leaves kind
      // and then choice undefined, so it is refused like an option of another group.
      const kind = PTM_GROUPS.find(group => group.groupId === Number(groupId))?.kind;
      const choice = kind && laborChoices(company, kind).find(({ id }) => id === optionId);
      if (!choice) throw badRequest('No such option in this group.');
      return [kind, choice.code];
    }),
  );
}

/** The groups depend on each other: a department offers only its own jobs. */
export function ptmGroupsOf(
  company: Company,
  person: Person,
  selected: Record<number, number> = {},
): PtmEmployeeGroup[] {
  // Without a selected department, all jobs are offered. Otherwise a job is offered if somebody in
  // the company has it as their home job in that department.
  const { department } = laborOfPtmOptions(company, selected);
  const jobs = company.people
    .map(homeLabor)
    .filter(labor => labor.department === department)
    .map(({ job }) => job);
  return PTM_GROUPS.map(({ groupId, groupName, kind }) => ({
    groupId,
    groupName,
    defaultOptionId: laborChoice(company, kind, homeLabor(person)[kind])?.id ?? null,
    options: laborChoices(company, kind)
      .filter(({ code }) => kind !== 'job' || !department || jobs.includes(code))
      .map(({ id, code, name }) => ({ id, code, description: name })),
  }));
}

/** Refuses options that don't go with each other. In groups without an option, employees stay where they usually are. */
export function checkPtmOptions(company: Company, person: Person, selected: Record<number, number> = {}): void {
  // The usual options are filled in first, so a job selected alone is judged by the employee's
  // usual department. Unknown ids already throw in laborOfPtmOptions, and only jobs are filtered,
  // so only a job can fail here.
  const fits = ptmGroupsOf(company, person, withUsualOptions(company, person, selected)).every(
    ({ groupId, options }) => !selected[groupId] || options.some(({ id }) => id === selected[groupId]),
  );
  if (!fits) throw badRequest('This job is not done in this department.');
}

function withUsualOptions(company: Company, person: Person, selected: Record<number, number> = {}) {
  const usual = ptmGroupsOf(company, person).flatMap(({ groupId, defaultOptionId }) =>
    defaultOptionId === null ? [] : [[groupId, defaultOptionId]],
  );
  // The selection comes last and wins: usual {2: 4, 3: 7} with selected {3: 9} gives {2: 4, 3: 9}.
  return { ...Object.fromEntries(usual), ...selected } as Record<number, number>;
}

/** The user's data in ptm, and its groups. */
export const ptmCommonArea: MakeGatewayArea = () => ({
  routes(gateway) {
    gateway.get<{ Querystring: { eeid?: string; coid?: string } }>(PtmPath.empIdByEeid, request => {
      userOf(request, 'PTM');
      const { company, query } = request;
      return {
        empId: ptmEmpId(
          selfOrManaged(request, query.coid === company.coid ? findPerson(company, query.eeid) : undefined),
        ),
      };
    });

    gateway.get(PtmPath.managerAccess, request => {
      teamOf(request, 'PTM');
      return ptmAnswer<PtmManagerAccess>({});
    });

    // The link from group 2 to group 3 states the same dependency of jobs on departments that
    // ptmGroupsOf applies, by the ids in PTM_GROUPS.
    gateway.get(PtmPath.groupLinkage, request => {
      userOf(request, 'PTM');
      return ptmAnswer<PtmGroupLinkageSettings>({
        isGroupLinkageEnabled: true,
        links: [{ primaryGroupNumber: 2, groupNumber: 3 }],
      });
    });

    gateway.post<{ Body: PtmEmployeeGroupsRequest | undefined }>(PtmPath.employeeGroups, request => {
      const user = userOf(request, 'PTM');
      const { empId, selected } = request.body ?? {};
      const person = empId === undefined ? user : selfOrManaged(request, ptmPerson(request.company, empId));
      return ptmAnswer(ptmGroupsOf(request.company, person, withUsualOptions(request.company, person, selected)));
    });
  },
});
