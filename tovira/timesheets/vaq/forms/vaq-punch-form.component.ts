import { Component, Input, inject, signal, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, FormRecord, Validators } from '@angular/forms';
import { Store } from '@ngrx/store';
import {
  getCascadeDetails,
  timeOfPunch,
  vaqApiSaveTimesheetPunch,
  vaqApiSaveTimesheetPunchFailure,
  vaqApiSaveTimesheetPunchSuccess,
  VaqLaborMetricModule,
  VaqPunchType,
  VaqTimeHelperService,
  type LaborMetricFormValues,
  type VaqLaborMetricMap,
  type VaqPunchRequest,
  type VaqTimesheetConfigGroup,
  type VaqTimesheetPunch,
} from '@tovira/time/vaq';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import moment from 'moment-timezone';
import { VaqEntryTextsService } from '../core/vaq-entry-texts.service';
import { selectCurrentDay, selectPersonaId } from '../core/vaq-timesheet.selectors';
import { dateOn, dayAfter, instantOn, timeOfDay, toPickerValue } from '../core/zoned-times';
import { singleChoice } from './single-choice';
import { TimesheetForm } from './timesheet-form';
import { laborMetricsOf } from './time-edit-labor';

type PunchType = VaqPunchRequest['type'];

/** Adds a punch to the day on screen, or changes one. */
@Component({
  selector: 'vaq-punch-form',
  imports: [PlaForms, PlaSharedModule, VaqLaborMetricModule],
  template: `
    <pla-form
      [title]="
        (punch?.id ? 'vaq.ta.page.employee.timesheet.edit.punch' : 'vaq.ta.page.employee.timesheet.add.punch')
          | translate
      "
      [subtitle]="date | plaDate: 'materialDate'"
      [employeeId]="employeeId()"
      [submission]="submission"
      [submitLabel]="'vaq.ta.controls.form.action.save' | translate">
      <form [formGroup]="form" (ngSubmit)="addPunch()">
        <pla-form-item>
          <pla-select
            formControlName="selectedPunch"
            required
            [label]="'vaq.ta.domain.punch.type' | translate"
            [placeholder]="'vaq.ta.controls.form.action.select' | translate"
            [config]="availablePunches" />
        </pla-form-item>
        <pla-form-item>
          <!-- With the date, a punch can be moved across midnight. -->
          <pla-datetime-picker
            formControlName="time"
            required
            [presentation]="punch?.id ? 'date-time' : 'time'"
            [label]="'vaq.ta.domain.punch.time' | translate"
            [placeholder]="'vaq.ta.controls.form.action.select' | translate"
            [displayTimezone]="timeZone" />
          @if (timeOnNextDay; as time) {
            <p>{{ time }}</p>
          }
        </pla-form-item>
        @if (showLaborMetricSelectors()) {
          <div [formGroup]="formGroup">
            <vaq-labor-metric-group
              [currentPersonaId]="personaId"
              [timesheetConfigGroup]="timesheetConfigGroup"
              [laborMericMap]="lmMap"
              [cascadeWalk]="getCascadeDetails" />
          </div>
        }
      </form>
    </pla-form>
  `,
})
export class VaqPunchFormComponent extends TimesheetForm implements OnInit {
  private readonly texts = inject(VaqEntryTextsService);
  private readonly day = this.store.selectSignal(selectCurrentDay)();
  private readonly vaqTimeHelperService = inject(VaqTimeHelperService);

  @Input({ required: true }) timeZone!: string;
  @Input({ required: true }) date!: string;
  @Input({ required: true }) timesheetConfigGroup!: VaqTimesheetConfigGroup;
  @Input() punch?: VaqTimesheetPunch;
  /** The user may only change what the punch is booked on. */
  @Input() laborOnly = false;

  readonly form = new FormGroup({
    selectedPunch: new FormControl<PunchType | null>(null, Validators.required),
    time: new FormControl<string | null>(null, Validators.required),
  });
  readonly formGroup = new FormRecord<FormControl<LaborMetricFormValues[string]>>({});

  protected readonly personaId = inject(Store).selectSignal(selectPersonaId)()!;
  protected readonly getCascadeDetails = getCascadeDetails;
  protected readonly showLaborMetricSelectors = signal(false);
  protected availablePunches = singleChoice([]);
  protected lmMap: VaqLaborMetricMap = {};

