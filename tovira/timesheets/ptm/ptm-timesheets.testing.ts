/*
 * Provides the timesheet data that the tests start from. A timesheet contains one entry of 8 hours
 * and the shared settings; `changes` replaces whole top-level fields, so new `days` must bring
 * their own entries.
 */
import type { PtmDayPart, PtmTimesheet, PtmTimesheetSettings } from '@tovira/time/ptm';

/**
 * Pay codes 1 and 3 are paid in hours and 21 isn't, which decides whether an entry's amount
 * matters.
 */
export const SETTINGS: PtmTimesheetSettings = {
  timesheetView: 'DETAIL',
  hasTimesheetEditFlag: true,
  detail: { allowEdit: true },
  paycodes: [
    { id: 1, description: 'WORK', isCalculated: true, allowCalcHours: false, isHours: true },
    { id: 3, description: 'MEETING', isCalculated: false, allowCalcHours: false, isHours: true },
    { id: 21, description: 'TOOLS', isCalculated: false, allowCalcHours: false, isHours: false },
  ],
  reasonCodes: [{ reasonCode: 'FORGOT', description: 'Forgot to punch' }],
  overtime: ['Overtime'],
  quantityCaption: 'Pieces',
  currencySymbol: '$',
};

export const entry = (changes: Partial<PtmDayPart> = {}): PtmDayPart => ({
  id: 'e1',
  date: '2020-03-02',
  kind: 'DETAIL',
  payCodeId: 1,
  payCodeDescription: 'WORK',
  dayRegHours: 8,
  groups: {},
  ...changes,
});

export const timesheet = (changes: Partial<PtmTimesheet> = {}): PtmTimesheet => ({
  empId: 1,
  employeeName: 'Ida Berg',
  start: '2020-03-02',
  end: '2020-03-15',
  statusId: 1,
  totalRegHours: 8,
  days: [{ date: '2020-03-02', entries: [entry()] }],
  settings: SETTINGS,
  employeeGroups: [],
  ...changes,
});
