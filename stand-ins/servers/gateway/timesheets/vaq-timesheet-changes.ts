/** Changes to a day's entries and punches. Each adds a line to the history. */
import { addDays, type Company, type Day, dayOf, fullName, type Person } from '@stand-ins/records';
import * as Api from '@tovira/time/vaq/timesheets/vaq-timesheets-api';
import { badRequest, notFound } from '../../problem';
import { nextId } from '../time/record-keeping';
import { laborOfVaqMap, vaqLaborMetricMap, vaqPunch } from '../time/vaq-time-clock';
import { COMPANY_ZONE, minutesBetween, type Punch, type PunchKind, workingTimeOf } from '../time/working-time';
import { homeLabor } from '../time/labor';
import { bookedLabor, codeOf, LABOR_METRICS, TIME_CODE_SETTINGS } from './vaq-setup';
import { laborMapOf, LONGEST_SHIFT, mayChange, type StoredEdit, vaqRecordsOf } from './vaq-timesheet';

/** The user who makes the change, and the timesheet's owner. */
export interface Changer {
  company: Company;
  /**
   * Their rights decide whether a day is open, and their name goes into the history, while the
   * records that change are those of person.
   */
  user: Person;
  person: Person;
}

/** A refusal with a translation key, for which the app has the text. */
export class VaqRefusal extends Error {}

type Fields = Record<string, Api.VaqHistoryValue>;
/**
 * An entry or punch at one moment, reduced to what the history shows. record compares two of them
 * field by field.
 */
interface Snapshot {
  fields: Fields;
  summary: Omit<Api.VaqTimesheetChange['currentEdit'], 'createdTimestamp'>;
}

/**
 * Saving and deleting call this before they write anything. realign asks mayChange itself instead,
 * because it skips closed days and does not fail.
 */
export function requireOpen({ user, person }: Changer, day: Day): void {
  if (!mayChange(user, person, day)) throw new VaqRefusal('error.timesheet.locked');
}

/**
 * The trailing Z is required because Date.parse reads a date and time without a zone as the
 * server's local time, which would shift the entry.
 */
export function instantOfText(text: unknown): Date {
  if (typeof text !== 'string' || !/Z$/.test(text) || Number.isNaN(Date.parse(text)))
    throw badRequest('A time is missing, or not in UTC.');
  return new Date(text);
}

function record({ user, person }: Changer, date: Day, before?: Snapshot, after?: Snapshot): void {
  // The field names of both sides are merged, so a value that appears or disappears is listed as
  // well. Comparing as JSON treats two time code objects with the same content as equal.
  const changedValues = Object.keys({ ...before?.fields, ...after?.fields })
    .map(field => ({ field, oldValue: before?.fields[field], newValue: after?.fields[field] }))
    .filter(({ oldValue, newValue }) => JSON.stringify(oldValue) !== JSON.stringify(newValue));
  // Saving without a difference leaves no line in the history.
  if (!changedValues.length) return;
  vaqRecordsOf(person).history.unshift({
    type: before && after ? 'CHANGED' : after ? 'ADDED' : 'DELETED',
    date,
    updatedBy: fullName(user),
    timeZone: COMPANY_ZONE,
    currentEdit: { ...(after ?? before)!.summary, createdTimestamp: new Date().toISOString() },
    changedValues,
  });
}

/**
 * A metric without a value stays undefined, and drops out in record if it is undefined on both
 * sides.
 */
const laborFields = (values: Fields): Fields =>
  Object.fromEntries(LABOR_METRICS.map(({ code, nameKey }) => [nameKey, values[code]]));

// Entries

function snapshotOfEdit(edit: StoredEdit): Snapshot {
  // Values that do not apply to the kind of entry are undefined here, so a change from a duration
  // to a currency amount records both fields.
  const { startTime, endTime, duration, currency, numeric, timeCode } = edit;
  const { HistoryField: Field } = Api;
  return {
    summary: { startTime, endTime, duration, timeCode },
    fields: {
      [Field.timeCode]: timeCode,
      [Field.startTime]: startTime,
      [Field.endTime]: endTime,
      [Field.duration]: duration,
      [Field.currency]: currency,
      [Field.numeric]: numeric,
      ...laborFields(Api.laborMetricMapOfEntry(edit)),
    },
  };
}

/** Only payroll's corrections are negative. They can be changed, but belong to their period. */
export const isCorrection = ({ duration = 0, currency = 0, numeric = 0 }: Api.VaqEntryValues) =>
  Math.min(duration, currency, numeric) < 0;

