/**
 * Names as fixed strings what can be wrong with a date entry: it is empty, a single date is
 * malformed, incomplete or not allowed, or a range ends before it starts.
 */
export enum DateRequiredCode {
  MissingValue = 'missing_value',
}

/** What is wrong with a typed date. */
export enum DateValidationCode {
  InvalidDate = 'invalid_date',
  InvalidYearLength = 'invalid_year_length',
  MissingDay = 'day_missing',
  MissingMonth = 'month_missing',
  MissingYear = 'year_missing',
  MissingDayMonth = 'day_and_month_missing',
  MissingDayYear = 'day_and_year_missing',
  MissingMonthYear = 'month_and_year_missing',
  DisabledDate = 'disabled_date',
  PriorToMinDate = 'prior_to_min_date',
  PosteriorToMaxDate = 'posterior_to_max_date',
}

export enum DateRangeValidationCode {
  EndDateBeforeStartDate = 'end_date_before_start_date',
}
