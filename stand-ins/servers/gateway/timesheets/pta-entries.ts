/*
 * Applies the changes that the pta app sends to a work day: worked time, premiums, elapsed times,
 * absences and clocks. Each save function checks what was sent, builds the new entries or punches,
 * and changes the day as its last step, so that a refused request leaves the day as it was.
 * Entries live in the lists of the work day, whereas clocks go to the employee's punches in
 * WorkingTime, which other timesheets and clocks share.
 */
import { addDays, dayOf, hourlyPay, type User } from '@stand-ins/records';
import type { PtaNamedRecord } from '@tovira/time/pta/pta-api';
import {
  PTA_CODE_FIELDS,
  type PtaClockEntry,
  type PtaCodeField,
  type PtaDetailRequest,
  type PtaDetailType,
  type PtaElapsedTimeRequest,
  ptaFieldElement,
  type PtaPartialAbsentRequest,
} from '@tovira/time/pta/timesheets/pta-timesheets-api';
import type { PtaTransferType } from '@tovira/time/time-clock/pta/pta-time-clock-api';
import { badRequest, forbidden, notFound } from '../../problem';
import { homeLabor, laborChoice } from '../time/labor';
import { PTA_LOOKUPS, PTA_TRANSACTION_TYPES, ptaDateTime } from '../time/pta-common';
import { LABOR_KINDS, transferTypes } from '../time/pta-time-clock';
import { nextId } from '../time/record-keeping';
import { minutesBetween, type Punch, workingTimeOf } from '../time/working-time';
import { ptaTimesheetElements } from './pta-elements';
import { CODE_LISTS, type Entry, type WorkDay } from './pta-work-days';

/** Hourly rate, unless a manager sets another one. */
const PREMIUM_RATE = 1.5;

type SentEntry = { minutes: number; rate?: number | null } & Partial<
  Record<PtaCodeField, string | PtaNamedRecord | null>
>;

/** Converts a text with the company's local time, written as UTC, to an instant. */
function instantIn({ day }: WorkDay, time: unknown, latestDay = 1): Date {
  // Without its Z, the text is parsed as local time: "2031-03-04T22:00:00Z" means 22:00 at the
  // company. A text without Z becomes an invalid date, which the next line refuses.
  const instant = new Date(typeof time === 'string' && time.endsWith('Z') ? time.slice(0, -1) : NaN);
  if (Number.isNaN(+instant)) throw badRequest('A time is missing.');
  if (dayOf(instant) < day || dayOf(instant) > addDays(day, latestDay))
    throw badRequest('The time must lie on the work day or on the day after.');
  return instant;
}

/**
 * Returns the name if the company's list has it. Null matches no record and is refused too, so the
 * result is a string.
 */
export function checkCode({ company }: WorkDay, list: keyof typeof PTA_LOOKUPS, name: string | null): string {
  if (!PTA_LOOKUPS[list](company).some(record => record.name === name))
    throw badRequest('Choose a code from the list.');
  return name!;
}

/** Empty fields get the employee's default values. Fields that the user can only view must not change. */
function entryOf(day: WorkDay, user: User, type: PtaDetailType, sent: SentEntry, before?: Entry): Entry {
  const { minutes } = sent;
  if (!Number.isInteger(minutes) || minutes <= 0 || minutes > 48 * 60)
    throw badRequest('The duration must be between a minute and 48 hours.');
  // The app also sends back fields that the user can only view. An unchanged value therefore
  // passes, and the right matters only if the value differs from the usual one.
  const checkRight = (field: string, value: unknown, usual: unknown) => {
    if (value !== usual && ptaTimesheetElements(user)[ptaFieldElement(type, field)] !== 'ACT')
      throw forbidden(`You may not change the ${field}.`);
  };
  const codes = { ...day.homeCodes };
  for (const field of PTA_CODE_FIELDS) {
    const value = sent[field];
    const name = (typeof value === 'string' ? value : value?.name) ?? null;
    const isPremiumCode = type === 'Premiums' && field === 'timecode';
    // An empty field keeps the home code. The code of a premium has no such default, so it goes on
    // to checkCode, which refuses null.
    if (!name && !isPremiumCode) continue;
    // The usual code is the one that the entry had, or the home code for a new entry, which codes
    // still holds at this point.
    checkRight(field, name, (before?.codes ?? codes)[field]);
    codes[field] = checkCode(day, isPremiumCode ? 'premiumCodes' : CODE_LISTS[field], name);
  }
  // A rate that a manager has set survives an edit as long as the job stays the same. With another
  // job, the default rate is the usual one again.
  const rateBefore = before?.codes.job === codes.job ? before.rate : undefined;
  const usualRate = rateBefore ?? (type === 'Premiums' ? PREMIUM_RATE : hourlyPay(day.person));
  const rate = sent.rate ?? usualRate;
  // Written as a negation so that NaN is refused as well. Zero is allowed.
  if (!(rate >= 0)) throw badRequest('The rate cannot be negative.');
  checkRight('rate', rate, usualRate);
  // The id of a primary entry is null and must stay so, which `??` would not do.
  return { id: before ? before.id : nextId(), minutes, rate, codes, comments: before?.comments };
}

