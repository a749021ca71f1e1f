/*
 * Tests the rules for who may edit an entry, with view models built by the real `viewModelOf` from
 * small deviations. Each case starts from the default settings, timesheet and entry of the testing
 * helpers and overrides only what it is about. The tests also cover how overtime is told to be
 * part of a duration, and which title the form gets.
 */
import type { PtmDayPart, PtmTimesheet, PtmTimesheetSettings } from '@tovira/time/ptm';
import { SETTINGS, entry, timesheet } from '../ptm-timesheets.testing';
import { isSplitByServer } from './entry-hours';
import { canEditNotes, editModeOf, getFormTitle, viewModelOf } from './entry-rules';

/**
 * What differs from the defaults. An empty case is an open timesheet that the employee may edit.
 */
interface Case {
  settings?: Partial<PtmTimesheetSettings>;
  sheet?: Partial<PtmTimesheet>;
  part?: Partial<PtmDayPart>;
  isManager?: boolean;
}

/**
 * The settings are always given, so the result is never undefined. An entry is always passed too,
 * so `isNew` is false.
 */
const vmOf = ({ settings, sheet, part, isManager = false }: Case) =>
  viewModelOf(timesheet({ settings: { ...SETTINGS, ...settings }, ...sheet }), isManager, '2020-03-02', entry(part))!;

const hourly = (allowCalcOr: boolean): Case => ({
  settings: { timesheetView: 'HOURLY', hourly: { allowEdit: true, allowCalcOr } },
});
/**
 * The entry has option 9 booked, but the group offers none.
 */
const foreignGroup: Case = {
  sheet: {
    employeeGroups: [{ groupType: 'DETAIL', groupNumber: 1, groupName: 'Site', defaultGroup: null, options: [] }],
  },
  part: { groups: { 1: { id: 9, code: 'X', description: 'Elsewhere' } } },
};

// The last two columns are whether the entry and whether its notes can be edited. They differ only
// for the pay code that isn't offered, which blocks the entry but not its notes.
test.each<[string, Case, boolean, boolean]>([
  ['an open timesheet', {}, true, true],
  ['without the right', { settings: { hasTimesheetEditFlag: false } }, false, false],
  ['the view "NONE"', { settings: { timesheetView: 'NONE' } }, false, false],
  ['submitted', { sheet: { statusId: 2 } }, false, false],
  ['submitted, for the manager', { sheet: { statusId: 2 }, isManager: true }, true, true],
  ['approved, for the manager', { sheet: { statusId: 3 }, isManager: true }, false, false],
  ['a pay code that is not offered', { part: { payCodeId: 6 } }, false, true],
  ['a group option that is not offered', foreignGroup, false, false],
  ['hourly', hourly(true), true, true],
  ['hourly without overriding', hourly(false), false, false],
])('%s: entry and notes', (_, situation, entryEditable, notesEditable) => {
  const vm = vmOf(situation);
  expect([vm.canEdit, canEditNotes(vm, editModeOf(vm), vm.timesheet)]).toEqual([entryEditable, notesEditable]);
});

// With 2 hours of overtime, the paid hours are 10 in both rows. Only a duration of 10 already
// includes them.
test.each([
  ['included, as the server has split it', { duration: 10, dayRegHours: 8 }, true],
  ['entered beside it', { duration: 8, dayRegHours: 8 }, false],
])('overtime beside a duration is %s', (_, hours, isSplit) => {
  expect(isSplitByServer({ ...hours, dayOvertime0: 2 })).toBe(isSplit);
});

test('with both kinds, the title follows the rules and not `canEdit`', () => {
  // `canEdit` is overridden to contradict the rules, which shows that the title doesn't depend on
  // it here.
  const vm = { ...vmOf({ settings: { timesheetView: 'BOTH', detail: { allowEdit: false } } }), canEdit: true };
  expect(getFormTitle(vm)).toBe('mobile.ptm.timesheets.timesheetDetail');
  expect(getFormTitle({ ...vm, isNew: true })).toBe('mobile.ptm.timesheets.addTimesheetDetail');
});
