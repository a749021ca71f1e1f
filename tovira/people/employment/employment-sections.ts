/*
 * Builds the job, salary and payroll sections of the employment page. Each section component takes
 * an employee id, follows the streams for it and decides whether there is enough to show; the
 * views below them get ready values through inputs. Edit clicks travel up as events to the
 * section, which opens the shared job and salary form in the matching state. The sections don't
 * start the loading of job or salary themselves, so the page has to see to that.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { EmployeeDataService, PayTypeCode, type EmployeeId, type JobInfo, type SalaryInfo } from '@tovira/core/people';
import { WorkflowJobCode } from '@tovira/core/workflow';
import { PlaSharedModule } from '@tovira/ui';
import { PAY_FREQUENCY_TEXTS } from '../code-texts';
import { EmployeeRightsService, JOB_FLAGS } from '../employee-rights.service';
import { follow } from '../follow';
import { isWorkAddress, workAddressOf } from '../format-address';
import { CalculationsPopoverComponent } from '../job/calculations';
import { ChangeIndicatorComponent } from '../job/change-indicator.component';
import { JobSalaryActionsService } from '../job/job-salary-actions.service';
import { JobSalaryFormService } from '../job/job-salary-form.service';
import { JobSalaryFormState, lastSalaryChange } from '../job/salary-change';
import { EmployeeInfoService } from './employee-info.service';
import { EmploymentInfoComponent, editAction } from './employment-info.component';
import { PendingJobChangesComponent } from './pending-changes.component';

/**
 * Shows a spinner until both profile and employee record are there, because the child requires
 * them. Job information isn't waited for: it may be null, and the child then shows what the
 * profile has. Editing needs the right to edit and an employee without termination information.
 */
@Component({
  selector: 'pla-job-salary-section',
  imports: [EmploymentInfoComponent, PlaSharedModule],
  template: `
    @let shownProfile = profile();
    @let record = employee();
    @if (shownProfile && record) {
      <pla-employment-info
        [id]="id()"
        [profile]="shownProfile"
        [employee]="record"
        [jobInfo]="jobInfo()"
        [workAddress]="workAddress()"
        [rows]="shownProfile.orgLevels"
        [canEdit]="canEdit() && !record.terminationInfo"
        (editJob)="editJob()" />
    } @else {
      <pla-list-spinner />
    }
  `,
})
export class JobSalarySectionComponent {
  private readonly employees = inject(EmployeeDataService);
  private readonly employeeInfoService = inject(EmployeeInfoService);
  private readonly jobSalaryActions = inject(JobSalaryActionsService);
  private readonly jobSalaryForm = inject(JobSalaryFormService);

  readonly id = input.required<EmployeeId>();

  /**
   * `follow` switches to the new employee's stream when the id changes. Before a first value the
   * signal is undefined, which the template treats as still loading.
   */
  protected readonly profile = follow(this.id, id => this.employees.getProfileById(id));
  protected readonly employee = follow(this.id, id => this.employees.getEmployeeById(id));
  protected readonly jobInfo = follow(this.id, id => this.employeeInfoService.getJobInfo$(id));
  protected readonly canEdit = follow(this.id, id => this.jobSalaryActions.canEditJobAndSalary(id));
  /**
   * `||` and not `??`, so a work address with an empty description also falls back to the text
   * that `workAddressOf` puts together from the profile.
   */
  protected readonly workAddress = computed(
    () => this.profile()?.addresses?.find(isWorkAddress)?.description || workAddressOf(this.profile()),
  );

  /**
   * The same form serves job and salary; the state passed here selects the job part.
   */
  protected editJob(): void {
    this.jobSalaryForm.open(this.id(), JobSalaryFormState.Job);
  }
}

/**
 * Expects job and salary to be present, which the section around it ensures. The pay type picks
 * the main figure: with an hourly pay type and rates of 20 hourly and 41600 annual, the figure is
 * 20 under the hourly label; with another pay type it is 41600 under the annual one. The list of
 * rates beneath gets all four values either way.
 */