  /** A new punch after midnight, marked as such, because the title names the work day. */
  protected get timeOnNextDay(): string | null {
    const { value } = this.form.controls.time;
    const date = value && !this.punch?.id ? this.dateOf(value) : this.date;
    if (!value || date === this.date) return null;
    return this.texts.timeOn(this.date, instantOn(date, timeOfDay(value), this.timeZone), this.timeZone);
  }

  constructor() {
    super();
    this.form.controls.selectedPunch.valueChanges
      .pipe(takeUntilDestroyed())
      .subscribe(type => this.updateShowLaborMetricSelectors(type));
  }

  ngOnInit(): void {
    const { punchTypes = Object.values(VaqPunchType), defaultLaborMetrics = {} } = this.timesheetConfigGroup;
    const punches = [...new Set([...punchTypes, ...(this.punch ? [this.punch.type] : [])])];
    this.availablePunches = singleChoice(
      punches.map(value => ({
        value,
        label: { translationKey: this.vaqTimeHelperService.getPunchType(value) ?? value },
      })),
    );
    this.lmMap = this.punch?.type === 'TRANSFER' && this.punch.lmMap ? this.punch.lmMap : defaultLaborMetrics;
    if (this.punch?.id) this.initPunchDetails(this.punch);
  }

  addPunch(): void {
    if (this.form.invalid || (this.showLaborMetricSelectors() && this.formGroup.invalid)) return;
    const time = this.form.controls.time.value!;
    if (this.punch?.id) return this.editPunch(this.punch, time);
    const newTime = moment.tz(`${this.dateOf(time)}T${timeOfDay(time)}`, this.timeZone);
    this.send({ request: this.requestAt(newTime), type: 'add' });
  }

  /** Work can only be interrupted or end after it has begun. */
  private dateOf(picked: string): string {
    const time = timeOfDay(picked);
    const punches = this.day?.parts.flatMap(part => part.punches ?? []) ?? [];
    const [first] = punches.map(punch => toPickerValue(timeOfPunch(punch), this.timeZone)).sort();
    const type = this.form.controls.selectedPunch.value;
    const begins = type === 'PUNCH' ? punches.length % 2 === 0 : type?.endsWith('_IN');
    if (!begins && first && `${this.date}T${time}` < first) return dayAfter(this.date);
    return this.day ? dateOn(this.day, time) : this.date;
  }

  /** An unchanged time keeps its instant: when daylight saving time ends, two instants have the same local time. */
  private editPunch(shown: VaqTimesheetPunch, time: string): void {
    const { id } = shown;
    const isUntouched = time === toPickerValue(timeOfPunch(shown), this.timeZone);
    const customDateTime = isUntouched ? moment(time) : moment.tz(time.slice(0, 16), this.timeZone);
    this.send({ request: { id, ...this.requestAt(customDateTime) }, type: 'edit', shown });
  }

  private send(change: { request: VaqPunchRequest; type: 'add' | 'edit'; shown?: VaqTimesheetPunch }): void {
    this.submission.about = this.vaqTimeHelperService.timeOfDay(change.request.timestamp, this.timeZone);
    void this.submission.send(
      vaqApiSaveTimesheetPunch({ timesheet: this.timesheet, ...change }),
      vaqApiSaveTimesheetPunchSuccess,
      vaqApiSaveTimesheetPunchFailure,
    );
  }

  private initPunchDetails(punch: VaqTimesheetPunch): void {
    this.form.setValue({ selectedPunch: punch.type, time: toPickerValue(timeOfPunch(punch), this.timeZone) });
    if (this.laborOnly) this.form.disable();
  }

  private updateShowLaborMetricSelectors(type: PunchType | null): void {
    this.showLaborMetricSelectors.set(type === 'TRANSFER');
  }

  private requestAt(time: moment.Moment): VaqPunchRequest {
    const timestamp = time.toISOString();
    const type = this.form.controls.selectedPunch.value!;
    const lmMap = type === 'TRANSFER' ? laborMetricsOf(this.formGroup, this.punch?.lmMap) : null;
    return {
      timestamp,
      type,
      timeZone: this.timeZone,
      manuallyCreated: true,
      timestampUser: timestamp,
      deleted: false,
      lmMap,
    };
  }
}

/** Another name of the modal. @public */
export { VaqPunchFormComponent as VaqAddPunchModal };
