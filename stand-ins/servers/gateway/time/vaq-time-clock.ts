/*
 * Runs the vaq clock: it tells the app which punches are possible, lists recent ones and records
 * new ones. The last recorded punch decides what may follow, and the same possibleNext serves both
 * the buttons and the check of a new punch, so the two cannot disagree. Labor travels as a map
 * from metric code to choice; vaqLaborMetricMap writes it and laborOfVaqMap reads it back. Each
 * route first resolves the persona with vaqEmployeeFor, which also checks the company header.
 */
import { addDays, type Company, isDay, type Person } from '@stand-ins/records';
import { isInsideFence } from '@stand-ins/records/workplace';
import {
  type VaqNewPunch,
  type VaqPunch,
  type VaqPunchButton,
  type VaqTimeClockData,
  VaqTimeClockPath,
} from '@tovira/time/time-clock/vaq/vaq-time-clock-api';
import {
  VAQ_LABOR_METRICS_PATH,
  type VaqLaborMetricData,
  type VaqLaborMetricMap,
} from '@tovira/time/vaq/labor-metrics/labor-metrics-api';
import { badRequest, forbidden } from '../../problem';
import type { MakeGatewayArea } from '../area';
import { homeLabor, type Labor, laborChoice, type LaborChoice, laborChoices, type LaborKind } from './labor';
import { pageOf } from './record-keeping';
import { vaqChoice, vaqEmployeeFor, vaqRefusal } from './vaq-common';
import { COMPANY_ZONE, type Punch, type PunchKind, workingTimeOf } from './working-time';

interface Route {
  Params: { personaId: string };
  Querystring: { date?: string; page?: string; per_page?: string };
  Body: Partial<VaqNewPunch> | undefined;
}

const PUNCHES: Record<PunchKind, VaqPunchButton> = {
  in: { code: 'CHECK_IN', nameKey: 'vaq.ta.domain.punch.type.checkIn' },
  out: { code: 'CHECK_OUT', nameKey: 'vaq.ta.domain.punch.type.checkOut' },
  'meal-start': { code: 'MEAL_START', nameKey: 'vaq.ta.domain.punch.type.mealStart' },
  'meal-end': { code: 'MEAL_END', nameKey: 'vaq.ta.domain.punch.type.mealEnd' },
  'break-start': { code: 'BREAK_START', nameKey: 'vaq.ta.domain.punch.type.breakStart' },
  'break-end': { code: 'BREAK_END', nameKey: 'vaq.ta.domain.punch.type.breakEnd' },
  transfer: { code: 'TRANSFER', nameKey: 'vaq.ta.domain.punch.type.transfer' },
};

/**
 * Pairs the app's metric codes with the labor fields. Both directions of the conversion and the
 * settings of the clock go through this table, so a new metric starts here.
 */
const METRICS: [code: string, kind: LaborKind][] = [
  ['JOB', 'job'],
  ['LOCATION', 'location'],
  ['PROJECT', 'project'],
];

/**
 * Somebody without any punch counts as clocked out. A meal or break must be ended before anything
 * else, so "out" is not offered after "meal-start". After "in", "meal-end", "break-end" or
 * "transfer", the person is working and gets the four choices at the end.
 */
function possibleNext(person: Person): PunchKind[] {
  const last = workingTimeOf(person).lastPunch?.kind ?? 'out';
  if (last === 'out') return ['in'];
  if (last === 'meal-start') return ['meal-end'];
  return last === 'break-start' ? ['break-end'] : ['out', 'meal-start', 'break-start', 'transfer'];
}

/** Hourly employees must be at the workplace. For salaried employees, the position is only recorded. */
const enforcementOf = ({ payBasis }: Person) => (payBasis === 'hourly' ? 'ACTIVE' : 'PASSIVE');

/** Ids are unique across all metrics. */
const choiceOf = (code: string, choice: LaborChoice) => ({ ...vaqChoice(choice), id: `${code}-${choice.id}` });

export function vaqLaborMetricMap(company: Company, labor: Labor): VaqLaborMetricMap {
  return Object.fromEntries(
    METRICS.flatMap(([code, kind]) => {
      // A labor code without a known choice leaves its metric out of the map, as with a person who
      // has no project.
      const choice = laborChoice(company, kind, labor[kind]);
      return choice ? [[code, choiceOf(code, choice)]] : [];
    }),
  );
}

/**
 * Reads the choice by its code, not by its id, so the prefix that choiceOf puts before the id
 * plays no part.
 */
export function laborOfVaqMap(company: Company, lmMap: VaqLaborMetricMap): Partial<Labor> {
  return Object.fromEntries(
    METRICS.map(([code, kind]) => {
      const given = lmMap[code];
      // Only the project may be absent. Its key is still set, to undefined, so the result names
      // all the metrics.
      if (!given && kind === 'project') return [kind, undefined];
      const choice = typeof given === 'object' && 'code' in given && laborChoice(company, kind, given.code);
      if (!choice) throw badRequest(`The labor metric ${code} is missing or unknown.`);
      return [kind, choice.code];
    }),
  );
}

