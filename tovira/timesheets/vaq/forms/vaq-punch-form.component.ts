/*
 * Shows one punch as a type, a time and a date, and saves it as a new or a changed punch. The
 * constructor subscribes to the type, then `ngOnInit` uses the inputs to fill the options and the
 * stored values and to let the date follow the type and time. On submit, `addPunch` joins date and
 * time into a local time, which becomes an instant in `timeZone`; a punch with an id goes on
 * through `editPunch`. Both ways build the request in `requestAt` and end in `send`. Labor metrics
 * take part for the type `TRANSFER` alone.
 */
import { Component, Input, inject, signal, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, FormRecord, Validators } from '@angular/forms';
import { Store } from '@ngrx/store';
import { changesOf } from '@tovira/core/http/record-writes';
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
import { PlaForms, PlaSharedModule, following } from '@tovira/ui';
import moment from 'moment-timezone';
import { DatedTimeComponent, punchDateOf } from '../../dated-time.component';
import { valuesOfPunch } from '../core/entry-values';
import { selectCurrentDay, selectPersonaId } from '../core/vaq-timesheet.selectors';
import { timeOfDay, toPickerValue } from '../core/zoned-times';
import { singleChoice } from './single-choice';
import { TimesheetForm } from './timesheet-form';
import { laborMetricsOf } from './time-edit-labor';

type PunchType = VaqPunchRequest['type'];

