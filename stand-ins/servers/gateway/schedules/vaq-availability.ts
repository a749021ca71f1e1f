/*
 * Serves an employee's stated weekly availability over the gateway and answers, for the schedule
 * code, whether a person can work on a day. Both sides read the same per-person list from
 * `statedBy`. The routes narrow it to the caller's company with `ownOf`, while `isAvailableOn`
 * weighs every entry of the person. New and changed entries pass through `checked` before they are
 * stored, and `isAvailableOn` relies on the weekday order enforced there.
 */
import { addDays, type Day, isDay, type Person, today, weekday } from '@stand-ins/records';
import {
  type VaqAvailability,
  type VaqAvailabilityConfiguration,
  type VaqAvailabilityRequest,
  VaqSchedulePath as Path,
} from '@tovira/time/vaq/schedule/vaq-schedule-api';
import { badRequest, forbidden, notFound } from '../../problem';
import type { MakeGatewayArea } from '../area';
import { nextId, recordOf } from '../time/record-keeping';
import { vaqCompanyId } from '../time/vaq-common';
import type { Route, ScheduleCaller } from './vaq-schedule-access';

/** Without `coId`, it applies to the home company. */
type Stated = VaqAvailabilityRequest & { id: string; coId?: string };

const LOCK_DAYS = 2;
/**
 * Fixed width and no zone offset, so comparing two such strings as text also compares them in
 * time.
 */
const LOCAL_TIME = /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d\.\d{4}$/;

/**
 * Days after `lastDay` get an empty list, which means not available: `pattern(5, '05:00',
 * '15:00')` opens days 1 to 5 and leaves 6 and 7 empty.
 */
function pattern(lastDay: number, start: string, end: string) {
  const details = [{ startTime: `2000-06-14T${start}:00.0000`, endTime: `2000-06-14T${end}:00.0000`, preferred: true }];
  return [1, 2, 3, 4, 5, 6, 7].map(dayOfTheWeek => ({
    week: 0,
    dayOfTheWeek,
    details: dayOfTheWeek <= lastDay ? details : [],
  }));
}

/**
 * The routes push to the returned array and edit its entries, so they count on getting the same
 * list for a person each time. The two initial entries don't overlap: the older ends 91 days ago,
 * the newer starts 90 days ago.
 */
const statedBy = recordOf((person): Stated[] =>
  person.isNewHire || !person.account || person.payBasis !== 'hourly'
    ? []
    : [
        {
          id: String(nextId()),
          name: 'Regular hours',
          validFrom: addDays(today(), -90),
          validTo: null,
          days: pattern(6, '05:00', '19:00'),
        },
        {
          id: String(nextId()),
          name: 'Evening course',
          validFrom: addDays(today(), -200),
          validTo: addDays(today(), -91),
          days: pattern(5, '05:00', '15:00'),
        },
      ],
);

/** The latest availability that applies on this day. People without one are always available. */
export function isAvailableOn(person: Person, day: Day): boolean {
  // A missing bound falls back to `day` itself, so that side is open. Both bounds are inclusive.
  const holding = statedBy(person).filter(
    ({ validFrom, validTo }) => (validFrom ?? day) <= day && day <= (validTo ?? day),
  );
  // An open start sorts first as an empty string, so an entry with a start date wins over it. With
  // equal starts, the one added later wins.
  const latest = holding.sort((one, other) => (one.validFrom ?? '').localeCompare(other.validFrom ?? '')).at(-1);
  return !latest || latest.days[weekday(day) - 1].details.length > 0;
}

/** Salaried employees don't set their availability, and drivers' tours are planned some days in advance. */
function configurationOf({ payBasis, department }: Person): VaqAvailabilityConfiguration {
  // For hourly staff the flag is left out rather than set to true, which is why `checked` compares
  // it with `false`.
  return {
    ...(payBasis !== 'hourly' && { availabilityEnabled: false }),
    lockAvailabilityEnabled: department === 'Distribution',
    lockAvailabilityBeforeDays: LOCK_DAYS,
  };
}

function ownOf(request: ScheduleCaller): Stated[] {
  const coId = vaqCompanyId(request);
  return statedBy(request.user).filter(stated => (stated.coId ?? request.company.coid) === coId);
}

/**
 * Returns just the four editable fields, so a body can't overwrite an entry's `id` or `coId`.
 */
function checked(
  user: Person,
  body: Partial<VaqAvailabilityRequest> | undefined,
  before?: Stated,
): VaqAvailabilityRequest {
  const { availabilityEnabled, lockAvailabilityEnabled } = configurationOf(user);
  if (availabilityEnabled === false) throw forbidden('Availability is not turned on for you.');
  const { name, validFrom = null, validTo = null, days } = body ?? {};
  if (!name?.trim()) throw badRequest('The description is missing.');
  if ([validFrom, validTo].some(date => date !== null && !isDay(date)) || (validFrom && validTo && validTo < validFrom))
    throw badRequest('The dates are wrong.');
  // Accepts a day earlier, for devices in time zones west of the company.
  if (
    lockAvailabilityEnabled &&
    validFrom !== before?.validFrom &&
    (validFrom ?? '') < addDays(today(), LOCK_DAYS - 1)
  ) {
    // With two lock days, the earliest start accepted is tomorrow. An open start counts as too
    // early, but an edit that keeps the previous start passes.
    throw badRequest(`Availability must be stated ${LOCK_DAYS} days ahead.`);
  }
  // Needs days 1 to 7 in order. A day without windows is valid, a window past midnight is not.
  const isWeek =
    days?.length === 7 &&
    days.every(
      ({ dayOfTheWeek, details }, index) =>
        dayOfTheWeek === index + 1 &&
        details.every(
          ({ startTime, endTime }) => LOCAL_TIME.test(startTime) && LOCAL_TIME.test(endTime) && startTime < endTime,
        ),
    );
  if (!isWeek) throw badRequest('The weekdays or their time windows are wrong.');
  return { name, validFrom, validTo, days };
}

export const vaqAvailabilityArea: MakeGatewayArea = () => ({
  routes(gateway) {
    gateway.get(Path.availabilityConfiguration, request => vaqCompanyId(request) && configurationOf(request.user));

    gateway.get(Path.availabilities, (request): VaqAvailability[] =>
      ownOf(request)
        .map(({ id, name, validFrom, validTo, days }) => ({
          id,
          name,
          validFrom: validFrom ?? undefined,
          validTo: validTo ?? undefined,
          days,
        }))
        .sort((one, other) => (other.validFrom ?? '').localeCompare(one.validFrom ?? '')),
    );

    gateway.post<Route<VaqAvailabilityRequest>>(Path.availabilities, request => {
      const stated = { id: String(nextId()), coId: vaqCompanyId(request), ...checked(request.user, request.body) };
      statedBy(request.user).push(stated);
      return { id: stated.id };
    });

    gateway.put<Route<VaqAvailabilityRequest>>(Path.availability, request => {
      const stated = ownOf(request).find(({ id }) => id === request.params['id']);
      if (!stated) throw notFound('No such availability.');
      // Validation runs before the assignment, so a refused body leaves the entry as it was.
      Object.assign(stated, checked(request.user, request.body, stated));
      return { id: stated.id };
    });
  },
});