/**
 * Returns just the values that fit the kind of entry, so a changed kind does not carry over the
 * old amount.
 */
function valuesOf(day: Day, body: Api.VaqTimeEditBody, old?: StoredEdit): Api.VaqEntryValues {
  const setting = TIME_CODE_SETTINGS.find(({ timeCode }) => timeCode.code === body.timeCode?.code);
  if (!setting) throw badRequest('The time code is missing or unknown.');
  const positive = (value: unknown) => {
    // A missing value becomes NaN and fails both tests. If the stored entry is a correction, any
    // amount except zero passes, so -2 can become -3.
    if (!(old && isCorrection(old) ? Number(value) : Number(value) > 0))
      throw badRequest('The amount must be above zero.');
    return Number(value);
  };
  // The data type of the time code and the type of the edit have to agree: a CURRENCY code with a
  // DURATION_EDIT matches none of the pairs and is refused.
  const kind = `${setting.timeCode.timeCodeDataType} ${body.timeEditType}`;
  if (kind === 'CURRENCY CURRENCY_EDIT') return { currency: positive(body.currency) };
  if (kind === 'NUMERIC NUMERIC_EDIT') return { numeric: positive(body.numeric) };
  if (kind === 'TIME DURATION_EDIT') return { duration: positive(body.duration) };
  if (kind !== 'TIME HOURLY_TIME_EDIT') throw badRequest('The kind of entry does not fit its time code.');
  const [start, end] = [instantOfText(body.startTime), instantOfText(body.endTime)];
  // After the midnight of a night shift, an entry begins on the next day.
  if (dayOf(start) !== day && dayOf(start) !== addDays(day, 1)) throw badRequest('The entry begins on another day.');
  // A duration in the request is ignored here. It follows from the two times, 22:00 to 01:30
  // giving 210 minutes, and passes the same check as a typed amount.
  return { startTime: start.toISOString(), endTime: end.toISOString(), duration: positive(minutesBetween(start, end)) };
}

function storedEdit(person: Person, day: Day, id: string): StoredEdit {
  const edit = vaqRecordsOf(person).edits.find(edit => edit.id === id && edit.day === day);
  if (!edit) throw notFound('No such entry.');
  return edit;
}

export function saveEdit(changer: Changer, day: Day, body: Api.VaqTimeEditBody, copiedFrom?: string): void {
  const { company, person } = changer;
  requireOpen(changer, day);
  const { edits } = vaqRecordsOf(person);
  const old = body.id ? storedEdit(person, day, body.id) : undefined;
  const values = valuesOf(day, body, old);
  // Leaves out the entry being changed, or its old duration would count in addition to the new
  // one.
  const entered = edits
    .filter(edit => edit.day === day && edit !== old)
    .reduce((sum, { duration = 0 }) => sum + duration, 0);
  // Entries and worked time share the 1440 minutes of a day: with 600 entered and 480 worked, 360
  // more fit and 361 do not. Amounts without a duration skip this limit.
  if (values.duration && entered + values.duration + workingTimeOf(person).minutesOn(day) > 24 * 60)
    throw new VaqRefusal('error.timeEdit.dayTooLong');
  const given = Api.laborMetricMapOfEntry(body);
  // The home labor fills in what the request leaves out. In the entry below, these resolved values
  // override the given ones, and keys that only the request has remain.
  const labor = vaqLaborMetricMap(company, { ...homeLabor(person), ...laborOfVaqMap(company, given) });
  const edit: StoredEdit = {
    id: old?.id ?? String(nextId()),
    day,
    copiedFrom: old?.copiedFrom ?? copiedFrom,
    timeEditType: body.timeEditType,
    ...codeOf(body.timeCode.code),
    ...values,
    ...bookedLabor({ ...given, ...labor }),
  };
  // The stored object is replaced and not modified, so old still has the former values for the
  // history.
  if (old) edits[edits.indexOf(old)] = edit;
  else edits.push(edit);
  record(changer, day, old && snapshotOfEdit(old), snapshotOfEdit(edit));
}

export function deleteEdit(changer: Changer, day: Day, id: string): void {
  requireOpen(changer, day);
  const { edits } = vaqRecordsOf(changer.person);
  // Throws if the entry is unknown. Without that, indexOf would give -1 and splice would remove
  // the last entry.
  const edit = storedEdit(changer.person, day, id);
  edits.splice(edits.indexOf(edit), 1);
  record(changer, day, snapshotOfEdit(edit));
}

// Punches

