/*
 * Answers the ptm timesheet requests of employees and managers. Handlers for a single timesheet
 * turn the employee and date of a request into a sheet, which joins the person, the day, their
 * time card and the timesheet's state on that day. Changes to entries and notes go through a
 * stricter lookup that refuses closed timesheets. Submitting, opening and approving write to the
 * state object in place, so they rely on the card handing out the same object again for later
 * requests. The team handlers start from the caller's team, narrow it where asked, and then count,
 * list or approve.
 */
import { type Company, type Day, fullName, isDay, payPeriodOf, type Person, today } from '@stand-ins/records';
import {
  ALL_STATUS_ID,
  type PtmApprovalRequest,
  type PtmApprovalResult,
  type PtmEntryKey,
  type PtmEntryRequest,
  type PtmNotesRequest,
  type PtmPayCycleRequest,
  type PtmPayCycleSummary,
  type PtmSubmitRequest,
  type PtmTeamMember,
  type PtmTeamSummariesAnswer,
  type PtmTeamSummariesRequest,
  type PtmTimesheetKey,
  type PtmTimesheetManagerSettings,
  PtmTimesheetPath,
  PtmTimesheetStatus,
} from '@tovira/time/ptm/timesheets/ptm-timesheets-api';
import { badRequest, forbidden, notFound } from '../../problem';
import type { MakeGatewayArea } from '../area';
import { type Caller, selfOrManaged, teamOf, userOf } from '../time/access';
import { homeLabor, type Labor } from '../time/labor';
import { checkPtmOptions, laborOfPtmOptions, PTM_GROUPS, ptmAnswer, ptmEmpId, ptmPerson } from '../time/ptm-common';
import { pageOf } from '../time/record-keeping';
import { hundredths, type Line, PAY_CODES, timeCardOf } from './ptm-time-card';
import { optionsOf, settingsOf, summaryOf, timesheetOf } from './ptm-timesheet-records';

const { OPEN, SUBMITTED, APPROVED } = PtmTimesheetStatus;
/**
 * Multiplied by the number of pieces in saveEntry: 12 pieces make an amount of 21.
 */
const PIECE_RATE = 1.75;
/**
 * The keys are the values of a person's payBasis, so payCycleOf can look up the policy number to
 * compare with the request.
 */
const POLICY = { hourly: 1, salaried: 2 };
/**
 * The cycles overlap: an hourly person belongs to the first and the second. People are selected by
 * the policy numbers, and the names take no part in it.
 */
const PAY_CYCLES = [
  { name: 'Biweekly, everybody', policies: [POLICY.hourly, POLICY.salaried] },
  { name: 'Biweekly, hourly', policies: [POLICY.hourly] },
  { name: 'Biweekly, salaried', policies: [POLICY.salaried] },
];

function dayIn(date: unknown): Day {
  if (!isDay(date)) throw badRequest('A date is missing.');
  return date;
}

/**
 * Without an empId this is the caller's own timesheet; with one, selfOrManaged decides whether the
 * caller may reach that person. isOwn compares objects, so it relies on both lookups returning the
 * same record for the same person.
 */
function sheetOf(caller: Caller, key: { empId?: unknown; date?: unknown } | undefined) {
  const user = userOf(caller, 'PTM');
  const person = key?.empId === undefined ? user : selfOrManaged(caller, ptmPerson(caller.company, key.empId));
  const [day, card] = [dayIn(key?.date), timeCardOf(person)];
  return { person, day, card, state: card.stateOn(day), isOwn: person === user };
}
type Sheet = ReturnType<typeof sheetOf>;

/** A manager can still correct a submitted timesheet. */
function editableSheetOf(caller: Caller, key: PtmTimesheetKey): Sheet {
  const sheet = sheetOf(caller, key);
  const { statusId } = sheet.state;
  // Approval closes a timesheet to the manager as well, while submission closes it only to its
  // owner.
  if (statusId === APPROVED || (statusId === SUBMITTED && sheet.isOwn)) {
    throw forbidden('This timesheet is closed. It has to be opened before it can be changed.');
  }
  return sheet;
}

/**
 * The lines around a day can belong to other days, so the day has to match as well as the id. An
 * id from a neighbouring day ends as not found.
 */
function lineOf({ card, day }: Sheet, id: string): Line {
  const line = card.linesAround(day).find(line => line.id === id && line.day === day);
  if (!line) throw notFound('This entry is no longer there.');
  return line;
}

