/*
 * Turns jobs into row objects with translated texts and control properties for the two job tables.
 * The row types are derived from what the functions return, so a new cell changes the type, and
 * the matching column names must then have an entry for it.
 */
import type { Job, MappedJob } from '../core';
import type { ListQuery } from './paging';

type Translate = (key: string) => string;

export const ALIGN_LEFT = 'left';
export const ALIGN_CENTER = 'center';
export const ZUV_LABEL = 'zuv-label';

/**
 * An empty name falls back as well, because || treats '' like a missing value.
 */
export const nameOf = (job: Job, translate: Translate): string =>
  job.displayValue || translate('cxhr.job.notSpecified');

/**
 * Only the first mapping is shown. With one, the related cell is a chip with that job's name and
 * the status is a success; without one, the cell becomes a button and the status a warning.
 */
export function toJobRow(job: MappedJob, translate: Translate) {
  const related = job.jobMappings?.[0];
  return {
    jobId: job.jobId,
    data: {
      displayValue: { text: nameOf(job, translate) },
      'jobMappings.displayValue': related
        ? { component: 'zuv-chip', text: nameOf(related, translate) }
        : { component: 'zuv-button', text: translate('cxhr.job.notSynced') },
      hasMappedJobs: {
        text: translate(related ? 'cxhr.job.synced' : 'cxhr.job.notSynced'),
        props: related
          ? { color: 'success', name: 'checkmark-circle-sharp', size: 'small' }
          : { color: 'warning', name: 'warning', size: 'small' },
      },
    },
  };
}

export type JobRow = ReturnType<typeof toJobRow>;
export type JobColumnNames = Record<keyof JobRow['data'] | 'actions', { label: string }>;

/** The rows of the query's page, from the list of all candidates. */
export function toCandidateRows(candidates: Job[], { pageNumber, perPageCount }: ListQuery, translate: Translate) {
  // For page 2 with 5 per page, start is 5; of 7 candidates the slice then holds the last two,
  // with index 5 and 6. A page past the end gives no rows.
  const start = (pageNumber - 1) * perPageCount;
  return candidates.slice(start, start + perPageCount).map((candidate, offset) => ({
    index: start + offset,
    data: {
      radioButton: {
        component: 'zuv-radio-button',
        props: { value: candidate, name: 'jobCandidateTable', class: 'job-mapping-candidate-radio-button' },
      },
      displayValue: { component: ZUV_LABEL, text: nameOf(candidate, translate) },
    },
  }));
}

export type CandidateRow = ReturnType<typeof toCandidateRows>[number];
export type CandidateColumnNames = Record<keyof CandidateRow['data'], { align: string; label: string }>;
