/*
 * Defines the filter chips of the swap pages as constants and gives each one the translation key
 * of its label.
 */
import type { PtaSwapFilterType } from '@tovira/time/pta';

/**
 * `satisfies` checks the values against the filter type without widening them, so that
 * `FilterChip` stays a union of literals.
 */
export const filterSelectNames = {
  TEAM: 'team',
  DEPARTMENT: 'department',
  PROJECT: 'project',
  DOCKET: 'docket',
} as const satisfies Record<string, PtaSwapFilterType>;

/** In the order in which they are shown. */
export const FilterChips = {
  JOB_QUALIFIED: 'jobQualified',
  NOT_SCHEDULED: 'notScheduled',
  ...filterSelectNames,
} as const;
export type FilterChip = (typeof FilterChips)[keyof typeof FilterChips];

/**
 * Keyed by `FilterChip`, so a new chip without a label doesn't compile.
 */
export const FILTER_LABELS: Record<FilterChip, string> = {
  jobQualified: 'pta.schedule.job_qualified',
  notScheduled: 'pta.mob_not_scheduled',
  team: 'pta.form.mob_schedule.field_myschedule_swapshift_filter_team',
  department: 'pta.form.mob_schedule.field_myschedule_swapshift_filter_dept',
  project: 'pta.form.mob_schedule.field_myschedule_swapshift_filter_proj',
  docket: 'pta.form.mob_schedule.field_myschedule_swapshift_filter_dock',
};
