import { changeRecord, type OneValue } from '@tovira/core/http/record-writes';
import type { PtmDayPart, PtmEntryRequest } from '@tovira/time/ptm';
import type { Observable } from 'rxjs';

type EntryValues = Omit<PtmEntryRequest, 'empId' | 'date' | 'id'>;

/** For `changeRecord`. */
export const ENTRY_NOTES: OneValue<{ notes: string }, PtmDayPart> = {
  fields: ['notes'],
  textOf: ({ notes }) => notes ?? '',
};

/** What an entry says, as it is sent. `levels` are those of the overtime that the user may enter. */
function valuesOf(entry: PtmDayPart, levels?: readonly unknown[]): EntryValues {
  const { kind, payCodeId, timeIn, timeOut, duration, amount, quantityGoods, groups, reasonCode, notes } = entry;
  return {
    kind,
    payCodeId,
    startTime: timeIn?.slice(11, 16),
    endTime: timeOut?.slice(11, 16),
    // The server may calculate it from the times.
    duration: timeIn || timeOut ? undefined : duration,
    overtime: levels?.map((_, level) => entry[`dayOvertime${level as 0}`] ?? 0),
    amount,
    quantityGoods,
    groups: Object.fromEntries(Object.entries(groups).map(([group, { id }]) => [group, id])),
    reasonCode: reasonCode ?? '',
    notes: notes ?? '',
  };
}

/**
 * Sends what the user has entered, put onto the latest entry. Without this, it would undo what others have changed since
 * the form opened, such as the manager's note.
 *
 * @param textOf the hours or the amount of an entry, with its pay code
 */
export function changeEntry(
  latest$: Observable<PtmDayPart | undefined>,
  shown: PtmDayPart,
  { empId, date, id, ...entered }: PtmEntryRequest,
  send: (request: PtmEntryRequest) => Observable<unknown>,
  textOf: (entry: PtmDayPart) => string,
): Observable<unknown> {
  return changeRecord(
    latest$,
    shown,
    entered,
    changed => send({ ...changed, empId, date, id }),
    entry => valuesOf(entry, entered.overtime),
    [
      { fields: ['kind', 'startTime', 'endTime', 'duration', 'overtime'], textOf },
      { fields: ['payCodeId', 'amount', 'quantityGoods'], textOf },
      ENTRY_NOTES,
    ],
  );
}
