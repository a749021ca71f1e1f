/*
 * Answers the requests of the workforce pages that run inside the app: sign-in details, punch
 * setup, time zone, punching, map and timecard export. Handlers that concern a user resolve the
 * session first and then read or change that user's working time. Live and uploaded punches end in
 * the same function, which works out their direction, and punches sent as data share one
 * converter. The ids of uploaded punches stay in memory to recognise repeats.
 */
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { messagingAddress, type User } from '@stand-ins/records';
import { WORKPLACE, isInsideFence, type Position } from '@stand-ins/records/workplace';
import {
  FramePath,
  type PzrOffsetTransition,
  type PzrPunch,
  type PzrPunchSetup,
  type PzrSignInAnswer,
  type PzrTimeZone,
  type PzrUploadAnswer,
  type PzrUploadedPunch,
} from '@tovira/time/workforce/workforce-frame-api';
import { laborChoices } from './gateway/time/labor';
import { COMPANY_ZONE, type Punch, wallClock, workingTimeOf } from './gateway/time/working-time';
import { page } from './pages';
import { makePdf } from './pdf';
import { frameScript } from './workforce-frame-script';
import { describePunch } from './workforce-pages';
import type { WorkforceSession } from './workforce-sessions';

const HOUR = 3_600_000;
const PERMISSIONS = ['EMPLOYEE_OFFLINE_MOBILE_PUNCH', 'TS_CANCEL_MEAL_DEDUCTS', 'EMPLOYEE_LOCATION_RECORD_DATA'];
const PUNCHES_SCHEMA = {
  type: 'object',
  required: ['punches'],
  properties: { punches: { type: 'array', items: { type: 'object', required: ['id', 'punchDtm', 'isClockTrusted'] } } },
};

/**
 * getTimezoneOffset counts the minutes behind UTC, so the sign is turned: -120 in a zone two hours
 * ahead gives 7200 seconds. In UTC the negation yields -0, which the fallback makes a plain 0.
 */
const offsetAt = (time: number) => ({ totalSeconds: -new Date(time).getTimezoneOffset() * 60 || 0 });

/** The daylight-saving changes in the last 60 days. */
function recentTransitions(): PzrOffsetTransition[] {
  const thisHour = Date.now() - (Date.now() % HOUR);
  // Probes 1,440 whole hours, oldest first, and keeps an hour whose offset differs from that of
  // the hour before. If the clock goes forward at 01:00 UTC, the 01:00 probe is kept with, say,
  // 3600 before and 7200 after.
  return Array.from({ length: 60 * 24 }, (_, index) => thisHour - index * HOUR)
    .reverse()
    .filter(time => offsetAt(time).totalSeconds !== offsetAt(time - HOUR).totalSeconds)
    .map(time => {
      const at = new Date(time).toISOString().slice(0, 19);
      return {
        dateTimeBefore: at,
        dateTimeAfter: at,
        offsetBefore: offsetAt(time - HOUR),
        offsetAfter: offsetAt(time),
      };
    });
}

/**
 * Spreading undefined or false adds nothing, so a punch without a position has no geoLocation, and
 * one outside the fence has no knownPlace.
 */
const asPzrPunch = ({ at, labor, position }: Punch): PzrPunch => ({
  punchDtm: wallClock(at),
  timeZone: { name: COMPANY_ZONE },
  transferString: labor.location,
  ...(position && {
    geoLocation: { geoLocationData: { ...position, ...(isInsideFence(position) && { knownPlace: WORKPLACE.name }) } },
  }),
});

/** Punches in this product have no direction: it depends on the previous punch. */
function punch(user: User, at: Date, position?: Position, location?: string): void {
  const time = workingTimeOf(user);
  // Takes the latest punch at or before the given time, not the last one recorded, so an offline
  // punch that arrives late is judged by its own moment. The filter makes a new array, which keeps
  // the sort from reordering the user's punches.
  const before = time.punches
    .filter(other => other.at <= at)
    .sort((one, other) => +one.at - +other.at)
    .at(-1);
  // After no punch or an 'out' this is an 'in', even with a location. Otherwise a location makes
  // it a 'transfer' and none an 'out': 9:00 without, 11:00 with and 17:00 without a location give
  // in, transfer, out.
  const kind = !before || before.kind === 'out' ? 'in' : location ? 'transfer' : 'out';
  time.punch(kind, { at, position, labor: location ? { location } : {} });
}