/**
 * Spreading false or undefined adds nothing, so the optional fields are absent rather than empty.
 * The labor map is filled for transfers alone. A position outside the fence adds a warning, which
 * a salaried employee can get because their punch is not refused for it.
 */
export function vaqPunch(company: Company, { id, kind, at, labor, position, source }: Punch): VaqPunch {
  return {
    id: String(id),
    timestamp: at.toISOString(),
    type: PUNCHES[kind].code,
    timeZone: COMPANY_ZONE,
    ...(source === 'manual' && { timestampUser: at.toISOString(), manuallyCreated: true }),
    ...position,
    lmMap: kind === 'transfer' ? vaqLaborMetricMap(company, labor) : {},
    ...(position && !isInsideFence(position) && { geofenceViolation: 'WARNING' }),
  };
}

/** The vaq clock, and the labor metrics of a transfer. */
export const vaqTimeClockArea: MakeGatewayArea = () => ({
  routes(gateway) {
    gateway.get<Route>(VaqTimeClockPath.timeClock, (request): VaqTimeClockData => {
      const person = vaqEmployeeFor(request, request.params.personaId);
      const { isClockedIn, lastPunch } = workingTimeOf(person);
      // Transfer is no button: it is taken out of the list and reported as allowTransfer. After
      // "in", the app thus gets three buttons and a transfer.
      const next = possibleNext(person);
      return {
        timeClockConfigGroup: {
          punchButtons: next.filter(kind => kind !== 'transfer').map(kind => PUNCHES[kind]),
          allowTransfer: next.includes('transfer'),
        },
        timesheetConfigGroup: {
          laborMetricDisplayType: 'DESCRIPTION',
          laborMetricSettings: METRICS.map(([code, kind]) => ({
            laborMetric: { code, nameKey: kind, valueTypeNameKey: 'domain.laborMetric.valueType.choice' },
            required: kind !== 'project',
          })),
        },
        geofence: { geofenceEnforcement: enforcementOf(person) },
        lmMap: vaqLaborMetricMap(request.company, isClockedIn ? lastPunch!.labor : homeLabor(person)),
      };
    });

    // The first location has all projects, and each further location has one project fewer.
    gateway.get<Route>(VAQ_LABOR_METRICS_PATH, (request): VaqLaborMetricData => {
      vaqEmployeeFor(request, request.params.personaId);
      const choices = Object.fromEntries(
        METRICS.map(([code, kind]) => [
          code,
          laborChoices(request.company, kind).map(choice => choiceOf(code, choice)),
        ]),
      );
      // With three projects, the second location offers the last two and the third only the last.
      // A fourth location would have an empty list.
      const sites = choices['LOCATION'].map((location, index) => ({
        lmCode: 'LOCATION',
        laborMetricChoice: location,
        cascadeDetails: choices['PROJECT']
          .slice(index)
          .map(laborMetricChoice => ({ lmCode: 'PROJECT', laborMetricChoice })),
      }));
      return { choices, cascades: [{ id: 'sites', levels: ['LOCATION', 'PROJECT'] }], cascadeData: { sites } };
    });

    gateway.get<Route>(VaqTimeClockPath.punches, (request): VaqPunch[] => {
      const { date, page, per_page } = request.query;
      const time = workingTimeOf(vaqEmployeeFor(request, request.params.personaId));
      if (!isDay(date)) throw badRequest('The date is missing.');
      // Devices in time zones far to the west are a day behind the company.
      const punches = time.recentPunches(14).filter(({ day }) => day <= addDays(date, 1));
      return pageOf(punches, page, per_page).items.map(punch => vaqPunch(request.company, punch));
    });

    gateway.post<Route>(VaqTimeClockPath.punches, (request, reply) => {
      const person = vaqEmployeeFor(request, request.params.personaId);
      // Managers pass vaqEmployeeFor for their reports, so this extra check keeps punching to the
      // user's own persona.
      if (person.eeid !== request.user.eeid) throw forbidden('You cannot punch for somebody else.');
      const { type, timestamp, latitude, longitude, lmMap } = request.body ?? {};
      // An empty labor map is enough for a punch that is no transfer. The timestamp must be
      // present, but it is not handed on to punch().
      if (!timestamp || !lmMap) throw badRequest('The punch is incomplete.');
      // An unknown type and a known one at the wrong moment end in the same refusal, for example
      // MEAL_END while no meal is running.
      const kind = possibleNext(person).find(kind => PUNCHES[kind].code === type);
      if (!kind) return vaqRefusal(reply, 'error.punch.outOfOrder');
      const position =
        typeof latitude === 'number' && typeof longitude === 'number' ? { latitude, longitude } : undefined;
      // A missing or half-sent position counts as outside for hourly employees.
      if (enforcementOf(person) === 'ACTIVE' && !(position && isInsideFence(position)))
        return vaqRefusal(reply, 'error.punch.outsideGeofence');
      // Labor is read just for a transfer, and a wrong metric throws before the punch is recorded.
      const labor = kind === 'transfer' ? laborOfVaqMap(request.company, lmMap) : undefined;
      return vaqPunch(request.company, workingTimeOf(person).punch(kind, { position, labor }));
    });
  },
});
