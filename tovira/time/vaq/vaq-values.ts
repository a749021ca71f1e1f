/** The value sets that the vaq screens and their server share. Plain data. */

export const VAQ_API_DATE_FORMAT = 'YYYY-MM-DD';

/** Decimals of a duration in hours. */
export const VAQ_DURATION_PRECISION = 2;

export enum VaqProductArea {
  /** Time off. */
  TOA = 'toa',
  /** The clock and the timesheets. */
  TA = 'ta',
  SCHED = 'sched',
}

/** An area, as the enum value or its plain text. */
export type VaqProduct = `${VaqProductArea}`;

export enum DurationTimeFormatDisplayOption {
  HOURS_AND_MINUTES = 'HOURS_AND_MINUTES',
  HOURS = 'HOURS',
}

export enum VaqCurrencyLocale {
  US = 'US',
  CAEN = 'CAEN',
  CAFR = 'CAFR',
  JP = 'JP',
}

export enum VaqPunchType {
  CHECK_IN = 'CHECK_IN',
  CHECK_OUT = 'CHECK_OUT',
  MEAL_START = 'MEAL_START',
  MEAL_END = 'MEAL_END',
  BREAK_START = 'BREAK_START',
  BREAK_END = 'BREAK_END',
  PUNCH = 'PUNCH',
  TRANSFER = 'TRANSFER',
  CALL_BACK_IN = 'CALL_BACK_IN',
  CALL_BACK_OUT = 'CALL_BACK_OUT',
}

export enum LaborMetricValueType {
  CHOICE = 'CHOICE',
  CURRENCY = 'CURRENCY',
  DECIMAL = 'DECIMAL',
  INT = 'INT',
  MULTI_CHOICE = 'MULTI_CHOICE',
  TEXT = 'TEXT',
}

/** How a company wants time codes, pay types and labor metric choices to be named. */
export enum LaborMetricDisplayType {
  CODE = 'CODE',
  DESCRIPTION = 'DESCRIPTION',
  CODE_AND_DESCRIPTION = 'CODE_AND_DESCRIPTION',
}

export enum VaqEmploymentStatus {
  ACTIVE = 'ACTIVE',
  LEAVE_OF_ABSENCE = 'LEAVE_OF_ABSENCE',
  SUSPENDED = 'SUSPENDED',
  ON_STRIKE = 'ON_STRIKE',
  TERMINATED = 'TERMINATED',
  RELEASED = 'RELEASED',
}
