import { FormControl, FormGroup, FormRecord, Validators, type AbstractControl, type ValidatorFn } from '@angular/forms';
import type { LocalizedString } from '@frame/contracts';
import {
  PayTypeCode,
  type Code,
  type EmployeeProfile,
  type EmployeeRecord,
  type JobInfo,
  type PayRates,
  type PayStep,
  type SalaryInfo,
} from '@tovira/core/people';
import { changesOf } from '@tovira/core/http/record-writes';
import { dayOf, maxDate, minDate } from '@tovira/ui/forms';
import { SelectorMode, type OptionSelectorConfiguration, type SelectorOption } from '@tovira/ui/option-selector';
import type { JobHistoryRecord } from '../history/history-api';
import {
  COMMENT_MAX_LENGTH,
  RateFrequency,
  type JobChange,
  type JobGroup,
  type JobRecord,
  type JobTerms,
  type OrgLevel,
  type OrgLevelValue,
  type PayGroup,
  type PayScale,
} from './job-api';
import type { JobReferenceData } from './job-reference-data.service';
import { stepsInForce } from './pay-rates';

/** The form's initial data. */
export interface JobSalaryData extends JobReferenceData {
  profile: EmployeeProfile;
  jobInfo: JobInfo;
  salaryInfo: SalaryInfo | null;
  manager: EmployeeRecord | null;
  /** With the changes that are planned. Null for users who may not see it. */
  history: JobHistoryRecord[] | null;
}

/** Adds to the lists what the employee has, although the company no longer offers it: they can keep it. */
export function withOwnTerms(data: JobSalaryData): JobSalaryData {
  const { profile, jobInfo, jobs, jobGroups, payGroups, employeeTypes } = data;
  const add = <Item extends Code>(list: Item[], own: Item | null | false | undefined | '') =>
    own && !list.some(({ code }) => code === own.code) ? [own, ...list] : list;
  const { jobCode, jobGroupCode, payGroupCode, payScaleCode } = jobInfo;
  const job = jobCode && {
    code: jobCode,
    description: profile.jobTitle || jobCode,
    jobGroupCodes: jobGroupCode ? [jobGroupCode] : [],
    payScalesCodes: payScaleCode ? [payScaleCode.code] : [],
  };
  return {
    ...data,
    // A company without any jobs offers no choice.
    jobs: jobs.length ? add<JobRecord>(jobs, job) : jobs,
    jobGroups: add(jobGroups, jobGroupCode && { code: jobGroupCode, description: jobGroupCode }),
    payGroups: add<PayGroup>(
      payGroups,
      payGroupCode && { code: payGroupCode, description: jobInfo.payGroupDescription ?? payGroupCode },
    ),
    employeeTypes: add(employeeTypes, jobInfo.employeeTypeCode),
    hourlySalariedList: add(data.hourlySalariedList, jobInfo.salaryOrHourlyCode),
    fullPartTimeList: add(data.fullPartTimeList, jobInfo.fullOrPartTimeCode),
  };
}

/** The value of the option for no job group. */
export const defaultJobGroup: JobGroup = { code: '', description: '' };
const NONE: LocalizedString = { translationKey: 'pellora.None' };

export const optionOf = <Item extends Code>(item: Item): SelectorOption<Item> => ({
  value: item,
  label: item.code ? { value: item.description } : NONE,
});

export const managerOption = ({ id, fullName, jobTitle }: EmployeeRecord): SelectorOption<string> => ({
  value: id,
  label: { value: fullName },
  subLabel: { value: jobTitle },
});

/** For a select whose control holds a code. */
export const codeChoice = (
  codes: Code[],
  label = (text: string): LocalizedString => ({ value: text }),
): OptionSelectorConfiguration => ({
  mode: SelectorMode.SINGLE_SELECT,
  options: codes.map(({ code, description }) => ({ value: code, label: label(description) })),
});

/** Without a group every job is offered. */
export const getFilteredJobs = (jobs: JobRecord[], groupCode: string | undefined) =>
  groupCode ? jobs.filter(({ jobGroupCodes }) => jobGroupCodes?.includes(groupCode)) : jobs;

export const JobSalaryValidators = {
  effectiveDate:
    (payScale: PayScale | null): ValidatorFn =>
    ({ value }) => {
      const day = dayOf(value);
      return day && payScale && !stepsInForce(payScale, day) ? { effectiveDate: true } : null;
    },
  payScaleDate:
    (day: string | null): ValidatorFn =>
    ({ value }: AbstractControl<PayScale | null>) =>
      value?.stepInfos && day && !stepsInForce(value, day) ? { payScaleDate: true } : null,
  jobPayScale:
    (payScales: readonly PayScale[]): ValidatorFn =>
    ({ value }: AbstractControl<SelectorOption<JobRecord>[] | null>) => {
      const job = value?.[0]?.value;
      const codes = job?.payScalesCodes;
      if (!codes || !(job.usePayScales || codes.length)) return null;
      return payScales.some(({ code }) => codes.includes(code)) ? null : { payScaleEmpty: true };
    },
};

/** The controls of the searchable selects hold the chosen option in a list. */
const selection = <Item extends Code>(item: Item | undefined, validators: ValidatorFn[] = []) =>
  new FormControl(item ? [optionOf(item)] : [], { nonNullable: true, validators });

