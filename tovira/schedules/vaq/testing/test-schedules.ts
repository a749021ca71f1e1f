/*
 * Provides a small bakery with people, teams and a configuration, and opens schedule pages against
 * a fake server that answers with them. The records refer to each other by id: both teams belong
 * to Ada's persona and to the one company, and shifts belong to the team "ovens" unless told
 * otherwise. Tests build shifts with `shift` and register them in the `answers` callback of
 * `openSchedules`.
 */
import type { FeatureFlagId } from '@frame/feature-flags';
import { openPage, type FakeGateway } from '@tovira/testing';
import {
  VaqPath,
  VaqSchedulePath,
  type VaqScheduledPersona,
  type VaqScheduleTeam,
  type VaqScheduleTeamConfig,
  type VaqShift,
} from '@tovira/time/vaq';
import { dayAfter } from '@tovira/ui/formats/local-days';
import * as area from '../../schedules.area';

const Path = VaqSchedulePath;
const COMPANY = { coId: 'C1', name: 'Bakers' };
/** A zone far from any machine that runs the tests, and without daylight saving time. */
export const ZONE = 'Pacific/Kiritimati';

/**
 * The employee id is derived from the persona id, "ada" giving "e-ada", so the two can't be mixed
 * up unnoticed.
 */
const persona = (id: string, firstName: string) => ({
  id,
  employee: { eeId: `e-${id}`, coId: 'C1', firstName, lastName: '' },
  componentCompany: COMPANY,
});
/**
 * Two people share the name Sam, so a test can tell whether code identifies people by id or by
 * name.
 */
export const [ADA, SAM, OTHER_SAM] = [persona('ada', 'Ada'), persona('sam1', 'Sam'), persona('sam2', 'Sam')];

/** The person as in the records of a schedule. */
export const inSchedule = ({ employee: { eeId, firstName } }: typeof ADA): VaqScheduledPersona => ({
  employee: { eeId, preferredName: firstName },
});

export const later = (day: string, days: number) => dayAfter(day, days);

/**
 * Times are "HH:mm" with leading zeros, because they are compared as strings. An end before the
 * start falls on the next day: 22:00 to 06:00 ends a day after `date`, while 09:00 to 17:00 stays
 * on it. Equal times stay on the same day too and give a shift without length. The fixed offset
 * +14:00 is that of `ZONE`, so the two must change together.
 */
export function shift(id: string, date: string, start: string, end: string, team = 'ovens'): VaqShift {
  return {
    id,
    startTime: `${date}T${start}:00+14:00`,
    endTime: `${later(date, end < start ? 1 : 0)}T${end}:00+14:00`,
    inCharge: false,
    lmMap: {},
    scheduleTeam: { id: team },
    complianceViolations: [],
  };
}

export const TEAMS = ['ovens', 'shop'].map((id): VaqScheduleTeam => ({
  id,
  name: `Team ${id}`,
  personaId: ADA.id,
  componentCompany: COMPANY,
  timeZone: ZONE,
}));

export const CONFIG: VaqScheduleTeamConfig = {
  name: 'Team ovens',
  managerApprovalRequiredForShiftSwapEnabled: true,
  scheduleExists: true,
  shiftSwappingEnabled: true,
  employeeGiveawayShiftToUnassignedEnabled: true,
  coverageRequirements: [{ dayOfTheWeek: 1, required: 4 }],
};

/** Opens a schedule page for Ada, who works in two teams and manages them. The test provides the week's shifts. */
export function openSchedules(route: string, flag: FeatureFlagId, answers: (server: FakeGateway) => unknown) {
  return openPage(route, {
    area,
    flags: [flag],
    // Registers an answer for each path below before the test adds its own.
    server: server => {
      server
        .on('GET', VaqPath.componentCompanies, { toa: [], ta: [], sched: [COMPANY] })
        .on('GET', VaqPath.myPersonas, [ADA])
        .on('GET', Path.myTeams, TEAMS)
        .on('GET', Path.managedTeams, TEAMS)
        .on('GET', Path.team, TEAMS[0])
        .on('GET', Path.configuration, CONFIG)
        .on('GET', Path.personaData, { teamManagerships: [] })
        .on('GET', Path.changeRequests, { requests: [], approvals: [] })
        .on('GET', Path.cost, { currencyCode: 'USD', days: [] })
        .on(
          'GET',
          Path.members,
          [ADA, SAM, OTHER_SAM].map(person => ({
            preferredName: person.employee.firstName,
            persona: inSchedule(person),
          })),
        )
        .on('GET', Path.complianceRules, [{ id: 'long', type: 'LONG', errorType: 'ERROR' }]);
      // These lists start empty, so a test only has to provide the ones that it is about.
      for (const path of [Path.laborMetrics, Path.scheduleList, Path.templates, Path.complianceRuleTypes, Path.skills])
        server.on('GET', path, []);
      // Runs last, when the default answers are in place.
      answers(server);
    },
  });
}