function put(entries: Entry[], entry: Entry, before?: Entry): void {
  // Replaces the old entry in its place. Without one, the index is the list's length, where splice
  // has nothing to remove and appends.
  entries.splice(before ? entries.indexOf(before) : entries.length, 1, entry);
}

function checkOverlap(day: WorkDay, { start, end }: Entry, before?: Entry): void {
  // Times that merely touch don't overlap: 08:00 to 12:00 and 12:00 to 13:00 can both stand.
  // Entries without times are passed over, as is the entry that is being replaced.
  if (day.workDetails.some(other => other !== before && other.start && other.start < end! && start! < other.end!))
    throw badRequest('This time overlaps time that is already on the day.');
}

export function entryWithId(day: WorkDay, type: PtaDetailType, id: number | null): Entry {
  // The type comes from the request, so hasOwn keeps inherited names such as "constructor" from
  // being taken for a list. An id of null finds the primary elapsed time.
  const entry = Object.hasOwn(day.entries, type) && day.entries[type].find(entry => entry.id === id);
  if (!entry) throw notFound('No such entry.');
  return entry;
}

export function saveDetail(day: WorkDay, user: User, sent: PtaDetailRequest): void {
  const type = sent.entryType;
  if (type !== 'WorkDetails' && type !== 'Premiums') throw badRequest('No such kind of entry.');
  const before = sent.id === null ? undefined : entryWithId(day, type, sent.id);
  const entry = entryOf(day, user, type, sent, before);
  // An entry that was saved without times, such as an absence for what was left of the day, can be
  // edited without giving it any.
  const isRestOfShift = before && !before.start && !sent.startTime;
  if (type === 'WorkDetails' && !isRestOfShift) {
    entry.start = instantIn(day, sent.startTime);
    // An entry may begin on the day after the work day and last 48 hours, so its end can lie three
    // days after the work day.
    entry.end = instantIn(day, sent.endTime, 3);
    if (entry.end <= entry.start) throw badRequest('The end must lie after the start.');
    checkOverlap(day, entry, before);
  }
  put(day.entries[type], entry, before);
}

/**
 * A day's first entry is its primary one and has no id. When the app adds a second entry, it sends both, and the first
 * one gets an id.
 */
export function saveElapsedTimes(day: WorkDay, user: User, sent: PtaElapsedTimeRequest['elapsedtimes']): void {
  // A copy, so that an error in a later item doesn't leave the earlier ones saved. It holds the
  // same entry objects, by which put finds the one to replace.
  const entries = [...day.entries.ElapsedDetails];
  const primary = entries.find(({ id }) => id === null);
  sent.forEach((one, index) => {
    // Without an id, the first item stands for the primary entry, and any other item is new. Once
    // there are two entries, none is primary, so a single item without an id is added.
    const before = one.ovrId ? entryWithId(day, 'ElapsedDetails', one.ovrId) : index === 0 ? primary : undefined;
    const entry = entryOf(day, user, 'ElapsedDetails', one, before);
    put(entries, entries.length ? entry : { ...entry, id: null }, before);
  });
  day.entries.ElapsedDetails =
    entries.length > 1 ? entries.map(entry => ({ ...entry, id: entry.id ?? nextId() })) : entries;
}

