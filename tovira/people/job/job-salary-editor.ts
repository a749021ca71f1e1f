import type { AbstractControl } from '@angular/forms';
import { haveSameContents } from '@tovira/core/http/contents-of';
import { dayOf } from '@tovira/ui/forms';
import { isoDay, localDay } from '@tovira/ui/formats/local-days';
import type { JobChange } from './job-api';
import {
  createJobSalaryForm,
  fieldsOf,
  withOwnTerms,
  type JobSalaryData,
  type JobSalaryForm,
  type Values,
} from './job-salary-form';
import { JobSalaryRules } from './job-salary-rules';
import type { JobSalaryFormState } from './salary-change';

/** How far ahead a new job or salary can be planned. */
const YEARS_AHEAD = 5;

/** One change while it is entered. Tells the rules what the user enters, and writes into the fields what follows from it. */
export class JobSalaryEditor {
  readonly data: JobSalaryData;
  readonly rules: JobSalaryRules;
  readonly form: JobSalaryForm;
  readonly pickableStartDate: string | undefined;
  readonly pickableEndDate: string;

  private readonly fields: [keyof Values, AbstractControl][];
  private isWriting = false;

  constructor(data: JobSalaryData, initialState: JobSalaryFormState, canEditBoth: boolean) {
    this.data = withOwnTerms(data);
    this.rules = new JobSalaryRules(this.data, initialState, canEditBoth);
    const last = localDay();
    last.setFullYear(last.getFullYear() + YEARS_AHEAD);
    this.pickableEndDate = isoDay(last);
    this.pickableStartDate = data.profile.hireDate && isoDay(data.profile.hireDate);
    this.form = createJobSalaryForm(data.orgLevels, { first: this.pickableStartDate, last: this.pickableEndDate });
    this.fields = Object.entries(fieldsOf(this.form)) as [keyof Values, AbstractControl][];
    for (const [name, control] of this.fields) {
      control.addValidators(() => this.rules.errors()[name] || null);
      control.valueChanges.subscribe(value => {
        // Selects also emit what is written into them.
        if (this.isWriting || haveSameContents(value, this.rules.values()[name])) return;
        this.rules.enter(name, value as never);
        this.writeFields(name);
      });
    }
    this.writeFields();
  }

  /** Null while a field of the parts that are switched on is wrong. */
  toRequest(): JobChange | null {
    const { job, salary, reason, payroll } = this.form.controls;
    const [changesJob, changesSalary] = [this.rules.changesJob(), this.rules.changesSalary()];
    if (reason.invalid || payroll.invalid || (changesJob && job.invalid) || (changesSalary && salary.invalid))
      return null;
    const { effectiveDate, reason: reasonCode, comments } = reason.getRawValue();
    return {
      effectiveDate: dayOf(effectiveDate)!,
      reasonCode: reasonCode!,
      comments: comments?.trim() ?? '',
      ...this.rules.changes(),
    };
  }

  /** @param typed is left alone: the user may not have finished */
  private writeFields(typed?: keyof Values): void {
    const [values, disabled] = [this.rules.values(), this.rules.disabled()];
    this.isWriting = true;
    for (const [name, control] of this.fields) {
      if (name !== typed && !haveSameContents(control.value, values[name]))
        control.setValue(values[name], { emitEvent: false });
      if (control.disabled !== !!disabled[name]) control[disabled[name] ? 'disable' : 'enable']({ emitEvent: false });
    }
    for (const [, control] of this.fields) control.updateValueAndValidity({ emitEvent: false });
    this.isWriting = false;
  }
}
