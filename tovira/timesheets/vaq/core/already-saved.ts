import { isSame } from '@tovira/core/http/is-same';
import { agreeOn } from '@tovira/core/http/merge-changes';
import {
  includesChosen,
  laborMetricMapOfEntry,
  timeOfPunch,
  type VaqIssueResolution,
  type VaqNewNote,
  type VaqPunchRequest,
  type VaqTimeEdit,
  type VaqTimeEditBody,
  type VaqTimesheet,
} from '@tovira/time/vaq';
import { issuesOf } from './totals';

// After a lost response, these find out whether the server has saved the change all the same.

const partsOn = (sheet: VaqTimesheet, date: string) => sheet.days.find(day => day.date === date)?.parts ?? [];
const partsIn = (sheet: VaqTimesheet) => sheet.days.flatMap(({ parts }) => parts);
export const editsIn = (sheet: VaqTimesheet) => partsIn(sheet).flatMap(({ edits = [] }) => edits);
export const punchesIn = (sheet: VaqTimesheet) => partsIn(sheet).flatMap(({ punches = [] }) => punches);
const sameInstant = (one?: string, other?: string) => Date.parse(one ?? '') === Date.parse(other ?? '');

/** Compares only what the user has entered, because the server fills in the rest. */
function isMadeFrom(body: VaqTimeEditBody, edit: VaqTimeEdit): boolean {
  return (
    edit.timeCode.code === body.timeCode.code &&
    (['duration', 'currency', 'numeric'] as const).every(
      field => body[field] === undefined || Number(body[field]) === edit[field],
    ) &&
    (['startTime', 'endTime'] as const).every(field => !body[field] || sameInstant(body[field], edit[field])) &&
    includesChosen(laborMetricMapOfEntry(edit), laborMetricMapOfEntry(body))
  );
}

/** Finds existing entries that match a new one. */
export const editsLike = (date: string, dayPartIndex: number, body: VaqTimeEditBody) => (sheet: VaqTimesheet) =>
  (partsOn(sheet, date).at(dayPartIndex)?.edits ?? []).filter(edit => isMadeFrom(body, edit));

/** Finds existing punches that match a new one. */
export const punchesLike = (request: VaqPunchRequest) => (sheet: VaqTimesheet) =>
  punchesIn(sheet).filter(punch => punch.type === request.type && sameInstant(timeOfPunch(punch), request.timestamp));

/** Whether an issue is gone, and what this resolution supplies is there. Somebody else may have resolved it otherwise. */
export const isResolvedBy =
  ({ date, issue, punchTime, timeCode }: VaqIssueResolution) =>
  (sheet: VaqTimesheet) =>
    !issuesOf(partsOn(sheet, date)).some(listed =>
      agreeOn(['type', 'startTime', 'endTime', 'breakType', 'breakIdentifier', 'timeCode'], issue, listed),
    ) &&
    (!punchTime || punchesIn(sheet).some(punch => sameInstant(timeOfPunch(punch), punchTime))) &&
    (!timeCode || partsOn(sheet, date).some(({ edits = [] }) => edits.some(edit => edit.timeCode.code === timeCode)));

/** Finds notes with the same text in the same place. Notes have no id, only a time. */
export const notesLike = (note: VaqNewNote) => (sheet: VaqTimesheet) => {
  const day = sheet.days.find(({ date }) => date === note.date);
  const parts = partsOn(sheet, note.date);
  const target = note.timesheetEditUuid
    ? parts.flatMap(({ edits = [] }) => edits).find(({ id }) => id === note.timesheetEditUuid)
    : note.punchUuid
      ? parts.flatMap(({ punches = [] }) => punches).find(({ id }) => id === note.punchUuid)
      : day;
  return (target?.notes ?? [])
    .filter(({ text }) => isSame(note.text, text))
    .map(({ createdTimestamp }, index) => ({ id: createdTimestamp ?? index }));
};