function snapshotOfPunch({ company, person }: Changer, punch: Punch): Snapshot {
  // The punch type serves as the field name, so turning one type into another shows as one field
  // gone and one added. Labor is listed for transfers only.
  const { type, timestamp } = vaqPunch(company, punch);
  return {
    summary: { punch: { type }, timestamp },
    fields: { [type]: timestamp, ...(punch.kind === 'transfer' && laborFields(laborMapOf(company, person, punch))) },
  };
}

/** The punch whose shift continues with a punch at this time. */
function runningAt(person: Person, kind: PunchKind, at: Date, except?: Punch): Punch | undefined {
  // Takes the latest punch up to this time, the higher id winning a tie. The shift does not
  // continue if the new punch is an in, if the previous one is an out, or if the gap reaches
  // LONGEST_SHIFT. The punch being moved is excepted so that it cannot find itself.
  const before = workingTimeOf(person)
    .punches.filter(punch => punch !== except && punch.at <= at)
    .sort((one, other) => +one.at - +other.at || one.id - other.id)
    .at(-1);
  return kind !== 'in' && before && before.kind !== 'out' && minutesBetween(before.at, at) < LONGEST_SHIFT
    ? before
    : undefined;
}

/** After a change, updates the day and labor of the following punches, which depend on the previous ones. */
function realign({ user, person }: Changer, day: Day): void {
  // The next day is included because a shift can run past midnight. The list is complete before
  // the loop starts, so moving a punch to another day does not disturb it.
  for (const punch of [day, addDays(day, 1)].flatMap(day => workingTimeOf(person).punchesOn(day))) {
    const running = runningAt(person, punch.kind, punch.at, punch);
    const belongsTo = running?.day ?? dayOf(punch.at);
    // A punch stays as it is if its present or its new day is closed to the user.
    if (!mayChange(user, person, punch.day) || !mayChange(user, person, belongsTo)) continue;
    punch.day = belongsTo;
    // A transfer keeps the labor it was given, and the punches after it take over that labor.
    if (running && punch.kind !== 'transfer') punch.labor = running.labor;
  }
}

export function findPunch(person: Person, id: string): Punch {
  const punch = workingTimeOf(person).punches.find(punch => String(punch.id) === id);
  if (!punch) throw notFound('No such punch.');
  return punch;
}

export function savePunch(
  changer: Changer,
  kind: PunchKind,
  at: Date,
  lmMap?: Api.VaqPunchRequest['lmMap'],
  old?: Punch,
): void {
  const { company, person } = changer;
  const time = workingTimeOf(person);
  // An out at 01:00 that continues a shift begun at 22:00 counts for the day on which the shift
  // began.
  const day = runningAt(person, kind, at, old)?.day ?? dayOf(at);
  const oldDay = old?.day ?? day;
  // Moving a punch can take it from one day to another, and both must be open.
  for (const touched of [day, oldDay]) requireOpen(changer, touched);
  if (at > new Date()) throw new VaqRefusal('error.punch.inFuture');
  // Different kinds may share the same instant. The plus signs compare the times as numbers, since
  // two Date objects are never identical.
  if (time.punches.some(punch => punch !== old && punch.kind === kind && +punch.at === +at))
    throw new VaqRefusal('error.punch.duplicate');
  const labor = { ...homeLabor(person), ...(kind === 'transfer' && laborOfVaqMap(company, lmMap ?? {})) };
  // Has to be taken now, because the assignment below changes the stored punch in place.
  const before = old && snapshotOfPunch(changer, old);
  const punch = Object.assign(old ?? time.punch(kind, { at }), { kind, at, day, labor, source: 'manual' as const });
  // Written on each save, for other kinds too, so a transfer that becomes an out does not keep its
  // work order.
  vaqRecordsOf(person).workOrders.set(
    punch,
    kind === 'transfer' && typeof lmMap?.['WORKORDER'] === 'string' ? lmMap['WORKORDER'] : '',
  );
  // The earlier day goes first, since punches of the later one may continue its shift. The set
  // avoids handling the same day twice.
  for (const touched of new Set([day, oldDay].sort())) realign(changer, touched);
  record(changer, day, before, snapshotOfPunch(changer, punch));
}

export function deletePunch(changer: Changer, punch: Punch): void {
  requireOpen(changer, punch.day);
  const { punches } = workingTimeOf(changer.person);
  punches.splice(punches.indexOf(punch), 1);
  // Runs after the removal, so the following punches join whichever punch now precedes them.
  realign(changer, punch.day);
  record(changer, punch.day, snapshotOfPunch(changer, punch));
}
