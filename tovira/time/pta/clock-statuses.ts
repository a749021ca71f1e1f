/**
 * Defines the kinds of clocking, the text keys that go with them, and a table that ties each
 * status to the permission it needs. Code that offers these actions can go through the table
 * instead of treating each kind separately. The labels are also exported one by one for use
 * elsewhere.
 */
export const CLOCK_TYPES = {
  ON: 'ON',
  OFF: 'OFF',
  JOB: 'JOB',
  DEPARTMENT: 'DEPARTMENT',
  DOCKET: 'DOCKET',
  PROJECT: 'PROJECT',
  TIMECODE: 'TIMECODE',
  TRANSFER: 'TRANSFER',
} as const;
/**
 * Taken from the keys, so a new kind is added in `CLOCK_TYPES` alone. Each key has to equal its
 * value, or this type would no longer match the constants.
 */
export type PtaClockType = keyof typeof CLOCK_TYPES;

/** The `code` of the error if a clock needs the device's position but has none. */
export const LOCATION_ERROR_CODE = 'LOCATION_ERROR';

export const lblClockedIn = 'pta.mob_clock_on';
export const lblClockedOut = 'pta.mob_clock_off';
export const lblJob = 'pta.form.mob_timesheet.field_timesheet_details_workdetails_job';
/**
 * Names the action of changing the job, while `lblJob` names the field; the other pairs below work
 * alike.
 */
export const lblChangeJob = 'pta.form.mob_home_clocks.action_clockstatus_change_job';
export const lblDocket = 'pta.form.mob_timesheet.field_timesheet_details_workdetails_docket';
export const lblChangeDocket = 'pta.form.mob_home_clocks.action_clockstatus_change_docket';
export const lblProject = 'pta.form.mob_timesheet.field_timesheet_details_workdetails_project';
export const lblChangeProject = 'pta.form.mob_home_clocks.action_clockstatus_change_project';
export const lblDepartment = 'pta.form.mob_timesheet.field_timesheet_details_workdetails_department';
export const lblChangeDepartment = 'pta.form.mob_home_clocks.action_clockstatus_change_department';
export const lblTimeCode = 'pta.form.mob_timesheet.field_timesheet_details_workdetails_timecode';
export const lblChangeTimeCode = 'pta.form.mob_home_clocks.action_clockstatus_change_timecode';
export const lblTransfer = 'pta.time_clock.transfer';
/** The text of a select without a value. @public */
export const lblChoose = 'pta.time_clock.choose';
export const lblSearchDefault = 'pta.mob_search';
export const lblSave = 'pta.mob_save';

export interface PtaClockStatus {
  /** The element of the form `HOME_CLOCKS` on which the user must be allowed to act. */
  permission: string;
  label: string;
  /** Only transfers have one. */
  changeLabel?: string;
  /**
   * Unique within `clockStatuses`, which `permission` is not.
   */
  type: PtaClockType;
}

/**
 * The five transfers come first, then clocking on and off. Those two share one permission, so a
 * user may do both or neither, and they have no `changeLabel`. `TRANSFER` is a clock type without
 * an entry here.
 */
export const clockStatuses: readonly PtaClockStatus[] = [
  { permission: 'ACTION_CLOCKSTATUS_CHANGE_JOB', label: lblJob, changeLabel: lblChangeJob, type: 'JOB' },
  { permission: 'ACTION_CLOCKSTATUS_CHANGE_DOCKET', label: lblDocket, changeLabel: lblChangeDocket, type: 'DOCKET' },
  {
    permission: 'ACTION_CLOCKSTATUS_CHANGE_PROJECT',
    label: lblProject,
    changeLabel: lblChangeProject,
    type: 'PROJECT',
  },
  {
    permission: 'ACTION_CLOCKSTATUS_CHANGE_DEPARTMENT',
    label: lblDepartment,
    changeLabel: lblChangeDepartment,
    type: 'DEPARTMENT',
  },
  {
    permission: 'ACTION_CLOCKSTATUS_CHANGE_TIMECODE',
    label: lblTimeCode,
    changeLabel: lblChangeTimeCode,
    type: 'TIMECODE',
  },
  { permission: 'ACTION_CLOCKSTATUS_ALLOW_CLOCKONOFF', label: lblClockedIn, type: 'ON' },
  { permission: 'ACTION_CLOCKSTATUS_ALLOW_CLOCKONOFF', label: lblClockedOut, type: 'OFF' },
];
