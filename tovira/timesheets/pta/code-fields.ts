/** What an entry is booked on: its field, the name of its form control, its lookup list and its labels. */
export const CODE_FIELDS = [
  {
    field: 'timecode',
    control: 'timeCode',
    lookup: 'TimeCode',
    label: 'pta.form.mob_timesheet.field_timesheet_details_workdetails_timecode',
    elapsedLabel: 'pta.form.mob_timesheet.field_timesheet_details_elapsedts_elapsedtimes_timecode',
  },
  {
    field: 'hourType',
    control: 'hourType',
    lookup: 'HourType',
    label: 'pta.form.mob_timesheet.field_timesheet_details_workdetails_hourtype',
    elapsedLabel: 'pta.form.mob_timesheet.field_timesheet_details_elapsedts_elapsedtimes_hourtype',
  },
  {
    field: 'job',
    control: 'job',
    lookup: 'Job',
    label: 'pta.form.mob_timesheet.field_timesheet_details_workdetails_job',
    elapsedLabel: 'pta.form.mob_timesheet.field_timesheet_details_elapsedts_elapsedtimes_job',
  },
  {
    field: 'project',
    control: 'project',
    lookup: 'Project',
    label: 'pta.form.mob_timesheet.field_timesheet_details_workdetails_project',
    elapsedLabel: 'pta.form.mob_timesheet.field_timesheet_details_elapsedts_elapsedtimes_project',
  },
  {
    field: 'team',
    control: 'team',
    lookup: 'Team',
    label: 'pta.form.mob_timesheet.field_timesheet_details_workdetails_team',
    elapsedLabel: 'pta.form.mob_timesheet.field_timesheet_details_elapsedts_elapsedtimes_team',
  },
  {
    field: 'department',
    control: 'department',
    lookup: 'Department',
    label: 'pta.form.mob_timesheet.field_timesheet_details_workdetails_department',
    elapsedLabel: 'pta.form.mob_timesheet.field_timesheet_details_elapsedts_elapsedtimes_department',
  },
  {
    field: 'docket',
    control: 'docket',
    lookup: 'Docket',
    label: 'pta.form.mob_timesheet.field_timesheet_details_workdetails_docket',
    elapsedLabel: 'pta.form.mob_timesheet.field_timesheet_details_elapsedts_elapsedtimes_docket',
  },
] as const;
