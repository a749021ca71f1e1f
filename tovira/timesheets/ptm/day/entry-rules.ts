/*
 * Decides what a user may do with an entry, from the settings, the status of the timesheet and the
 * entry itself. `viewModelOf` gathers these into one model and then stores the outcome of the
 * rules as `canEdit`. The rules build on each other: the right to edit notes needs the view, the
 * status and the groups, and the right to edit the entry also needs the pay code. `editModeOf` has
 * to resolve the view "BOTH" before they are asked.
 */
import {
  PtmTimesheetStatus,
  type PtmDayPart,
  type PtmGroupLinkageSettings,
  type PtmPayCode,
  type PtmTimesheet,
  type PtmTimesheetSettings,
} from '@tovira/time/ptm';

type EditMode = PtmTimesheetSettings['timesheetView'];

/** One entry, with everything that decides what the user may do with it. */
export interface EntryViewModel extends PtmTimesheetSettings {
  isNew: boolean;
  canEdit: boolean;
  isManager: boolean;
  timesheet: PtmTimesheet;
  /**
   * A new entry has only a date and a kind, so anything else may be missing.
   */
  dayPart: Pick<PtmDayPart, 'date' | 'kind'> & Partial<PtmDayPart>;
}

/**
 * Accepts "0.5", "12" and "-2.5", but not a bare "0". The "0.00" that the form writes for an empty
 * duration of zero passes through the first alternative.
 */
export const DURATION_PATTERN = '([0][.][0-9]*)|((?!0.00|0)[-]?[1-9][0-9]*[.]?[0-9]*)';

export const findPayCodeById = ({ paycodes }: EntryViewModel, id: number | null | undefined): PtmPayCode | undefined =>
  paycodes.find(payCode => payCode.id === id);

/** Managers may still correct a submitted timesheet. */
export const isTimesheetEditableByStatus = ({ isManager }: EntryViewModel, { statusId }: PtmTimesheet): boolean =>
  statusId === PtmTimesheetStatus.OPEN || (isManager && statusId === PtmTimesheetStatus.SUBMITTED);

/**
 * A new entry can still choose, so any pay code will do. An existing one needs its own among those
 * offered.
 */
export const hasAccessToPayCode = (vm: EntryViewModel): boolean =>
  vm.isNew ? vm.paycodes.length > 0 : !!findPayCodeById(vm, vm.dayPart.payCodeId);

export function hasAccessToAllGroups({ isManager, timesheet, dayPart }: EntryViewModel): boolean {
  // Without groups there is nothing to check, and access is granted.
  const groups = (isManager ? timesheet.managerGroups : timesheet.employeeGroups) ?? [];
  return groups.every(({ groupType, groupNumber, options }) => {
    const booked = dayPart.groups?.[groupNumber];
    // Only a booked option of a detail group can deny access, namely if the user isn't offered it.
    return groupType !== 'DETAIL' || !booked || options.some(({ id }) => id === booked.id);
  });
}

export function canEditNotes(vm: EntryViewModel, mode: EditMode, timesheet: PtmTimesheet): boolean {
  if (mode === 'NONE' || !vm.hasTimesheetEditFlag || !isTimesheetEditableByStatus(vm, timesheet)) return false;
  // Any mode but "HOURLY" follows the detail rules.
  return mode === 'HOURLY'
    ? !!vm.hourly?.allowEdit && vm.hourly.allowCalcOr
    : !!vm.detail?.allowEdit && hasAccessToAllGroups(vm);
}

export const getEditSettings = (vm: EntryViewModel, mode: EditMode, timesheet: PtmTimesheet): boolean =>
  canEditNotes(vm, mode, timesheet) && hasAccessToPayCode(vm);

/** If a timesheet has both kinds of entries, each follows the rules of its own kind. */
export const editModeOf = ({ timesheetView, dayPart }: EntryViewModel): EditMode =>
  timesheetView === 'BOTH' ? dayPart.kind : timesheetView;

export function getFormTitle(vm: EntryViewModel): string {
  if (vm.isNew) return 'mobile.ptm.timesheets.addTimesheetDetail';
  // With both kinds, the title promises editing as soon as either kind allows it, whatever the
  // kind of this entry.
  const isEditable =
    vm.timesheetView === 'BOTH'
      ? getEditSettings(vm, 'DETAIL', vm.timesheet) || getEditSettings(vm, 'HOURLY', vm.timesheet)
      : vm.canEdit;
  return isEditable ? 'mobile.ptm.timesheets.editTimesheetDetail' : 'mobile.ptm.timesheets.timesheetDetail';
}

/** Without an entry, returns the model of a new one. Undefined if the timesheet has no settings. */
export function viewModelOf(
  timesheet: PtmTimesheet,
  isManager: boolean,
  date: string,
  entry?: PtmDayPart,
): EntryViewModel | undefined {
  const { settings } = timesheet;
  if (!settings) return undefined;
  // Detail is preferred for a new entry if the view and the settings allow it.
  const takesDetail = settings.timesheetView !== 'HOURLY' && settings.detail?.allowEdit;
  const dayPart = entry ?? { date, kind: takesDetail ? 'DETAIL' : 'HOURLY' };
  // Without an id, the server couldn't tell which entry to change, and would add another one.
  const hasTimesheetEditFlag = settings.hasTimesheetEditFlag && (!entry || !!entry.id);
  // The rules need a complete model, so `canEdit` starts as false and is replaced below. The
  // narrowed flag has to follow the spread settings, or theirs would win.
  const vm: EntryViewModel = {
    ...settings,
    hasTimesheetEditFlag,
    isNew: !entry,
    canEdit: false,
    isManager,
    timesheet,
    dayPart,
  };
  return { ...vm, canEdit: getEditSettings(vm, editModeOf(vm), timesheet) };
}

/**
 * Undefined if there are no links or none for this group.
 */
export const findPrimaryGroupInGroupLinkage = ({ links }: PtmGroupLinkageSettings, groupNumber: number) =>
  links?.find(link => link.groupNumber === groupNumber)?.primaryGroupNumber;