/** The profile names the values of its org levels by their descriptions. */
export function presetOrgLevel({ level, values }: OrgLevel, profile: EmployeeProfile): OrgLevelValue | undefined {
  const current = profile.orgLevels?.find(entry => entry.level === level);
  return values.find(({ description }) => description === current?.value);
}

export const frequencyOf = (payType: string | null) =>
  payType === PayTypeCode.HOURLY ? RateFrequency.HOURLY : RateFrequency.ANNUAL;

/** Without the job's terms and the pay, which depend on the effective date. */
export function createJobSalaryForm(
  { profile, jobInfo, manager, ...lists }: JobSalaryData,
  dates: { first?: string; today: string; last: string },
) {
  const form = new FormGroup({
    formToggle: new FormControl(false, { nonNullable: true }),
    job: new FormGroup({
      job: selection(
        lists.jobs.find(({ code }) => code === jobInfo.jobCode),
        [Validators.required],
      ),
      jobGroup: selection(lists.jobGroups.find(({ code }) => code === jobInfo.jobGroupCode) ?? defaultJobGroup),
      alternateTitle: new FormControl(jobInfo.altJobTitle ?? ''),
      hourlySalaried: new FormControl(jobInfo.salaryOrHourlyCode?.code ?? null),
      fullPartTime: new FormControl(jobInfo.fullOrPartTimeCode?.code ?? null),
      employeeType: new FormControl(jobInfo.employeeTypeCode?.code ?? null),
      employeeNumber: new FormControl(jobInfo.employeeNumber ?? null),
      manager: new FormControl(manager ? [managerOption(manager)] : [], { nonNullable: true }),
      orgLevels: new FormRecord(
        Object.fromEntries(lists.orgLevels.map(level => [level.level, selection(presetOrgLevel(level, profile))])),
      ),
    }),
    salary: new FormGroup({
      rate: new FormControl<number | null>(null, Validators.required),
      frequency: new FormControl<keyof PayRates | null>(frequencyOf(jobInfo.payType), Validators.required),
      percent: new FormControl<number | null>(0),
      payScales: new FormControl<PayScale | null>(null),
      payScalesStepDetails: new FormControl<PayStep | null>(null),
    }),
    reason: new FormGroup({
      effectiveDate: new FormControl<string | null>(dates.today, [
        Validators.required,
        minDate(dates.first),
        maxDate(dates.last),
      ]),
      reason: new FormControl<string | null>(null, Validators.required),
      comments: new FormControl('', Validators.maxLength(COMMENT_MAX_LENGTH)),
    }),
    payroll: new FormGroup({
      payGroup: new FormControl<string | null>(null),
      scheduledHours: new FormControl<number | null>(null),
    }),
  });
  if (!lists.jobs.length) form.controls.job.controls.job.disable();
  return form;
}

export type JobSalaryForm = ReturnType<typeof createJobSalaryForm>;

/** The terms that the form shows. */
export function termsIn(form: JobSalaryForm, currencyCode: string | null): JobTerms {
  const { job, salary, payroll } = form.getRawValue();
  const codeOf = ([option]: SelectorOption<Code>[]) => option?.value.code ?? '';
  return {
    payroll: { payGroupCode: payroll.payGroup, scheduledHours: payroll.scheduledHours },
    job: {
      jobCode: codeOf(job.job),
      jobGroupCode: codeOf(job.jobGroup) || null,
      alternateTitle: job.alternateTitle?.trim() || null,
      salaryOrHourlyCode: job.hourlySalaried,
      fullOrPartTimeCode: job.fullPartTime,
      employeeTypeCode: job.employeeType,
      employeeNumber: job.employeeNumber?.trim() || null,
      managerId: job.manager[0]?.value ?? null,
      orgLevels: Object.fromEntries(
        Object.entries(job.orgLevels)
          .filter(([, options]) => options.length)
          .map(([level, options]) => [level, codeOf(options)]),
      ),
    },
    salary: {
      rate: salary.rate!,
      frequency: salary.frequency!,
      currencyCode,
      payScaleCode: salary.payScales?.code ?? null,
      stepNo: salary.payScalesStepDetails?.stepNo ?? null,
    },
  };
}

/**
 * Makes the request, with only the parts that are switched on, and only what the user has changed in them.
 *
 * @param shown the terms with which the form opened
 */
export function toJobChange(
  form: JobSalaryForm,
  shown: JobTerms,
  entered: JobTerms,
  parts: { job: boolean; salary: boolean },
): JobChange {
  const { effectiveDate, reason, comments } = form.getRawValue().reason;
  const { orgLevels, ...job } = changesOf(shown.job, entered.job);
  return {
    effectiveDate: dayOf(effectiveDate)!,
    reasonCode: reason!,
    comments: comments?.trim() ?? '',
    payroll: changesOf(shown.payroll, entered.payroll),
    ...(parts.job && {
      job: { ...job, ...(orgLevels && { orgLevels: changesOf(shown.job.orgLevels, orgLevels) as typeof orgLevels }) },
    }),
    ...(parts.salary && { salary: changesOf(shown, entered).salary ?? {} }),
  };
}