/** Adds a punch to the day on screen, or changes one. */
@Component({
  selector: 'vaq-punch-form',
  imports: [DatedTimeComponent, PlaForms, PlaSharedModule, VaqLaborMetricModule],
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
        <pla-dated-time [date]="form.controls.date" [day]="date">
          <pla-form-item>
            <pla-datetime-picker
              formControlName="time"
              required
              [label]="'vaq.ta.domain.punch.time' | translate"
              [displayTimezone]="timeZone" />
          </pla-form-item>
        </pla-dated-time>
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
  /**
   * Read once: the clock-ins used for suggesting a date are those of the day as it was when the
   * form opened.
   */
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
    date: new FormControl('', { nonNullable: true, validators: Validators.required }),
  });
  /**
   * Separate from `form`, so that its errors count just while the labor metrics are shown, and so
   * that it stays enabled when `form` is disabled. This class adds no controls to it.
   */
  readonly formGroup = new FormRecord<FormControl<LaborMetricFormValues[string]>>({});

  protected readonly personaId = inject(Store).selectSignal(selectPersonaId)()!;
  protected readonly getCascadeDetails = getCascadeDetails;
  protected readonly showLaborMetricSelectors = signal(false);
  protected availablePunches = singleChoice([]);
  protected lmMap: VaqLaborMetricMap = {};

  constructor() {
    super();
    // Subscribed here, before `ngOnInit` patches the stored type, because that patch emits the
    // change that shows the selectors for a stored `TRANSFER`. The constructor also gives
    // `takeUntilDestroyed` the injection context it needs when called without an argument.
    this.form.controls.selectedPunch.valueChanges
      .pipe(takeUntilDestroyed())
      .subscribe(type => this.updateShowLaborMetricSelectors(type));
  }

  ngOnInit(): void {
    const { punchTypes = Object.values(VaqPunchType), defaultLaborMetrics = {} } = this.timesheetConfigGroup;
    // A punch may have a type that isn't configured for this group. It is appended so that the
    // select can show it; the set drops the repeat when the type is configured after all.
    const punches = [...new Set([...punchTypes, ...(this.punch ? [this.punch.type] : [])])];
    this.availablePunches = singleChoice(
      punches.map(value => ({
        value,
        label: { translationKey: this.vaqTimeHelperService.getPunchType(value) ?? value },
      })),
    );
    // The punch's own labor metrics are used just for a `TRANSFER` that has some. Otherwise the
    // selectors start from the defaults of the configuration.
    this.lmMap = this.punch?.type === 'TRANSFER' && this.punch.lmMap ? this.punch.lmMap : defaultLaborMetrics;
    const { selectedPunch, time, date } = this.form.controls;
    // Depends on the id, not on `punch` itself: a punch without an id is treated as new, and its
    // type and time are not filled in.
    const stored = this.punch?.id ? toPickerValue(timeOfPunch(this.punch), this.timeZone) : undefined;
    if (stored) this.form.patchValue({ selectedPunch: this.punch!.type, time: stored });
    // Cutting at 16 characters leaves "YYYY-MM-DDTHH:mm", so the clock-ins and the stored time are
    // compared to the minute, without seconds or offset.
    const clockIns = (this.day?.parts ?? [])
      .flatMap(part => part.punches ?? [])
      .filter(({ type }) => type.endsWith('_IN'))
      .map(punch => toPickerValue(timeOfPunch(punch), this.timeZone).slice(0, 16));
    // Comes after the patch, so that even a first call made at once would read the stored type and
    // time. The callback reads the controls anew on each call, while `clockIns` and `stored` stay
    // as they were at the start.
    following(date, () =>
      punchDateOf(this.date, {
        time: timeOfDay(time.value ?? ''),
        isClockOut: !!selectedPunch.value?.endsWith('_OUT'),
        clockIns,
        stored: stored?.slice(0, 16),
      }),
    );
    // A disabled Angular form is not `invalid`, and `getRawValue` still includes its values, so
    // `addPunch` works in this state and sends the type and time as stored.
    if (stored && this.laborOnly) this.form.disable();
  }

  addPunch(): void {
    // Errors in the labor metrics don't block a punch of another type, whose selectors are hidden.
    if (this.form.invalid || (this.showLaborMetricSelectors() && this.formGroup.invalid)) return;
    const { time, date } = this.form.getRawValue();
    // The day comes from the date control; whatever date the time picker's value holds is ignored.
    const at = `${date}T${timeOfDay(time!)}`;
    if (this.punch?.id) return this.editPunch(this.punch, at);
    this.send({ request: this.requestAt(moment.tz(at, this.timeZone)), type: 'add' });
  }

  /** An unchanged time keeps its instant: when daylight saving time ends, two instants have the same local time. */
  private editPunch(shown: VaqTimesheetPunch, at: string): void {
    const { id } = shown;
    const before = toPickerValue(timeOfPunch(shown), this.timeZone);
    // `at` ends with the minutes, so a prefix match means that neither date nor minute has
    // changed. Parsing `before` then keeps whatever it holds after the minutes, which a time built
    // from `at` would lose.
    const customDateTime = before.startsWith(at) ? moment(before) : moment.tz(at, this.timeZone);
    const request = { id, ...this.requestAt(customDateTime) };
    // Otherwise, a punch from the clock would count as edited manually.
    if (this.submission.closeIfUnchanged(changesOf(valuesOfPunch(shown), valuesOfPunch(request)))) return;
    // `shown` passes on the punch as it was displayed, next to the new values.
    this.send({ request, type: 'edit', shown });
  }

  /**
   * Common end of adding and editing. `about` is set before sending, so that the submission
   * already carries the time of this punch when the request starts.
   */
  private send(change: { request: VaqPunchRequest; type: 'add' | 'edit'; shown?: VaqTimesheetPunch }): void {
    this.submission.about = this.vaqTimeHelperService.timeOfDay(change.request.timestamp, this.timeZone);
    void this.submission.send(
      vaqApiSaveTimesheetPunch({ timesheet: this.timesheet, ...change }),
      vaqApiSaveTimesheetPunchSuccess,
      vaqApiSaveTimesheetPunchFailure,
    );
  }

  private updateShowLaborMetricSelectors(type: PunchType | null): void {
    this.showLaborMetricSelectors.set(type === 'TRANSFER');
  }

  /**
   * Called after `addPunch` has checked the form, which is why the type can be taken as present.
   * Any type but `TRANSFER` gets `lmMap: null`, so a transfer changed to another type is sent
   * without its labor metrics.
   */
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
