/*
 * Lets a manager choose how one issue is resolved and sends that choice. The chosen resolution
 * drives the form: supplies, derived from it, says whether a punch time, a time code or nothing
 * more is asked for, and resolve checks and sends by the same value. ngOnInit narrows the
 * resolutions to those that fit the issue and links the punch date to the picked time. The instant
 * of a punch is put together from that date, the time of day in the picker and the time zone of
 * the issue.
 */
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
import { PlaForms, PlaSharedModule, dayAfter, following } from '@tovira/ui';
import { DatedTimeComponent } from '../../dated-time.component';
import { VaqEntryTextsService } from '../core/vaq-entry-texts.service';
import { selectConfigGroup } from '../core/vaq-timesheet.selectors';
import { instantOn, timeOfDay, toPickerValue } from '../core/zoned-times';
import { singleChoice } from './single-choice';
import { TimesheetForm } from './timesheet-form';

const required = () => new FormControl('', { nonNullable: true, validators: Validators.required });

/** The missing punch is after the start of its shift, or before the end, and the shift may cross midnight. */
function missingPunchDateOf(picked: string, { date, startTime, endTime, timeZone }: VaqTimesheetIssue): string {
  // If both times are given, the start counts and the punch is taken to be the end, as in
  // getLabel.
  const known = startTime ?? endTime;
  if (!known || !picked) return date;
  const [time, there] = [timeOfDay(picked), toPickerValue(known, timeZone)];
  // For a start at 22:00 on March 9, a picked 06:00 is earlier, so the end falls on March 10. For
  // an end at 06:00 on March 10, a picked 22:00 is later, so the start falls on March 9. Equal
  // times stay on the same date.
  const crossesMidnight = startTime ? time < timeOfDay(there) : time > timeOfDay(there);
  // Counted from the local date of the known time and not from the date of the issue, since a
  // shift can start after midnight.
  return dayAfter(there.slice(0, 10), crossesMidnight ? (startTime ? 1 : -1) : 0);
}

/** A manager resolves one issue. */
@Component({
  selector: 'vaq-issue-resolution',
  imports: [DatedTimeComponent, PlaForms, PlaSharedModule],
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
          <pla-dated-time [date]="form.controls.punchDate" [day]="issue.date">
            <pla-form-item>
              <pla-datetime-picker
                formControlName="punchTime"
                required
                [label]="getLabel() | translate"
                [displayTimezone]="issue.timeZone" />
            </pla-form-item>
          </pla-dated-time>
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
    punchDate: required(),
    selectedTimeCode: required(),
  });

  /**
   * Undefined until the first change, so no extra field is shown at first. The subscription exists
   * before ngOnInit runs, which is why a resolution preselected there is noticed.
   */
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
    const { punchTime, punchDate } = this.form.controls;
    following(punchDate, () => missingPunchDateOf(punchTime.value, this.issue));
    // A resolution type without issueTypes fits every issue.
    const fitting = this.resolutionTypes.filter(
      ({ issueTypes }) => !issueTypes || issueTypes.includes(this.issue.type),
    );
    this.resolutions = singleChoice(
      fitting.map(({ code, nameKey }) => ({ value: code, label: { translationKey: nameKey } })),
    );
    if (fitting.length === 1) this.form.controls.selectedResolution.setValue(fitting[0].code);
  }

  resolve(): void {
    const { selectedResolution, punchTime, punchDate, selectedTimeCode } = this.form.getRawValue();
    const [needsTime, needsCode] = [this.supplies() === 'TIME', this.supplies() === 'TIME_CODE'];
    // The validity of the whole form can't decide this: punchTime and selectedTimeCode are both
    // required there, although at most one of them is asked for and the other may be empty.
    if (!selectedResolution || (needsTime && !punchTime) || (needsCode && !selectedTimeCode)) return;
    // The action takes the date beside the issue. The other fields go along unchanged, such as the
    // breakIdentifier that tells two missed breaks apart.
    const { date, ...issue } = this.issue;
    // Spreading false adds no key, so a time picked before the manager switched to a resolution
    // that needs none isn't sent.
    void this.submission.send(
      vaqApiResolveIssue({
        timesheet: this.timesheet,
        date,
        issue,
        resolutionType: selectedResolution,
        ...(needsTime && { punchTime: instantOn(punchDate, timeOfDay(punchTime), issue.timeZone) }),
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