function editableLineOf(sheet: Sheet, id: string): Line {
  const line = lineOf(sheet, id);
  // Tests the pay code of the stored line, not the one in the request. Such lines can be neither
  // changed nor deleted, but notes on them still work, because saveNotes uses lineOf.
  if (!PAY_CODES[line.labor.timeCode].isOffered) throw forbidden('Time off and holidays cannot be changed here.');
  return line;
}

/**
 * Later spreads win: the home labor is the base, the chosen groups override it, and the time code
 * comes last. A pay code that exists but is not offered is refused like an unknown one.
 */
function laborOf(company: Company, person: Person, { payCodeId, groups }: PtmEntryRequest): Labor {
  const timeCode = Object.keys(PAY_CODES).find(code => PAY_CODES[code].id === payCodeId && PAY_CODES[code].isOffered);
  if (!timeCode) throw badRequest('You cannot use this pay code.');
  checkPtmOptions(company, person, groups);
  return { ...homeLabor(person), ...laborOfPtmOptions(company, groups ?? {}), timeCode };
}

/** Returns the entry's id. */
function saveEntry(company: Company, sheet: Sheet, entry: PtmEntryRequest): string {
  const { card, day, person } = sheet;
  const { kind, startTime, endTime, duration, overtime = [], amount, quantityGoods: quantity } = entry;
  // An id means that an existing entry is changed. The lookup runs before the new values are
  // checked, and nothing is written until all checks have passed.
  const old = entry.id === undefined ? undefined : editableLineOf(sheet, entry.id);
  const labor = laborOf(company, person, entry);
  const payCode = PAY_CODES[labor.timeCode];
  if (!settingsOf(company, person)[kind === 'HOURLY' ? 'hourly' : 'detail']) {
    throw badRequest('This timesheet does not take such entries.');
  }
  // Number.isFinite also refuses numeric strings and null, so the sum of hours below cannot turn
  // into joined text. Undefined passes, because each kind of entry fills only some of the fields.
  if (![duration, amount, quantity, ...overtime].every(value => value === undefined || Number.isFinite(value))) {
    throw badRequest('Hours, amounts and quantities are numbers.');
  }

  // Calculated pay codes always need times here. Codes with allowCalcHours take them only if the
  // request brings one, and otherwise go on to the duration branch.
  if (kind === 'DETAIL' && (payCode.isCalculated || (payCode.allowCalcHours && (startTime || endTime)))) {
    // Hours and minutes need two digits each: 09:30 passes, while 9:30 and 24:00 do not.
    const isTime = (time: string) => /^([01]\d|2[0-3]):[0-5]\d$/.test(time);
    if (!startTime || !isTime(startTime)) throw badRequest('Enter a start time.');
    if (endTime && !isTime(endTime)) throw badRequest('The end time is not a time.');
    if (duration) throw badRequest('Enter either times or a duration.');
    // An end time may be left out. A line whose span has no end later keeps the timesheet from
    // being submitted or approved, see obstacleOf.
    return card.savePunched(day, startTime, endTime || undefined, labor, old);
  }
  if (payCode.isHours) {
    // Regular and overtime hours count together: 7.5 with overtime of 1 and 0.5 makes 9. Overtime
    // alone is enough, and the sum may be negative down to -24, but not zero.
    const total = overtime.reduce((sum, hours) => sum + hours, duration ?? 0);
    if (!total || Math.abs(total) > 24) throw badRequest('Enter a duration of up to 24 hours.');
    const hours = { duration: hundredths(duration ?? 0), overtime: overtime.map(hundredths) };
    return card.saveEntered({ day, kind, labor, ...hours }, old);
  }
  if (payCode.isQuantity) {
    if (!quantity || quantity < 0) throw badRequest('Enter the number of pieces.');
    // The amount is computed here, and one sent in the request is ignored.
    return card.saveEntered({ day, kind, labor, quantity, amount: hundredths(quantity * PIECE_RATE) }, old);
  }
  if (!amount) throw badRequest('Enter an amount.');
  return card.saveEntered({ day, kind, labor, amount: hundredths(amount) }, old);
}

/** The reason why a timesheet can't be submitted or approved yet, if any. */
function obstacleOf({ card, day }: Sheet): string | undefined {
  // Only the start of the period counts, so a timesheet can be submitted before its period is
  // over.
  if (payPeriodOf(day).start > today()) return 'This period has not begun yet.';
  const isIncomplete = card.linesAround(day).some(({ span }) => span && !span.to);
  return isIncomplete ? 'An entry of this timesheet has no end time.' : undefined;
}

