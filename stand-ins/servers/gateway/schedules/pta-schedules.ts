/*
 * Answers requests for pta schedules, lets employees claim open shifts and publishes a calendar
 * feed for each person. The routes settle which people and days are meant, and pta-rota supplies
 * the entries. Creating the area varies the rota of each company once, before a request is
 * answered. A claim moves a shift from the manager's list to the person's own shifts, so later
 * answers show it there.
 */
import { randomUUID } from 'node:crypto';
import { type Company, type Day, holidayOn, type Person } from '@stand-ins/records';
import {
  type PtaCalendarLink,
  type PtaDateRange,
  type PtaScheduleDayAnswer,
  PtaSchedulePath,
} from '@tovira/time/pta/scheduling/pta-scheduling-api';
import { notFound } from '../../problem';
import type { MakeGatewayArea } from '../area';
import { teamOf, userOf } from '../time/access';
import { homeLabor } from '../time/labor';
import { ptaPage, ptaTeamLedBy } from '../time/pta-common';
import { recordOf } from '../time/record-keeping';
import { type Shift, workingTimeOf } from '../time/working-time';
import {
  billboardOf,
  crewOf,
  daysOf,
  isAway,
  managerOf,
  overlap,
  ptaEntriesOn,
  ptaScheduleOf,
  ptaShift,
  refused,
  varyRota,
} from './pta-rota';

interface ListRequest {
  Querystring: PtaDateRange & { index?: string; max?: string; teamId?: string };
}

/**
 * The feed compares the key in the URL with this one, so it counts on getting the same key for a
 * person each time.
 */
const calendarKeyOf = recordOf(() => randomUUID());

/** The open shifts that a person can claim, assigned to their own job. */
function openShiftsFor(company: Company, person: Person): Shift[] {
  const manager = managerOf(company, person);
  if (!manager || person.account?.role !== 'employee') return [];
  // Shifts that have begun drop out. The rest are copies with the person's labor, so the manager's
  // list stays as it is, and the unchanged id leads back to the original.
  return billboardOf(manager)
    .filter(({ start }) => start > new Date())
    .map(shift => ({ ...shift, labor: homeLabor(person) }));
}

/**
 * Gives one row for each person and day, sorted by last name within a day: three people and two
 * days make up to six rows. Rows without entries are dropped, and toSorted leaves the caller's
 * array in its order.
 */
function dayByDay(company: Company, people: Person[], days: Day[], tellsWhy: (person: Person) => boolean) {
  const byName = people.toSorted((one, other) => one.lastName.localeCompare(other.lastName));
  return days
    .flatMap(day => byName.map(person => ptaScheduleOf(company, person, [day], tellsWhy(person))))
    .filter(({ schedules }) => schedules.length);
}

function calendarOf(person: Person): string {
  // Shortens the ISO time to the UTC form of iCalendar: "2031-03-02T21:00:00.000Z" becomes
  // "20310302T210000Z".
  const stamp = (time: Date) => time.toISOString().replace(/[-:]|\.\d+/g, '');
  const events = workingTimeOf(person)
    .shifts.filter(({ day }) => !isAway(person, day))
    .flatMap(({ id, start, end }) => [
      'BEGIN:VEVENT',
      `UID:shift-${id}`,
      `DTSTAMP:${stamp(new Date())}`,
      `DTSTART:${stamp(start)}`,
      `DTEND:${stamp(end)}`,
      'SUMMARY:Shift',
      'END:VEVENT',
    ]);
  // iCalendar wants CRLF between lines, and the empty last item ends the text with one.
  return ['BEGIN:VCALENDAR', 'VERSION:2.0', 'PRODID:-//Tovira//Schedule//EN', ...events, 'END:VCALENDAR', ''].join(
    '\r\n',
  );
}

/** The pta schedules, open shifts and calendar feed. */
export const ptaSchedulesArea: MakeGatewayArea = ({ companies }) => {
  companies.forEach(varyRota);
  return {
    routes(gateway) {
      gateway.get<ListRequest>(PtaSchedulePath.myWeek, (request): PtaScheduleDayAnswer[] => {
        const [{ company }, user] = [request, userOf(request, 'PTA')];
        // Determined once for all days, so that the whole answer uses the same moment for what is
        // still open.
        const open = openShiftsFor(company, user);
        return daysOf(request.query).map(day => ({
          holiday: holidayOn(day)?.name,
          schedules: ptaEntriesOn(company, user, day, true),
          billboardShifts: open
            .filter(shift => shift.day === day)
            .map(shift => ({ ...ptaShift(company, user, shift), id: shift.id, comment: shift.note })),
        }));
      });

      gateway.get<ListRequest>(PtaSchedulePath.coWorkers, request => {
        const [{ company, query }, user] = [request, userOf(request, 'PTA')];
        // The crew includes the user, who is the only one whose reasons for absence are shown
        // here.
        return ptaPage(
          dayByDay(company, crewOf(company, user), daysOf(query), person => person === user),
          query,
        );
      });

      gateway.get<ListRequest>(PtaSchedulePath.team, request => {
        const { company, query } = request;
        // A team is identified by the eeid of its manager; without teamId, all of the people stay
        // in.
        const team = teamOf(request, 'PTA').filter(({ managerEeid }) => !query.teamId || managerEeid === query.teamId);
        return ptaPage(
          dayByDay(company, team, daysOf(query), () => true),
          query,
        );
      });

      gateway.get(PtaSchedulePath.teams, request => {
        // The set leaves one entry for each manager, however many of the people report to them.
        const leads = new Set(teamOf(request, 'PTA').map(person => managerOf(request.company, person)!));
        return { entities: [...leads].map(ptaTeamLedBy) };
      });

      gateway.post<{ Params: { id: string } }>(PtaSchedulePath.claim, request => {
        const [{ company }, user] = [request, userOf(request, 'PTA')];
        // Searches the shifts that are open now, so one that was claimed or has begun since the
        // list was shown isn't found.
        const shift = openShiftsFor(company, user).find(({ id }) => id === Number(request.params.id));
        if (!shift) return refused('This shift is no longer open.');
        if (isAway(user, shift.day)) return refused('You have time off on that day.');
        const { shifts } = workingTimeOf(user);
        if (shifts.some(own => overlap(own, shift))) return refused('You already work at that time.');

        // The shift at hand is a copy, so the original is found by its id. There is a manager,
        // because openShiftsFor returns nothing without one.
        const billboard = billboardOf(managerOf(company, user)!);
        billboard.splice(
          billboard.findIndex(({ id }) => id === shift.id),
          1,
        );
        // The copy already carries the person's own labor.
        shifts.push(shift);
        return { messages: [] };
      });

      gateway.get(PtaSchedulePath.calendarLink, (request): PtaCalendarLink => {
        const key = calendarKeyOf(userOf(request, 'PTA'));
        // Drops the query and appends the key to the path of this request, which gives the address
        // of the public route below.
        return { url: `${request.protocol}://${request.host}${request.originalUrl.split('?')[0]}/${key}` };
      });

      // Calendar apps can't sign in, so the key in the URL is their only authentication.
      gateway.get<{ Params: { key: string } }>(
        `${PtaSchedulePath.calendarLink}/:key`,
        { config: { public: true } },
        ({ company, params }, reply) => {
          const person = company.people.find(one => calendarKeyOf(one) === params.key);
          if (!person) throw notFound('No such calendar.');
          return reply.type('text/calendar').send(calendarOf(person));
        },
      );
    },
  };
};
