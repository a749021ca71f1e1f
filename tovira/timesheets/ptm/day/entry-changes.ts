import { changeRecord } from '@tovira/core/http/record-writes';
import type { PtmDayPart, PtmEntryRequest } from '@tovira/time/ptm';
import type { Observable } from 'rxjs';

/** Overtime by its level, so that the manager and the employee can change different ones. */
type EntryValues = Omit<PtmEntryRequest, 'empId' | 'date' | 'id' | 'overtime'> & { overtime?: Record<number, number> };

/** What an entry says, as it is sent. `levels` are those of the overtime that the user may enter. */
function valuesOf(entry: PtmDayPart, levels: readonly unknown[] = []): Partial<EntryValues> {
  const { kind, payCodeId, timeIn, timeOut, duration, amount, quantityGoods, groups, reasonCode, notes } = entry;
  return {
    kind,
    payCodeId,
    startTime: timeIn?.slice(11, 16),
    endTime: timeOut?.slice(11, 16),
    duration,
    overtime: levels.length ? { ...levels.map((_, level) => entry[`dayOvertime${level as 0}`] ?? 0) } : undefined,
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
 */
export function changeEntry(
  latest$: Observable<PtmDayPart | undefined>,
  shown: PtmDayPart,
  entered: PtmEntryRequest,
  send: (request: PtmEntryRequest) => Observable<unknown>,
): Observable<unknown> {
  const { empId, date, id, overtime: levels, ...fields } = entered;
  const values: EntryValues = { ...fields, overtime: levels && { ...levels } };
  return changeRecord(
    latest$,
    shown,
    values,
    ({ overtime, ...changed }) => send({ ...changed, empId, date, id, overtime: overtime && Object.values(overtime) }),
    entry => valuesOf(entry, levels),
  );
}