function payCycleOf(caller: Caller, request: PtmPayCycleRequest | undefined): { day: Day; people: Person[] } {
  const team = teamOf(caller, 'PTM');
  if (!Array.isArray(request?.policies)) throw badRequest('The pay policies are missing.');
  const day = dayIn(request.date);
  // People hired during the period are included, since the hire date is compared with its end. The
  // filter makes a new array, so the sort leaves the team's own order alone, and sorting by name
  // keeps the pages stable.
  const people = team
    .filter(({ payBasis, hiredOn }) => request.policies.includes(POLICY[payBasis]) && hiredOn <= payPeriodOf(day).end)
    .sort((one, other) => fullName(one).localeCompare(fullName(other)));
  return { day, people };
}

/**
 * The status for all matches everybody without a look at their cards.
 */
const hasStatus = (person: Person, day: Day, statusId: number) =>
  statusId === ALL_STATUS_ID || timeCardOf(person).stateOn(day).statusId === statusId;

/** An employee's timesheet in ptm, for them and for their manager. */
export const ptmTimesheetsArea: MakeGatewayArea = () => ({
  routes(gateway) {
    gateway.get<{ Querystring: { empId?: string; date?: string } }>(PtmTimesheetPath.timesheet, request => {
      const { person, day, isOwn } = sheetOf(request, request.query);
      return ptmAnswer(timesheetOf(request.company, person, day, isOwn));
    });

    gateway.post<{ Body: PtmEntryRequest }>(PtmTimesheetPath.saveEntry, request => {
      const sheet = editableSheetOf(request, request.body);
      const { reasonCode, notes } = request.body;
      const { reasonCodes } = settingsOf(request.company, sheet.person);
      // Checked before the entry is saved, because the remark is written afterwards and a refusal
      // at that point would leave the entry without it.
      if (reasonCode && !reasonCodes.some(known => known.reasonCode === reasonCode)) {
        throw badRequest('No such reason code.');
      }
      const id = saveEntry(request.company, sheet, request.body);
      // A new entry has its id only after saveEntry. The remark is replaced as a whole, so notes
      // left out of the request are dropped.
      sheet.card.remarks.set(id, { reasonCode, notes });
      // Marks that the entries differ from what was last submitted; the next submission clears the
      // mark.
      sheet.state.isChangedSinceAnswer = true;
      return ptmAnswer({ id });
    });

    gateway.post<{ Body: PtmNotesRequest }>(PtmTimesheetPath.saveNotes, request => {
      const sheet = editableSheetOf(request, request.body);
      const { id } = lineOf(sheet, request.body.id);
      // The stored remark is spread first so that its reason code survives. Notes do not mark the
      // timesheet as changed.
      sheet.card.remarks.set(id, { ...sheet.card.remarks.get(id), notes: request.body.notes });
      return ptmAnswer({ id });
    });

    gateway.post<{ Body: PtmEntryKey }>(PtmTimesheetPath.deleteEntry, request => {
      const sheet = editableSheetOf(request, request.body);
      sheet.card.remove(editableLineOf(sheet, request.body.id));
      sheet.state.isChangedSinceAnswer = true;
      return ptmAnswer(null);
    });

    gateway.post<{ Body: PtmSubmitRequest }>(PtmTimesheetPath.submit, request => {
      const sheet = sheetOf(request, request.body);
      const { attestation: answer } = request.body;
      // A manager can reach the timesheets of the team through sheetOf, so ownership needs its own
      // check.
      if (!sheet.isOwn) throw forbidden('Only the employee can submit a timesheet.');
      const obstacle = sheet.state.statusId === OPEN ? obstacleOf(sheet) : 'This timesheet is submitted already.';
      if (obstacle) throw badRequest(obstacle);
      if (sheet.card.mustAttest && !answer) throw badRequest('Verify the timesheet before you submit it.');
      // Disagreeing does not prevent the submission, but it takes a comment that is more than
      // spaces.
      if (answer && !answer.agree && !answer.comment?.trim()) throw badRequest('Say why you disagree.');
      Object.assign(sheet.state, { statusId: SUBMITTED, answer, isChangedSinceAnswer: false });
      return ptmAnswer(null);
    });

    gateway.post<{ Body: PtmTimesheetKey }>(PtmTimesheetPath.open, request => {
      const { state, isOwn } = sheetOf(request, request.body);
      // Employees can take back a submitted timesheet themselves.
      if (isOwn && state.statusId === APPROVED) throw forbidden('Only your manager can open an approved timesheet.');
      // The former answer goes too, since the entries can change again; where the card demands
      // one, the next submission needs a new answer.
      Object.assign(state, { statusId: OPEN, answer: undefined });
      return ptmAnswer(null);
    });
  },
});

