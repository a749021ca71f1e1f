/** The pattern of moment for a day. @public */
export const PTM_DATE_FORMAT = 'YYYY-MM-DD';
export const PTM_PAGE_SIZE = 20;

/** Decimals of hours and days. */
export const PTM_HOURS_PRECISION = 2;
/** Other names of `PTM_HOURS_PRECISION`. @public */
export { PTM_HOURS_PRECISION as HOURS_PRECISION, PTM_HOURS_PRECISION as PtmHoursPrecision };

/** The kinds of entries that a timesheet shows and edits. */
export enum PtmTimesheetEditMode {
  DETAIL = 'DETAIL',
  HOURLY = 'HOURLY',
  BOTH = 'BOTH',
  NONE = 'NONE',
}

export enum OptionSelectorTheme {
  Default = 1,
  Simple = 2,
}