/** The requests that the embedded pages send to their server, for themselves and for the app. */
export function frameRoutes(
  app: FastifyInstance,
  sessionOf: (request: FastifyRequest) => WorkforceSession,
  origin: () => string,
): void {
  const received = new Set<string>();

  app.get(FramePath.session, (_request, reply) => reply.type('text/html').send(page('', frameScript('handlerReady'))));

  app.get(FramePath.startup, (request): PzrSignInAnswer => {
    const { company, user } = sessionOf(request);
    return {
      userName: user.account.userName,
      serverTime: Date.now(),
      userDetails: { userId: Number(user.eeid), firstName: user.firstName, lastName: user.lastName },
      logonProfile: {
        configuredForMobileExtendedAuthentication: false,
        localAuthenticationTypeForPunch: null,
      },
      facps: { permissions: PERMISSIONS.map(name => ({ name, actions: [user.isNewHire ? 'DISALLOWED' : 'ALLOWED'] })) },
      ...(company.products.includes('vocora') && {
        communicationsConfig: { tenantId: company.id, vanityUrl: messagingAddress(company, origin()) },
      }),
    };
  });

  app.get(FramePath.punchSetup, (request): PzrPunchSetup => {
    const { company, user } = sessionOf(request);
    const { lastPunch } = workingTimeOf(user);
    return {
      lastPunch: lastPunch ? asPzrPunch(lastPunch) : null,
      lastPunchTime: lastPunch?.at.getTime() ?? null,
      transfers: laborChoices(company, 'location').map(({ code, name }) => ({
        transferString: code,
        displayName: name,
      })),
    };
  });

  app.get(FramePath.timeZone, (request): PzrTimeZone => {
    sessionOf(request);
    const serverTime = Date.now();
    return { serverTime, offsetSeconds: offsetAt(serverTime).totalSeconds, transitions: recentTransitions() };
  });

  app.post<{ Body: { punches: PzrUploadedPunch[] } }>(
    FramePath.offlinePunches,
    { schema: { body: PUNCHES_SCHEMA } },
    (request): PzrUploadAnswer => {
      const { user } = sessionOf(request);
      const { punches } = request.body;
      // An unreadable time parses to NaN and is dropped like a punch from an untrusted clock.
      // Upper case lets timestamps with a small t or z parse as well.
      const taken = punches.filter(
        ({ isClockTrusted, punchDtm }) => isClockTrusted && Date.parse(punchDtm.toUpperCase()),
      );
      for (const { id, punchDtm, location, transferString } of taken) {
        // The key includes the user, since two users may send the same id. A repeated punch is
        // skipped but still counts as taken, so sending a list again causes no error.
        if (received.has(`${user.eeid} ${id}`)) continue;
        received.add(`${user.eeid} ${id}`);
        const position = location && 'latitude' in location ? location : undefined;
        punch(user, new Date(punchDtm.toUpperCase()), position, transferString);
      }
      // One dropped punch sets the error for the whole upload, though the others are recorded: of
      // three with one untrusted, two are stored and the error code is returned.
      return taken.length < punches.length ? { offlineSyncResult: { errorCode: 'UNTRUSTED_CLOCK' } } : {};
    },
  );

  app.post<{ Body: { location?: Position } }>('/embedded/punch', request => {
    punch(sessionOf(request).user, new Date(), request.body.location);
    return { punched: true };
  });

  app.get('/embedded/map', request => ({
    type: 'knownplaces',
    mapData: {
      knownPlaces: [WORKPLACE],
      punches: workingTimeOf(sessionOf(request).user).recentPunches(14).map(asPzrPunch),
    },
  }));

  app.get('/embedded/export', async request => {
    const { user } = sessionOf(request);
    const paragraphs = workingTimeOf(user)
      .recentPunches(14)
      .map(punch => describePunch(user, punch));
    const pdf = await makePdf({ title: 'Timecard', sections: [{ heading: 'Punches', paragraphs }] });
    const fileName = `/Report Output/Timecard ${wallClock(new Date()).replace('T', ' ')}.pdf`;
    return { fileName, mimeType: 'application/pdf', content: Buffer.from(pdf).toString('base64') };
  });
}
