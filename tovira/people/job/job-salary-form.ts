/*
 * Translates between the employee's records, the controls of the form and the terms that are
 * compared and sent. On the way in, withOwnTerms completes the lists, and the option helpers turn
 * their items into choices. createJobSalaryForm builds the empty controls, and fieldsOf flattens
 * their groups so that rules can address a field by name. On the way out, termsIn reduces the
 * values to codes. The functions share no state and leave the lists they are given unchanged.
 */
import { FormControl, FormGroup, FormRecord, Validators } from '@angular/forms';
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
import { maxDate, minDate } from '@tovira/ui/forms';
import { SelectorMode, type OptionSelectorConfiguration, type SelectorOption } from '@tovira/ui/option-selector';
import type { JobHistoryRecord } from '../history/history-api';
import {
  COMMENT_MAX_LENGTH,
  RateFrequency,
  type JobGroup,
  type JobRecord,
  type JobTerms,
  type OrgLevel,
  type OrgLevelValue,
  type PayGroup,
  type PayScale,
} from './job-api';
import type { JobReferenceData } from './job-reference-data.service';

/** The form's initial data. */
export interface JobSalaryData extends JobReferenceData {
  profile: EmployeeProfile;
  jobInfo: JobInfo;
  /**
   * Null is possible only when the form was opened for the job.
   */
  salaryInfo: SalaryInfo | null;
  manager: EmployeeRecord | null;
  /** With the changes that are planned. Null for users who may not see it. */
  history: JobHistoryRecord[] | null;
}

