import { isSame } from '@tovira/core/http/is-same';
import {
  PTA_CODE_FIELDS,
  SavePtaDetail,
  SavePtaElapsedTimes,
  SetPtaPartialAbsent,
  type AuthorizePtaWorkSummaries,
  type PtaCodeNames,
  type PtaCodes,
  type PtaDetail,
  type PtaDetailRequest,
  type PtaSendWorkmailRequest,
  type ptaTimesheetWrites,
  type PtaWorkSummaries,
  type PtaWorkSummary,
} from '@tovira/time/pta';
import { formatValidationIssues } from '@tovira/ui/forms/validation-issues';

// After a lost response, these find out whether the server has saved the change all the same.

type Write = ReturnType<(typeof ptaTimesheetWrites)[number]>;
type Days = Pick<PtaWorkSummaries, 'workSummaries'>;

/** Compares only the codes that the user has chosen, because the server fills in the rest. */
const hasCodes = (entry: PtaCodes, sent: PtaCodes | Partial<PtaCodeNames>) =>
  PTA_CODE_FIELDS.every(field => {
    const code = sent[field];
    return !code || entry[field]?.name === (typeof code === 'string' ? code : code.name);
  });

/** Compares the times, if there are any, because the server subtracts unpaid breaks from the duration. */
const hasTimes = (entry: PtaDetail, sent: PtaDetailRequest) =>
  sent.startTime && entry.startTime
    ? isSame([sent.startTime, sent.endTime], [entry.startTime, entry.endTime])
    : entry.minutes === sent.minutes;

/** Entries may have no id. Those that are alike are then told apart by their number. */
const withIds = (entries: PtaDetail[]) => entries.map(({ id }, index) => ({ id: id ?? index }));

/**
 * For an action that adds an entry: returns a function that finds matching ones. Clocks aren't added but replace the
 * day's list.
 */
export function entriesLike(action: Write): ((days: Days) => { id: unknown }[]) | undefined {
  const on = (workSummaryId: number, entriesOn: (day: PtaWorkSummary) => { id: unknown }[]) => (days: Days) =>
    days.workSummaries.filter(({ id }) => id === workSummaryId).flatMap(entriesOn);
  if (action.type === SavePtaDetail.type) {
    const sent = action.payload.detail;
    if (sent.id !== null) return undefined;
    return on(sent.workSummaryId, ({ workDetails, premiums }) => {
      const entries = (sent.entryType === 'Premiums' ? premiums : workDetails) ?? [];
      return withIds(entries.filter(entry => hasTimes(entry, sent) && hasCodes(entry, sent)));
    });
  }
  if (action.type === SavePtaElapsedTimes.type) {
    if (action.payload.shown) return undefined;
    const sent = action.payload.elapsedTimes.elapsedtimes.at(-1)!;
    return on(action.payload.workSummaryId, ({ elapsedTimes }) =>
      (elapsedTimes ?? [])
        .filter(entry => entry.minutes === sent.minutes && hasCodes(entry, sent))
        .map(({ ovrId }) => ({ id: ovrId })),
    );
  }
  if (action.type === SetPtaPartialAbsent.type) {
    const { workSummaryId, timecodeName, startTime, endTime } = action.payload.partialAbsentDto;
    return on(workSummaryId, ({ workDetails }) =>
      withIds(
        (workDetails ?? []).filter(
          ({ timecode, minutes }) =>
            timecode?.name === timecodeName && (!startTime || !endTime || minutes === (endTime - startTime) / 60_000),
        ),
      ),
    );
  }
  return undefined;
}

export const areAuthorizedIn =
  ({ workSummaryIds, authorized }: ReturnType<typeof AuthorizePtaWorkSummaries>['payload']) =>
  ({ workSummaries }: Days) =>
    workSummaryIds.every(id => workSummaries.some(day => day.id === id && day.authorized === authorized));

/** Finds replies to a rejection with the same text, and returns them as responses. */
export const repliesLike =
  ({ message }: PtaSendWorkmailRequest) =>
  ({ workSummaries }: Days) =>
    workSummaries
      .flatMap(({ id, attestMessage }) => (attestMessage ?? []).map(reply => ({ ...reply, dayId: id })))
      .filter(reply => isSame(message, reply.message))
      .map(({ dayId, replyDate }) => ({ id: `${dayId} ${replyDate}`, ...formatValidationIssues(null) }));
