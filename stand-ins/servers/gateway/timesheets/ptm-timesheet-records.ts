/*
 * Turns an employee's time card into the full timesheet of a pay period or a short summary for the
 * team view. Both take the card's lines for the whole period around a day, then filter and add
 * them up. The lines carry exact hours, and rounding to hundredths happens only here, after
 * adding.
 */
import { type Company, type Day, daysFrom, fullName, payPeriodOf, type Person } from '@stand-ins/records';
import {
  type PtmAttestationDetail,
  PtmAttestationState,
  type PtmDayPart,
  type PtmTeamSummary,
  type PtmTimesheetAnswer,
  type PtmTimesheetGroup,
  type PtmTimesheetSettings,
} from '@tovira/time/ptm/timesheets/ptm-timesheets-api';
import { type Labor, laborChoice } from '../time/labor';
import { PTM_GROUPS, ptmEmpId, ptmGroupsOf } from '../time/ptm-common';
import { withOffset } from '../time/working-time';
import { hundredths, type Line, PAY_CODES, type TimeCard, timeCardOf } from './ptm-time-card';

/**
 * The type of one element of a day's entries. Both lists are optional in the answer, so undefined
 * has to be removed at each level.
 */
type EntryAnswer = NonNullable<NonNullable<PtmTimesheetAnswer['days']>[number]['entries']>[number];

const ATTESTATION =
  'I confirm that this timesheet shows all the hours that I worked in this period, and no others. I was free to take ' +
  'the meals and breaks to which I am entitled, and nobody asked me to work off the clock or to change my punches. ' +
  'If any of this is not so, I disagree and say why below; this has no effect on my pay for the hours shown.';

/**
 * Adds first and rounds last: six entries of 10 minutes make 1 hour, while six times the rounded
 * 0.17 would make 1.02. Missing values count as zero.
 */
const sum = (lines: Line[], hoursOf: (line: Line) => number | undefined) =>
  hundredths(lines.reduce((total, line) => total + (hoursOf(line) ?? 0), 0));
/**
 * Keeps undefined, so an entry without overtime shows no value instead of zero.
 */
const rounded = (hours: number | undefined) => (hours === undefined ? undefined : hundredths(hours));
const regularOf = (lines: Line[]) => sum(lines, ({ regular }) => regular);
/**
 * Index 0 is overtime and 1 is double time, in the order of the labels in settingsOf.
 */
const overtimeOf = (lines: Line[], index: number) => sum(lines, ({ overtime }) => overtime[index]);

/** Hourly employees enter start and end times; salaried employees may also enter just the number of hours. */
export function settingsOf({ country }: Company, { payBasis }: Person): PtmTimesheetSettings {
  // timesheetOf reads timesheetView back to decide whether entries state their kind. The isOffered
  // mark only selects the pay codes and is removed from the answer.
  return {
    timesheetView: payBasis === 'hourly' ? 'DETAIL' : 'BOTH',
    hasTimesheetEditFlag: true,
    detail: { allowEdit: true },
    ...(payBasis === 'salaried' && { hourly: { allowEdit: true, allowCalcOr: true } }),
    paycodes: Object.values(PAY_CODES).flatMap(({ isOffered, ...payCode }) => (isOffered ? [payCode] : [])),
    reasonCodes: [
      { reasonCode: 'FORGOT', description: 'Forgot to punch' },
      { reasonCode: 'CLOCK', description: 'Clock out of order' },
      { reasonCode: 'OFFSITE', description: 'Worked off site' },
    ],
    overtime: ['Overtime', 'Double time'],
    quantityCaption: 'Pieces',
    currencySymbol: country === 'GBR' ? '£' : '$',
  };
}

export function optionsOf(company: Company, labor: Labor): PtmDayPart['groups'] {
  return Object.fromEntries(
    PTM_GROUPS.flatMap(({ groupId, kind }) => {
      // A kind for which the labor has no matching choice is left out, so the result may lack some
      // group ids.
      const choice = laborChoice(company, kind, labor[kind]);
      return choice ? [[groupId, { id: choice.id, code: choice.code, description: choice.name }]] : [];
    }),
  );
}

/** Hours without times are assigned only to a project. */
function groupsOf(company: Company, person: Person): PtmTimesheetGroup[] {
  // A project group is listed twice, once for each type of entry; the others appear only for
  // entries with times. The default is null if its id isn't among the options.
  return ptmGroupsOf(company, person).flatMap(({ groupId, groupName, defaultOptionId, options }) => {
    const defaultGroup = options.find(({ id }) => id === defaultOptionId) ?? null;
    const types = groupName === 'Project' ? (['DETAIL', 'HOURLY'] as const) : (['DETAIL'] as const);
    return types.map(groupType => ({ groupType, groupNumber: groupId, groupName, defaultGroup, options }));
  });
}