/** The list of a manager's employees with their hours, and the approvals. */
export const ptmTeamTimesheetsArea: MakeGatewayArea = () => ({
  routes(gateway) {
    gateway.get(PtmTimesheetPath.managerSettings, request => {
      const team = teamOf(request, 'PTM');
      const homes = team.map(person => optionsOf(request.company, homeLabor(person)));
      return ptmAnswer<PtmTimesheetManagerSettings>({
        currentDate: today(),
        payCycles: PAY_CYCLES,
        approvalList: team.map(ptmEmpId),
        filterGroups: PTM_GROUPS.flatMap(({ groupId, groupName }) => {
          // Offers just the options found in the home labor of the team. The map is keyed by id,
          // so an option shared by three people appears once, and a group without options is left
          // out.
          const used = homes.flatMap(home => home[groupId] ?? []);
          const options = [...new Map(used.map(option => [option.id, option])).values()];
          return options.length ? [{ groupNumber: groupId, groupName, groupCaption: groupName, options }] : [];
        }),
      });
    });

    gateway.get(PtmTimesheetPath.teamMembers, request =>
      ptmAnswer<PtmTeamMember[]>(teamOf(request, 'PTM').map(person => ({ empId: ptmEmpId(person), canApprove: true }))),
    );

    gateway.post<{ Body: PtmPayCycleRequest }>(PtmTimesheetPath.payCycleSummary, request => {
      const { day, people } = payCycleOf(request, request.body);
      const { start, end } = payPeriodOf(day);
      const statuses = [ALL_STATUS_ID, OPEN, SUBMITTED, APPROVED].map(statusId => ({
        statusId,
        count: people.filter(person => hasStatus(person, day, statusId)).length,
      }));
      return ptmAnswer<PtmPayCycleSummary>({ start, end, statuses });
    });

    gateway.post<{ Body: PtmTeamSummariesRequest }>(PtmTimesheetPath.teamSummaries, request => {
      const { day, people } = payCycleOf(request, request.body);
      const { status, groups = {}, page, pageSize } = request.body;
      const found = people.filter(person => {
        const home = optionsOf(request.company, homeLabor(person));
        // A person has to match every group of the filter, with one of the ids listed for it.
        // Without groups everybody passes. Object keys are strings, hence the conversion.
        const isInGroups = Object.entries(groups).every(([number, ids]) => ids.includes(home[Number(number)]?.id));
        return isInGroups && hasStatus(person, day, status);
      });
      return ptmAnswer<PtmTeamSummariesAnswer>({
        items: pageOf(found, page, pageSize).items.map(person => summaryOf(person, day)),
        employeeCount: found.length,
      });
    });

    gateway.post<{ Body: PtmApprovalRequest | undefined }>(PtmTimesheetPath.approve, request => {
      const team = teamOf(request, 'PTM');
      const { timesheets, approvalStatusId } = request.body ?? {};
      if (!timesheets?.length || approvalStatusId !== APPROVED) throw badRequest('There is nothing to approve.');
      const sheets = timesheets.map(key => sheetOf(request, key));
      // The whole list is checked before the first status changes, so one wrong timesheet refuses
      // the request without a partial approval. sheetOf also admits the caller's own timesheet,
      // which is why membership of the team is tested here.
      if (sheets.some(({ person }) => !team.includes(person))) throw forbidden('You cannot approve this timesheet.');
      const failures: NonNullable<PtmApprovalResult['failures']> = [];
      for (const sheet of sheets) {
        // An obstacle holds back just its own timesheet: with one unfinished entry among five
        // timesheets, four are approved and one is reported.
        const description = obstacleOf(sheet);
        if (description) failures.push({ empId: ptmEmpId(sheet.person), description });
        else sheet.state.statusId = APPROVED;
      }
      return ptmAnswer<PtmApprovalResult>({ failures });
    });
  },
});
