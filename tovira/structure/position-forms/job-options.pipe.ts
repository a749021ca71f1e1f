/*
 * Turns jobs into the options of a searchable single select, each option carrying the whole job
 * record as its value.
 */
import { Pipe, type PipeTransform } from '@angular/core';
import { SelectorMode, type OptionSelectorConfiguration } from '@tovira/ui/option-selector';
import type { JobRecord } from '../core';

/**
 * A job titled "Clerk" with the code "C1" gives "Clerk (C1)"; without a code only the title is
 * left.
 */
export const labelOfJob = ({ jobTitle = '', jobCode }: Partial<JobRecord>): string =>
  jobCode ? `${jobTitle} (${jobCode})` : jobTitle;

/** The jobs as options for a `pla-select`; undefined while they are loading. */
@Pipe({ name: 'jobOptions' })
export class JobOptionsPipe implements PipeTransform {
  transform(jobs: readonly JobRecord[] | undefined): OptionSelectorConfiguration<JobRecord> {
    const options = jobs?.map(job => ({ value: job, label: { value: labelOfJob(job) } }));
    return { mode: SelectorMode.SINGLE_SELECT, enableSearch: true, options };
  }
}
