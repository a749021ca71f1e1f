import { changeRecord, type OneValue } from '@tovira/core/http/record-writes';
import type { PtmDayPart, PtmEntryRequest } from '@tovira/time/ptm';
import { roundDecimal } from '@tovira/ui/formats/round-decimal';
import type { Observable } from 'rxjs';

type EntryValues = Omit<PtmEntryRequest, 'empId' | 'date' | 'id'>;

/** For `changeRecord`. */
export const ENTRY_NOTES: OneValue<{ notes: string }, PtmDayPart> = {
  fields: ['notes'],
  textOf: ({ notes }) => notes ?? '',
};

/** The form has 6 decimals, but the server may send a third of an hour. */
const asInForm = (hours: number) => roundDecimal(hours, 6);

/** What an entry says, as it is sent. `levels` are those of the overtime that the user may enter. */
function valuesOf(entry: PtmDayPart, levels?: readonly unknown[]): EntryValues {
  const { kind, payCodeId, timeIn, timeOut, duration, amount, quantityGoods, groups, reasonCode, notes } = entry;
  // The server may add what follows from the times, the quantity or the hours, which the form doesn't send.
  const isTimed = !!(timeIn || timeOut);
  const hours = isTimed || quantityGoods ? undefined : duration;
  const isPaidByAmount = !isTimed && !quantityGoods && !hours;
  return {
    kind,
    payCodeId,
    startTime: timeIn?.slice(11, 16),
    endTime: timeOut?.slice(11, 16),
    duration: hours && asInForm(hours),
    overtime: levels?.map((_, level) => asInForm(entry[`dayOvertime${level as 0}`] ?? 0)),
    amount: isPaidByAmount && amount ? roundDecimal(amount, 2) : undefined,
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
