import { Pipe, type PipeTransform } from '@angular/core';
import { SelectorMode, type OptionSelectorConfiguration } from '@tovira/ui/option-selector';
import type { JobRecord } from '../core';

/** The jobs as options for a `pla-select`; undefined while they are loading. */
@Pipe({ name: 'jobOptions' })
export class JobOptionsPipe implements PipeTransform {
  transform(jobs: readonly JobRecord[] | undefined): OptionSelectorConfiguration<JobRecord> {
    const options = jobs?.map(job => ({ value: job, label: { value: `${job.jobTitle} (${job.jobCode})` } }));
    return { mode: SelectorMode.SINGLE_SELECT, enableSearch: true, options };
  }
}
