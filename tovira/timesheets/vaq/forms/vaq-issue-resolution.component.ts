import { Component, Input, computed, inject, type OnInit } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { Store } from '@ngrx/store';
import {
  vaqApiResolveIssue,
  vaqApiResolveIssueFailure,
  vaqApiResolveIssueSuccess,
  VaqTimeHelperService,
  type VaqIssueType,
  type VaqResolutionType,
  type VaqTimesheetIssue,
} from '@tovira/time/vaq';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { VaqEntryTextsService } from '../core/vaq-entry-texts.service';
import { selectConfigGroup } from '../core/vaq-timesheet.selectors';
import { dayAfter, instantOn, timeOfDay, toPickerValue } from '../core/zoned-times';
import { singleChoice } from './single-choice';
import { TimesheetForm } from './timesheet-form';

const required = () => new FormControl('', { nonNullable: true, validators: Validators.required });

/**
 * The first instant with this time after the existing punch, or the last one before it: the shift may cross midnight.
 */
function missingPunchAt(time: string, { date, startTime, endTime, timeZone }: VaqTimesheetIssue): string {
  const known = startTime ?? endTime;
  if (!known) return instantOn(date, time, timeZone);
  const there = toPickerValue(known, timeZone);
  const crossesMidnight = startTime ? time < timeOfDay(there) : time > timeOfDay(there);
  return instantOn(dayAfter(there.slice(0, 10), crossesMidnight ? (startTime ? 1 : -1) : 0), time, timeZone);
}

/** A manager resolves one issue. */
@Component({
  selector: 'vaq-issue-resolution',
  imports: [PlaForms, PlaSharedModule],
  template: `
    @let select = 'vaq.ta.controls.form.action.select' | translate;
    <pla-form
      [title]="vaqTimeHelperService.getIssueLabel(issue, issueTypes)"
      [subtitle]="issue.date | plaDate: 'materialDate'"
      [employeeId]="employeeId()"
      [submission]="submission"
      [submitLabel]="'vaq.ta.controls.form.action.resolve' | translate">
      @for (line of vaqTimeHelperService.getIssueText(issue); track line.key) {
        <p>{{ line.value | translate }}</p>
      }
      <form [formGroup]="form" (ngSubmit)="resolve()">
        <pla-form-item>
          <pla-select
            formControlName="selectedResolution"
            required
            [label]="'vaq.ta.page.manager.timesheet.issues.resolution' | translate"
            [placeholder]="select"
            [config]="resolutions" />
        </pla-form-item>
        @if (supplies() === 'TIME') {
          <pla-form-item>
            <pla-datetime-picker
              formControlName="punchTime"
              presentation="time"
              required
              [label]="getLabel() | translate"
              [placeholder]="select"
              [displayTimezone]="issue.timeZone" />
          </pla-form-item>
        } @else if (supplies() === 'TIME_CODE') {
          <pla-form-item>
            <pla-select
              formControlName="selectedTimeCode"
              required
              [label]="'vaq.ta.page.manager.timesheet.issues.timeCode' | translate"
              [placeholder]="select"
              [config]="timeCodeChoicesOfCurrentPersona()" />
          </pla-form-item>
        }
      </form>
    </pla-form>
  `,
})
export class VaqIssueResolutionComponent extends TimesheetForm implements OnInit {
  private readonly texts = inject(VaqEntryTextsService);
  private readonly configGroup = inject(Store).selectSignal(selectConfigGroup);
  protected readonly vaqTimeHelperService = inject(VaqTimeHelperService);

  @Input({ required: true }) issue!: VaqTimesheetIssue;
  @Input({ required: true }) issueTypes!: VaqIssueType[];
  @Input({ required: true }) resolutionTypes!: VaqResolutionType[];

  readonly form = new FormGroup({
    selectedResolution: required(),
    punchTime: required(),
    selectedTimeCode: required(),
  });

  private readonly chosen = toSignal(this.form.controls.selectedResolution.valueChanges);
  protected readonly supplies = computed(
    () => this.resolutionTypes.find(({ code }) => code === this.chosen())?.supplies,
  );
  protected readonly timeCodeChoicesOfCurrentPersona = computed(() =>
    singleChoice(
      (this.configGroup()?.timeCodeSettings ?? [])
        .filter(({ timeCode }) => timeCode.timeCodeDataType === 'TIME')
        .map(({ timeCode }) => ({ value: timeCode.code, label: { value: this.texts.timeCodeLabel(timeCode) } })),
    ),
  );
  protected resolutions = singleChoice([]);

  ngOnInit(): void {
    const fitting = this.resolutionTypes.filter(
      ({ issueTypes }) => !issueTypes || issueTypes.includes(this.issue.type),
    );
    this.resolutions = singleChoice(
      fitting.map(({ code, nameKey }) => ({ value: code, label: { translationKey: nameKey } })),
    );
    if (fitting.length === 1) this.form.controls.selectedResolution.setValue(fitting[0].code);
  }

  resolve(): void {
    const { selectedResolution, punchTime, selectedTimeCode } = this.form.getRawValue();
    const [needsTime, needsCode] = [this.supplies() === 'TIME', this.supplies() === 'TIME_CODE'];
    if (!selectedResolution || (needsTime && !punchTime) || (needsCode && !selectedTimeCode)) return;
    const { date, type, startTime, endTime } = this.issue;
    void this.submission.send(
      vaqApiResolveIssue({
        timesheet: this.timesheet,
        date,
        issue: { type, startTime, endTime },
        resolutionType: selectedResolution,
        ...(needsTime && { punchTime: missingPunchAt(timeOfDay(punchTime), this.issue) }),
        ...(needsCode && { timeCode: selectedTimeCode }),
      }),
      vaqApiResolveIssueSuccess,
      vaqApiResolveIssueFailure,
    );
  }

  protected getLabel(): string {
    return this.issue.startTime ? 'vaq.ta.domain.shift.endTime' : 'vaq.ta.domain.shift.startTime';
  }
}

/** Another name of the modal. @public */
export { VaqIssueResolutionComponent as VaqIssueResolutionModal };