/** Only a timesheet with both kinds of entries says which kind each is. */
function dayPartOf(company: Company, card: TimeCard, line: Line, hasBothKinds: boolean): EntryAnswer {
  const { id, kind, labor, span, duration, amount, quantity, regular, overtime } = line;
  // Each time code used in a line needs an entry in PAY_CODES, or reading its id below fails.
  const payCode = PAY_CODES[labor.timeCode];
  return {
    id,
    ...(hasBothKinds && { kind }),
    payCodeId: payCode.id,
    payCodeDescription: payCode.description,
    timeIn: span && withOffset(span.from.at),
    timeOut: span?.to && withOffset(span.to.at),
    isMissingPunch: card.isMissingPunch(line),
    duration,
    dayRegHours: hundredths(regular),
    dayOvertime0: rounded(overtime[0]),
    dayOvertime1: rounded(overtime[1]),
    amount,
    quantityGoods: quantity,
    groups: optionsOf(company, labor),
    ...card.remarks.get(id),
  };
}

/**
 * A premium of half an hour for more than six hours without a meal, and of a quarter of an hour for a day of more than
 * ten hours.
 */
function attestationOf(card: TimeCard, day: Day, lines: Line[]): PtmAttestationDetail {
  const { answer, isChangedSinceAnswer } = card.stateOn(day);
  const { REQUIRED, AGREED, DISAGREED, CHANGED_SINCE } = PtmAttestationState;
  // Only punched time counts here; entered hours and absences have no span and add nothing.
  const minutesOn = (day: Day) => sum(lines, line => (line.day === day ? line.span?.minutes : 0));
  // A change since the answer takes precedence over what the answer was. Both limits are
  // exclusive: a stretch of exactly 360 minutes earns nothing. Two stretches of 330 minutes on one
  // day earn no meal premium, but their 660 minutes earn a quarter of an hour for breaks.
  return {
    state: !answer ? REQUIRED : isChangedSinceAnswer ? CHANGED_SINCE : answer.agree ? AGREED : DISAGREED,
    message: ATTESTATION,
    mealPremiumSummary: lines.filter(({ span }) => span && span.minutes > 360).length / 2,
    breakPremiumSummary: [...new Set(lines.map(line => line.day))].filter(day => minutesOn(day) > 600).length / 4,
    answer,
  };
}

export function timesheetOf(company: Company, person: Person, day: Day, isOwn: boolean): PtmTimesheetAnswer {
  const card = timeCardOf(person);
  const { start, end } = payPeriodOf(day);
  // The period's totals and the days below share this one list, so the weekly overtime split is
  // the same in both. The totals add the exact hours, not the rounded totals of the days.
  const lines = card.linesAround(day);
  const settings = settingsOf(company, person);
  const hasBothKinds = settings.timesheetView === 'BOTH';
  return {
    empId: ptmEmpId(person),
    employeeName: fullName(person),
    start,
    end,
    statusId: card.stateOn(day).statusId,
    totalRegHours: regularOf(lines),
    totalOvertime1: overtimeOf(lines, 0),
    totalOvertime2: overtimeOf(lines, 1),
    days: daysFrom(start, end).map(date => {
      // Days without entries stay in the answer, with totals of zero and an empty list.
      const ofDay = lines.filter(line => line.day === date);
      return {
        date,
        totalDayRegHours: regularOf(ofDay),
        totalDayOvertime1: overtimeOf(ofDay, 0),
        totalDayOvertime2: overtimeOf(ofDay, 1),
        entries: ofDay.map(line => dayPartOf(company, card, line, hasBothKinds)),
      };
    }),
    attestationDetail: card.mustAttest ? attestationOf(card, day, lines) : undefined,
    settings,
    [isOwn ? 'employeeGroups' : 'managerGroups']: groupsOf(company, person),
  };
}

export function summaryOf(person: Person, day: Day): PtmTeamSummary {
  const card = timeCardOf(person);
  // Covers the whole pay period around the day, not just the day itself.
  const lines = card.linesAround(day);
  return {
    empId: ptmEmpId(person),
    employeeName: fullName(person),
    currentDate: day,
    statusId: card.stateOn(day).statusId,
    hasMissingPunch: lines.some(line => card.isMissingPunch(line)),
    lines: Object.entries(PAY_CODES).flatMap(([timeCode, { description: payCode }]) => {
      // Rows follow the order of PAY_CODES, and those with zero hours are dropped. The two kinds
      // of overtime are rounded again after adding, because a sum such as 0.1 + 0.2 isn't exact.
      const own = lines.filter(({ labor }) => labor.timeCode === timeCode);
      return [
        { payCode, type: 'reg', hours: regularOf(own) },
        { payCode, type: 'ot', hours: hundredths(overtimeOf(own, 0) + overtimeOf(own, 1)) },
      ].filter(({ hours }) => hours);
    }),
  };
}