/** Adds to the lists what the employee has, although the company no longer offers it: they can keep it. */
export function withOwnTerms(data: JobSalaryData): JobSalaryData {
  const { profile, jobInfo, jobs, jobGroups, payGroups, employeeTypes } = data;
  // The employee's own item goes first, unless its code is already listed; then the company's
  // entry is kept. With A and B in the list, an own C gives C, A, B, while an own B changes
  // nothing. Without an own item the same list comes back.
  const add = <Item extends Code>(list: Item[], own: Item | null | false | undefined | '') =>
    own && !list.some(({ code }) => code === own.code) ? [own, ...list] : list;
  const { jobCode, jobGroupCode, payGroupCode, payScaleCode } = jobInfo;
  // Built from what the employee's record says, so it carries at most one job group and one pay
  // scale. The group is needed for getFilteredJobs to find the job under it; without one, the job
  // shows only while no group is chosen.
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

/**
 * An empty code marks the option for no choice, such as defaultJobGroup. Its description is empty
 * as well, so it gets a translated label instead.
 */
export const optionOf = <Item extends Code>(item: Item): SelectorOption<Item> => ({
  value: item,
  label: item.code ? { value: item.description } : NONE,
});

/**
 * The value is only the id, which termsIn passes on as managerId.
 */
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

/** The profile names the values of its org levels by their descriptions. */
export function presetOrgLevel({ level, values }: OrgLevel, profile: EmployeeProfile): OrgLevelValue | undefined {
  const current = profile.orgLevels?.find(entry => entry.level === level);
  // The result is undefined if the profile has no entry for this level or if no value has that
  // exact description. If two values share a description, the first one is taken.
  return values.find(({ description }) => description === current?.value);
}

/**
 * Any pay type other than hourly counts as annual, null included.
 */
export const frequencyOf = (payType: string | null) =>
  payType === PayTypeCode.HOURLY ? RateFrequency.HOURLY : RateFrequency.ANNUAL;

/** `JobSalaryRules` says what the fields show. */
export function createJobSalaryForm(orgLevels: OrgLevel[], dates: { first?: string; last: string }) {
  // A function, because each field needs a control of its own. The value is a list even where one
  // option is chosen, and a reset brings back the empty list instead of null, so reading the first
  // option stays possible.
  const options = <Item>() => new FormControl<SelectorOption<Item>[]>([], { nonNullable: true });
  // Only checks that hold for every employee are set here. Others, such as whether a pay group is
  // required, depend on the employee's terms and come from the errors of `JobSalaryRules`. For the
  // job, the required validator also refuses an empty list. Org levels get one control each, with
  // the level as its key.
  return new FormGroup({
    formToggle: new FormControl(false, { nonNullable: true }),
    job: new FormGroup({
      job: new FormControl<SelectorOption<JobRecord>[]>([], { nonNullable: true, validators: Validators.required }),
      jobGroup: options<JobGroup>(),
      alternateTitle: new FormControl<string | null>(null),
      hourlySalaried: new FormControl<string | null>(null),
      fullPartTime: new FormControl<string | null>(null),
      employeeType: new FormControl<string | null>(null),
      employeeNumber: new FormControl<string | null>(null),
      manager: options<string>(),
      orgLevels: new FormRecord(Object.fromEntries(orgLevels.map(({ level }) => [level, options<OrgLevelValue>()]))),
    }),
    salary: new FormGroup({
      rate: new FormControl<number | null>(null, Validators.required),
      frequency: new FormControl<keyof PayRates | null>(null, Validators.required),
      percent: new FormControl<number | null>(null),
      payScales: new FormControl<PayScale | null>(null),
      payScalesStepDetails: new FormControl<PayStep | null>(null),
    }),
    reason: new FormGroup({
      effectiveDate: new FormControl<string | null>(null, [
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
}

/**
 * Derived from the function, so a control that is renamed or removed there shows up as a type
 * error wherever it is used.
 */
export type JobSalaryForm = ReturnType<typeof createJobSalaryForm>;

/** The fields that follow from others, or that others follow from. */
export const fieldsOf = ({ controls: { formToggle, job, salary, payroll, reason } }: JobSalaryForm) => ({
  formToggle,
  effectiveDate: reason.controls.effectiveDate,
  ...job.controls,
  ...salary.controls,
  ...payroll.controls,
});

/**
 * Field names must be unique across the groups, since a later spread in fieldsOf would replace an
 * earlier field. The reason and the comments aren't among them, as no other field depends on them.
 */
type Fields = ReturnType<typeof fieldsOf>;
export type Values = { [Name in keyof Fields]: Fields[Name]['value'] };

/**
 * `JobSalaryRules` passes both the employee's own values and the entered ones through here, so
 * that the two are compared in the same form. Pay is left out because it has a comparison of its
 * own.
 */
export function termsIn(
  values: Omit<Values, 'formToggle' | keyof JobSalaryForm['controls']['salary']['controls']>,
): Pick<JobTerms, 'payroll' | 'job'> {
  // Gives the code of the first option, or an empty string if there is none or the list is
  // undefined.
  const codeOf = ([option]: SelectorOption<Code>[] = []) => option?.value.code ?? '';
  // Empty entries become null, so that a title of only spaces equals no title and the option for
  // no job group equals no group. The job code is the exception and stays an empty string. Org
  // levels without a choice are left out: of a level 1 with value A and an empty level 2, only
  // level 1 remains.
  return {
    payroll: { payGroupCode: values.payGroup, scheduledHours: values.scheduledHours },
    job: {
      jobCode: codeOf(values.job),
      jobGroupCode: codeOf(values.jobGroup) || null,
      alternateTitle: values.alternateTitle?.trim() || null,
      salaryOrHourlyCode: values.hourlySalaried,
      fullOrPartTimeCode: values.fullPartTime,
      employeeTypeCode: values.employeeType,
      employeeNumber: values.employeeNumber?.trim() || null,
      managerId: values.manager[0]?.value ?? null,
      orgLevels: Object.fromEntries(
        Object.entries(values.orgLevels)
          .filter(([, options]) => options?.length)
          .map(([level, options]) => [level, codeOf(options)]),
      ),
    },
  };
}