/** The local time in a zone at an instant, written as UTC. Defaults to the company's time zone. */
function wallClockIn(timeZone: string | undefined, instant: number): string {
  try {
    // The Swedish format is "2031-03-04 22:00:00".
    return `${new Date(instant).toLocaleString('sv-SE', { timeZone }).replace(' ', 'T')}Z`;
  } catch {
    throw badRequest('No such time zone.');
  }
}

/** The absence has the local times that the sender's device, in `timeZone`, has displayed. */
export function addAbsence(
  day: WorkDay,
  { timecodeName, startTime, endTime, comments }: PtaPartialAbsentRequest,
  timeZone?: string,
): void {
  const codes = { ...day.homeCodes, timecode: checkCode(day, 'absenceCodes', timecodeName) };
  // Without times, the absence takes the minutes that the work details leave of the day.
  const entry: Entry = { id: nextId(), minutes: day.minutesLeft(day.workDetails), codes, comments };
  if (startTime !== null || endTime !== null) {
    if (!startTime || !endTime) throw badRequest('Give both times or none.');
    entry.start = instantIn(day, wallClockIn(timeZone, startTime));
    entry.end = instantIn(day, wallClockIn(timeZone, endTime));
    entry.minutes = minutesBetween(entry.start, entry.end);
    checkOverlap(day, entry);
  }
  // Also refuses an end before the start, which gives negative minutes.
  if (!(entry.minutes > 0)) throw badRequest('There is no time left for this absence.');
  day.entries.WorkDetails.push(entry);
}

/** The list replaces the day's punches. Clocks have no id: one with a punch's time is that punch. */
export function saveClocks(day: WorkDay, clocks: PtaClockEntry[]): void {
  const held = day.punches;
  const unmatched = [...held];
  // Sorted by time, because each punch passes its labor codes on to the next one.
  const timed = clocks
    .map(clock => ({ ...clock, at: instantIn(day, clock.time) }))
    .sort((one, other) => +one.at - +other.at);
  let labor = homeLabor(day.person);
  const saved = timed.map(({ type, data, time, at, location }) => {
    if (!PTA_TRANSACTION_TYPES.some(({ name }) => name === type?.name)) throw badRequest('No such type of clock.');
    const laborKind = LABOR_KINDS[type.name as PtaTransferType];
    if (laborKind && !laborChoice(day.company, laborKind, data ?? undefined))
      throw badRequest('Choose a code from the list.');
    // Clocking on returns to the home codes, and a transfer replaces one code and keeps the
    // others. The clock off after a transfer to a project thus still carries that project.
    labor = type.name === 'ON' ? homeLabor(day.person) : { ...labor, ...(laborKind && { [laborKind]: data }) };
    const position = unmatched.findIndex(punch => ptaDateTime(punch.at) === time);
    // A matched punch leaves the list, so two clocks with the same time can't both become the same
    // punch.
    const [before] = position < 0 ? [] : unmatched.splice(position, 1);
    // A clock whose time was changed matches no punch and becomes a new, manual one. The location
    // sent only decides whether the stored position is kept; its coordinates are not used.
    const punch: Punch = {
      id: before?.id ?? nextId(),
      kind: laborKind ? 'transfer' : type.name === 'ON' ? 'in' : 'out',
      at: before?.at ?? at,
      day: day.day,
      labor,
      source: before?.source ?? 'manual',
      position: location ? before?.position : undefined,
    };
    // The punch's kind says no more than 'transfer', so the pta type is remembered separately for
    // the new object.
    if (laborKind) transferTypes.set(punch, type.name);
    return punch;
  });
  const { punches } = workingTimeOf(day.person);
  // Changes the shared list in place, since others hold the same array. Punches that don't belong
  // to this day stay.
  punches.splice(0, Infinity, ...punches.filter(punch => !held.includes(punch)), ...saved);
}