@Component({
  selector: 'pla-salary-detail',
  imports: [CalculationsPopoverComponent, ChangeIndicatorComponent, PendingJobChangesComponent, PlaSharedModule],
  template: `
    @let salary = salaryInfo();
    @let rates = salary.rates;
    <pla-section-heading [label]="'pellora.Salary' | translate" [actions]="actions()" />
    <div class="pla-surface">
      <pla-pending-job-changes *plaRequiredFlags="['INBOX_COUNTS_PELLORA']" [id]="id()" [jobCode]="jobCode" />
      <div class="pla-divided">
        <pla-figure [label]="(isHourly() ? 'pellora.HourlyRate' : 'mobile.people.annualSalary') | translate">
          {{ (isHourly() ? rates.hourly : rates.annual) | plaCurrency: salary.currencyCode : null : null : 4 | async }}
        </pla-figure>
        <pla-pay-rates
          [currencyCode]="salary.currencyCode"
          [hourly]="rates.hourly"
          [weekly]="rates.weekly"
          [period]="rates.period"
          [annual]="rates.annual" />
        @if (jobInfo().payScaleCode; as scale) {
          <pla-detail inline [label]="'pellora.PayScale' | translate">{{ scale.description }}</pla-detail>
        }
        @if (jobInfo().payScalesStepDetails; as step) {
          <pla-detail inline [label]="'mobile.people.payScaleStepNumber' | translate">{{ step.stepNo }}</pla-detail>
        }
        @if (lastChange(); as change) {
          <pla-detail inline [label]="'mobile.people.lastChange' | translate">
            @if (change.isOfHourlyRate) {
              {{ 'pellora.HourlyRate' | translate }}
            }
            <pla-change-indicator [percent]="change.percent" [rise]="change.isRise" />
            {{ 'pellora.on' | translate }} {{ change.date | plaDate }}
          </pla-detail>
        }
      </div>
    </div>
  `,
})
export class SalaryDetailComponent {
  readonly id = input.required<EmployeeId>();
  readonly jobInfo = input.required<JobInfo>();
  readonly salaryInfo = input.required<SalaryInfo>();
  /**
   * The parent has already weighed rights and termination, so this component shows the button
   * without checking again.
   */
  readonly showEditSalaryBtn = input(false);
  readonly editSalary = output();

  protected readonly jobCode = WorkflowJobCode.Salary;
  /**
   * Decides both the label and the amount of the main figure, so the two can't disagree. A pay
   * type other than hourly, or none, gives the annual salary.
   */
  protected readonly isHourly = computed(() => this.jobInfo().payType === PayTypeCode.HOURLY);
  /**
   * Derived from the salary information alone. A result of null or undefined hides the row of the
   * last change.
   */
  protected readonly lastChange = computed(() => lastSalaryChange(this.salaryInfo()));
  protected readonly actions = computed(() =>
    this.showEditSalaryBtn() ? [editAction('edit-salary', () => this.editSalary.emit())] : [],
  );
}

/** Shows nothing if the gateway withholds the salary from the user. */
@Component({
  selector: 'pla-salary-section',
  imports: [SalaryDetailComponent],
  template: `
    @let job = jobInfo();
    @let salary = salaryInfo();
    @if (job && salary) {
      <pla-salary-detail
        [id]="id()"
        [jobInfo]="job"
        [salaryInfo]="salary"
        [showEditSalaryBtn]="showEditSalaryBtn()"
        (editSalary)="editSalary()" />
    }
  `,
})
export class SalarySectionComponent {
  private readonly employees = inject(EmployeeDataService);
  private readonly employeeInfoService = inject(EmployeeInfoService);
  private readonly jobSalaryActions = inject(JobSalaryActionsService);
  private readonly jobSalaryForm = inject(JobSalaryFormService);

  readonly id = input.required<EmployeeId>();

  /**
   * Null and undefined are treated alike in this section: without both job and salary nothing is
   * rendered, not even a heading or a spinner.
   */
  protected readonly jobInfo = follow(this.id, id => this.employeeInfoService.getJobInfo$(id));
  protected readonly salaryInfo = follow(this.id, id => this.employeeInfoService.getSalaryInfo$(id));
  private readonly employee = follow(this.id, id => this.employees.getEmployeeById(id));
  private readonly canEdit = follow(this.id, id => this.jobSalaryActions.canEditJobAndSalary(id));
  /**
   * `!!` turns a right that isn't known yet into false, so the button doesn't appear before the
   * answer. For example, a right of true with termination information present gives true && false,
   * and the button stays away.
   */
  protected readonly showEditSalaryBtn = computed(() => !!this.canEdit() && !this.employee()?.terminationInfo);

  /**
   * Runs on the event from the detail view and opens the form that the job section uses too, this
   * time at the salary.
   */
  protected editSalary(): void {
    this.jobSalaryForm.open(this.id(), JobSalaryFormState.Salary);
  }
}

/**
 * Each optional row has its own test. The pay group shows its code if there is no description.
 * Scheduled hours are compared with 0 and not tested for truth, so 0 hours are shown while -1
 * hides the row. The currency row needs the salary, and the others do without it.
 */
@Component({
  selector: 'pla-payroll-view',
  imports: [PlaSharedModule],
  template: `
    @let job = jobInfo();
    <pla-section-heading [label]="'pellora.Payroll' | translate" />
    <div class="pla-surface pla-divided">
      <pla-detail [label]="'pellora.PayGroup' | translate">{{
        job.payGroupDescription ?? job.payGroupCode
      }}</pla-detail>
      @if (payFrequencies[job.payPeriodCode]; as frequency) {
        <pla-detail [label]="'pellora.PayFrequency' | translate">{{ frequency | translate }}</pla-detail>
      }
      @if (job.scheduledHours >= 0) {
        <pla-detail [label]="'pellora.ScheduledHours' | translate">{{ job.scheduledHours }}</pla-detail>
      }
      @if (salaryInfo(); as salary) {
        <pla-detail [label]="'pellora.PayCurrency' | translate">{{ salary.currencyCode }}</pla-detail>
      }
    </div>
  `,
})
export class PayrollViewComponent {
  readonly jobInfo = input.required<JobInfo>();
  /** Null if the gateway withholds the salary from the user. */
  readonly salaryInfo = input.required<SalaryInfo | null>();

  /**
   * Texts by pay period code. A code without an entry hides the frequency row.
   */
  protected readonly payFrequencies = PAY_FREQUENCY_TEXTS;
}

/**
 * `salary !== undefined` lets null through on purpose: undefined means no value has arrived yet,
 * null means there is no salary to show. With job present and salary null the section appears
 * without the currency row, whereas the salary section disappears.
 */
@Component({
  selector: 'pla-payroll-section',
  imports: [PayrollViewComponent],
  template: `
    @let job = jobInfo();
    @let salary = salaryInfo();
    @if (canViewPayroll() && job && salary !== undefined) {
      <pla-payroll-view [jobInfo]="job" [salaryInfo]="salary" />
    }
  `,
})
export class PayrollSectionComponent {
  private readonly rights = inject(EmployeeRightsService);
  private readonly employeeInfoService = inject(EmployeeInfoService);

  readonly id = input.required<EmployeeId>();

  /**
   * One of the flags is enough. `hasAnyFor` makes no exception for the user's own record, and it
   * requests the flags when subscribed. Until an answer arrives the signal is undefined and the
   * section stays hidden.
   */
  protected readonly canViewPayroll = follow(this.id, id => this.rights.hasAnyFor(id, JOB_FLAGS));
  protected readonly jobInfo = follow(this.id, id => this.employeeInfoService.getJobInfo$(id));
  protected readonly salaryInfo = follow(this.id, id => this.employeeInfoService.getSalaryInfo$(id));
}
