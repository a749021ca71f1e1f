/*
 * Edits one shift in a form and sends it to the store as an upsert. On init it waits for the labor
 * metrics, the display preference and the team's members, then fills the assignee, times and labor
 * metrics in that order and marks itself ready. Times are edited as a clock time plus a relative
 * day, and become instants in the team's time zone for checking and saving. The assignee is held
 * in a signal and mirrored in a form control, and for a new shift it also determines the suggested
 * labor metrics.
 */
import {
  Component,
  DestroyRef,
  Input,
  computed,
  inject,
  signal,
  viewChild,
  type AfterViewInit,
  type OnInit,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, FormRecord, NonNullableFormBuilder, Validators } from '@angular/forms';
import { TranslationService } from '@frame/language';
import { Store } from '@ngrx/store';
import {
  choiceOf,
  injectVaqSubmission,
  laborMetricMapOf,
  LoadTeamMembersForScheduleTeam,
  RefreshTeamSchedule,
  SCHEDULE_COMMENT_LIMIT,
  UpsertShifts,
  UpsertShiftsFailure,
  UpsertShiftsSuccess,
  VaqTimeHelperService,
  type HeldChoice,
  type VaqChoice,
  type VaqScheduledPersona,
  type VaqScheduleLaborMetric,
  type VaqScheduleTeamMember,
  type VaqShift,
  type VaqShiftValues,
} from '@tovira/time/vaq';
import { FormComponent, PlaForms, PlaSharedModule } from '@tovira/ui';
import { dayAfter, daysBetween } from '@tovira/ui/formats/local-days';
import { SelectorMode, type OptionSelectorConfiguration, type SelectorOption } from '@tovira/ui/option-selector';
import moment from 'moment-timezone';
import { combineLatest, filter, map, take } from 'rxjs';
import { optionsSourceOf, selectActions } from '../shared/option-sources';
import { VaqShiftTexts } from '../shared/shift-texts';
import { placedShiftsOf } from './schedule-day.selectors';
import * as Selectors from './team-schedule.selectors';

/** The day on which a shift starts or ends, relative to its schedule day. */
export enum VaqRelativeDay {
  PREVIOUS = 'PREVIOUS',
  CURRENT = 'CURRENT',
  NEXT = 'NEXT',
}

/**
 * Days to add to the schedule day's date; `instantOf` and the check of the day fields both use
 * them.
 */
const OFFSETS: Record<VaqRelativeDay, number> = { PREVIOUS: -1, CURRENT: 0, NEXT: 1 };
/**
 * The order is part of the logic: `relativeDayOf` uses an offset of -1, 0 or 1, plus 1, as the
 * index.
 */
const RELATIVE_DAYS = [VaqRelativeDay.PREVIOUS, VaqRelativeDay.CURRENT, VaqRelativeDay.NEXT];

type Member = VaqScheduleTeamMember;
/**
 * The empty string stands for no choice, which `Validators.required` rejects.
 */
type ShiftChoice = HeldChoice | '';

const optionOf = (member: Member): SelectorOption<Member> => ({
  label: { value: member.preferredName },
  value: member,
});

/** Adds a shift to a schedule day, or changes one. */
@Component({
  selector: 'vaq-shift-form',
  imports: [PlaForms, PlaSharedModule],
  templateUrl: './shift-form.component.html',
  styles: 'pla-section-heading { margin-inline: 0; }',
})
export class VaqShiftFormComponent implements OnInit, AfterViewInit {
  private readonly store = inject(Store);
  private readonly translation = inject(TranslationService);
  private readonly vaqTimeHelperService = inject(VaqTimeHelperService);
  private readonly texts = inject(VaqShiftTexts);
  private readonly destroyRef = inject(DestroyRef);
  /**
   * Has no value until the view exists, so the messages are configured in `ngAfterViewInit`.
   */
  private readonly formDirective = viewChild(FormComponent);
  private readonly days = this.store.selectSignal(Selectors.selectTeamScheduleDays);
  private readonly timezone = this.store.selectSignal(Selectors.selectTeamTimeZone);
  private readonly selectedScheduleTeam = this.store.selectSignal(Selectors.selectSelectedScheduleTeam);
  private readonly displayPreference = this.store.selectSignal(
    Selectors.getCurrentScheduleTeamLaborMetricDisplayPreference,
  );
  private readonly week = this.store.selectSignal(Selectors.selectWeekOfWrites);
  private readonly laborMetricSettings = this.store.selectSignal(Selectors.selectTeamLaborMetrics);

  @Input({ required: true }) dayId!: string;
  /** The shift to change; undefined for a new one. */
  @Input() shiftId?: string;
  /** The shift has no assignee until the manager chooses one. */
  @Input() isUnassignedShift = false;
  @Input() assigneeEeid?: string;

  protected readonly submission = injectVaqSubmission('sched');
  protected date = '';
  private shift?: VaqShift;
  /** For a change: the values with which the form opened. */
  private shown?: VaqShiftValues;
  /**
   * The assignee of the shift if they aren't in the team today. They keep the shift until the manager chooses somebody
   * else, but aren't in the list.
   */
  protected unlistedAssignee?: VaqScheduledPersona;
  /**
   * Codes of the metrics that the manager picked by hand, including a pick of none. `assign`
   * leaves these alone when the assignee changes.
   */
  private readonly chosenMetrics = new Set<string>();
  /**
   * Turns true only after the controls hold their first values, so that nobody edits a form that
   * is about to be overwritten.
   */
  private readonly isReady = signal(false);
  protected readonly details = {
    value: this.isReady,
    error: this.store.selectSignal(Selectors.selectTeamDetailsError),
    reload: () => this.store.dispatch(RefreshTeamSchedule()),
  };
  protected readonly currentShiftAssignee = signal<Member | undefined>(undefined);
  /**
   * `getConfig` is a function so that the configuration is built on demand, from the control and
   * preference of that moment.
   */
  protected readonly laborMetrics = computed(() =>
    (this.laborMetricSettings() ?? [])
      .filter(({ setting }) => setting.available)
      .map(metric => ({ ...metric, getConfig: () => this.getLaborMetricChoiceConfiguration(metric) })),
  );
  /**
   * Replaced during init, so read it through this field and don't keep a reference to the first
   * record.
   */
  protected laborMetricFormGroup = new FormRecord<FormControl<ShiftChoice>>({});
  protected labelMetricFormGroupControlLength = 0;

  readonly form = inject(NonNullableFormBuilder).group({
    currentShiftAssignee: new FormControl<SelectorOption<Member> | null>(null),
    startDay: VaqRelativeDay.CURRENT as VaqRelativeDay,
    startTime: ['09:00', Validators.required],
    endDay: VaqRelativeDay.CURRENT as VaqRelativeDay,
    endTime: ['17:00', Validators.required],
    shiftInCharge: false,
    note: ['', Validators.maxLength(SCHEDULE_COMMENT_LIMIT)],
    laborMetrics: this.laborMetricFormGroup,
  });
  protected readonly relativeDays = {
    mode: SelectorMode.SINGLE_SELECT,
    options: [
      { value: VaqRelativeDay.PREVIOUS, label: { translationKey: 'vaq.sched.domain.time.previousDay' } },
      { value: VaqRelativeDay.CURRENT, label: { translationKey: 'vaq.sched.domain.time.currentDay' } },
      { value: VaqRelativeDay.NEXT, label: { translationKey: 'vaq.sched.domain.time.nextDay' } },
    ],
  };

  ngOnInit(): void {
    const day = this.days()?.find(({ id }) => id === this.dayId);
    const placed = placedShiftsOf(day).find(({ shift }) => shift.id === this.shiftId);
    // Has to be set before the members are requested, as `loadMembers` asks for the team as of
    // this date.
    this.date = day?.date ?? '';
    // Somebody may join or leave the team until then.
    this.loadMembers();
    this.shift = placed?.shift;
    // Waits until all three values are there; an empty list of members counts as a value. Only the
    // first set is used, so a later refresh of the store doesn't overwrite what the manager has
    // entered.
    combineLatest([
      this.store.select(Selectors.selectTeamLaborMetrics).pipe(filter(Boolean)),
      this.store.select(Selectors.getCurrentScheduleTeamLaborMetricDisplayPreference).pipe(filter(Boolean)),
      this.store.select(Selectors.getTeamMembersForScheduleTeam).pipe(filter(Boolean)),
    ])
      .pipe(take(1), takeUntilDestroyed(this.destroyRef))
      .subscribe(([settings, displayPreference, members]) => {
        // The shift's current assignee takes precedence over the one passed in, which matters only
        // for a new shift or an unassigned one.
        const eeid = placed?.persona?.employee.eeId ?? this.assigneeEeid;
        // The order of these steps matters. The labor metrics of a new shift depend on the
        // assignee chosen here, and `shown` must be taken after every field and `unlistedAssignee`
        // are set.
        this.initShiftDetails(members, eeid);
        if (eeid && !this.currentShiftAssignee())
          this.unlistedAssignee = day?.personaSchedules.find(({ persona }) => persona?.employee.eeId === eeid)?.persona;
        this.initLaborMetricFormGroup(settings, displayPreference);
        this.observeDayStatusesChange();
        // Made by the same method as the values for saving, so a field that nobody touches has the
        // same form in both, such as a trimmed note.
        if (this.shift) this.shown = this.valuesToSend();
        this.isReady.set(true);
      });
  }

  ngAfterViewInit(): void {
    this.setErrorMessages();
  }

  /** Uses the stored instants: a formatted time would lose the date of a shift over midnight. */
  initShiftDetails(members: Member[], eeid?: string): void {
    // A new shift starts with the first member unless it is meant to be unassigned. If an `eeid`
    // is given but isn't in the list, the assignee stays empty instead of falling back on the
    // first member, which would hand the shift to somebody else.
    const first = this.isUnassignedShift ? undefined : members.at(0);
    this.assign(eeid ? members.find(({ persona }) => persona?.employee.eeId === eeid) : first);
    // A new shift keeps the form's defaults, 09:00 to 17:00 on the current day.
    if (!this.shift) return;
    // The English locale keeps the digits plain: some locales of moment write their own numerals,
    // which a time field can't read.
    const [start, end] = [this.shift.startTime, this.shift.endTime].map(time =>
      moment.tz(time, this.timezone()!).locale('en'),
    );
    // A shift that ends at 02:00 on the day after gives 1, so index 2, which is `NEXT`.
    // `Math.sign` limits larger distances to one day, the furthest that the form can express.
    const relativeDayOf = (time: moment.Moment) =>
      RELATIVE_DAYS[Math.sign(daysBetween(this.date, time.format('YYYY-MM-DD'))) + 1];
    this.form.patchValue({
      startDay: relativeDayOf(start),
      startTime: start.format('HH:mm'),
      endDay: relativeDayOf(end),
      endTime: end.format('HH:mm'),
      shiftInCharge: !!this.shift.inCharge,
      note: this.shift.note ?? '',
    });
  }

  initLaborMetricFormGroup(settings: VaqScheduleLaborMetric[], displayPreference: string): void {
    // A changed shift starts from its own bookings, a new one from what its assignee is usually
    // booked on.
    const lmMap = this.shift?.lmMap ?? this.usualLaborOf(this.currentShiftAssignee());
    this.laborMetricFormGroup = new FormRecord<FormControl<ShiftChoice>>({});
    for (const metric of settings.filter(({ setting }) => setting.available)) {
      const code = this.getLmFormControlName(metric);
      // A shift keeps what it is booked on, even if that is no longer offered.
      const choice = this.shift ? lmMap?.[code] : this.offered(metric, lmMap);
      // An optional metric may stay at the empty string; for a required one that makes the form
      // invalid and blocks saving.
      const validators = metric.setting.required ? Validators.required : null;
      this.laborMetricFormGroup.addControl(
        code,
        new FormControl(this.hold(choice, displayPreference), { nonNullable: true, validators }),
      );
    }
    this.labelMetricFormGroupControlLength = Object.keys(this.laborMetricFormGroup.controls).length;
    // The form still holds the earlier record. Without this swap its value and validity would
    // leave out the new controls.
    this.form.setControl('laborMetrics', this.laborMetricFormGroup);
  }

  /** A shift may cross one midnight, and ends after it starts. */
  observeDayStatusesChange(): void {
    const { startDay, endDay, startTime, endTime } = this.form.controls;
    // `setErrors` emits a status change but no value change, so the handler doesn't trigger
    // itself.
    this.form.valueChanges.pipe(takeUntilDestroyed(this.destroyRef)).subscribe(() => {
      // `PREVIOUS` to `NEXT` gives 1 - (-1) = 2 midnights and `CURRENT` to `PREVIOUS` gives -1;
      // both are rejected. The errors set on the controls make the form invalid, which stops
      // `save`.
      const midnights = OFFSETS[endDay.value] - OFFSETS[startDay.value];
      const areDaysValid = midnights === 0 || midnights === 1;
      for (const day of [startDay, endDay]) day.setErrors(areDaysValid ? null : { error: true });
      // Compares instants: a start in the hour that daylight saving time skips moves forward by an hour.
      const isEndEarly =
        midnights === 0 &&
        !!startTime.value &&
        !!endTime.value &&
        this.instantOf(endDay.value, endTime.value).isSameOrBefore(this.instantOf(startDay.value, startTime.value));
      // Both fields are updated each time, since a change to one can resolve the error on the
      // other. An empty field is skipped, because `setErrors(null)` would wipe its required error.
      // Equal times on the same day count as too early.
      for (const time of [startTime, endTime])
        if (time.value) time.setErrors(isEndEarly ? { endBeforeStart: true } : null);
    });
  }

  setErrorMessages(): void {
    this.formDirective()?.configureMessages({
      startTime: { endBeforeStart: this.translation.instant('vaq.sched.domain.time.error.invalidStartTime') },
      endTime: { endBeforeStart: this.translation.instant('vaq.sched.domain.time.error.invalidEndTime') },
    });
    this.formDirective()?.setMessages();
  }

  /**
   * An arrow function, so it keeps `this` when it is handed over as a plain value.
   */
  readonly getCurrentShiftAssigneeConfiguration = (): OptionSelectorConfiguration<Member> => {
    const assignee = this.currentShiftAssignee();
    const members$ = this.store.select(Selectors.getTeamMembersForScheduleTeam);
    return {
      mode: SelectorMode.SINGLE_SELECT,
      title: { translationKey: 'vaq.sched.mobile.page.schedule.shift.assignee' },
      enableSearch: true,
      searchPlaceholder: { translationKey: 'vaq.sched.page.schedule.shift.assignShift.searchForAssignee' },
      // Selected by id: if two members have the same name, selecting by name would give the shift to the first one.
      selectedValues: assignee ? [assignee.persona?.employee.eeId ?? assignee.preferredName] : [],
      // Has to build the same key as `selectedValues` above, falling back on the name for a member
      // without a persona; otherwise the current assignee wouldn't be marked.
      valueComparator: ({ persona, preferredName }) => persona?.employee.eeId ?? preferredName,
      optionsSource: optionsSourceOf({
        // Passes undefined through while the members aren't loaded, so that this isn't mistaken
        // for an empty team.
        items: () => members$.pipe(map(members => members?.map(optionOf))),
        loading: () => this.store.select(Selectors.getTeamMembersForScheduleTeamLoading),
        error: () => this.store.select(Selectors.getTeamMembersForScheduleTeamError),
        refreshData: () => this.loadMembers(),
      }),
      actions: selectActions<Member>('pta.mob_select', ({ value }) => this.assign(value)),
    };
  };

  protected getLmFormControlName({ setting }: VaqScheduleLaborMetric): string {
    return setting.laborMetric.code;
  }

  protected getLmLabel({ setting }: VaqScheduleLaborMetric): string {
    return this.vaqTimeHelperService.getSchedLaborMetricTitle(setting.laborMetric.code);
  }

  protected getLaborMetricChoiceConfiguration(
    metric: VaqScheduleLaborMetric,
  ): OptionSelectorConfiguration<VaqChoice | undefined> {
    const control = this.laborMetricFormGroup.controls[this.getLmFormControlName(metric)];
    const labelOf = (choice: VaqChoice) =>
      this.vaqTimeHelperService.laborMetricDisplayFilter(choice, this.displayPreference());
    // Only optional metrics can be cleared. Picking this entry yields undefined, which `hold`
    // stores as the empty string.
    const none = metric.setting.required
      ? []
      : [{ value: undefined, label: { translationKey: 'vaq.sched.domain.laborMetrics.none' } }];
    return {
      mode: SelectorMode.SINGLE_SELECT,
      title: { translationKey: this.getLmLabel(metric) },
      options: [...none, ...metric.choices.map(value => ({ value, label: { value: labelOf(value) } }))],
      selectedValues: [choiceOf(control.value)?.id],
      // Compares by id, because the value held in the control needn't be the same object as the
      // one in the list.
      valueComparator: choice => choice?.id,
      actions: selectActions<VaqChoice | undefined>('vaq.sched.controls.form.action.select', ({ value }) => {
        control.setValue(this.hold(value, this.displayPreference()));
        // Recorded after a pick of none too, so a metric that was cleared on purpose isn't filled
        // again for the next assignee.
        this.chosenMetrics.add(this.getLmFormControlName(metric));
      }),
    };
  }

  protected save(): void {
    if (this.form.invalid) return;
    const shift = this.valuesToSend();
    // Describes the shift by its assignee and time; for an unassigned shift the name is undefined.
    this.submission.about = [
      this.assignee()?.employee.preferredName,
      this.texts.getTimeText(shift.startTime, shift.endTime, this.date, this.timezone()),
    ];
    // `isNewShift` follows from the missing id, and `shown` is set only for a change. It goes
    // along with the new values, so that the receiver has both states.
    void this.submission.send(
      UpsertShifts({
        shiftRequest: { scheduleDayId: this.dayId, shifts: [shift] },
        isNewShift: !this.shiftId,
        week: this.week()!,
        shown: this.shown,
      }),
      UpsertShiftsSuccess,
      UpsertShiftsFailure,
    );
  }

  /**
   * Somebody chosen from the list wins. The unlisted assignee counts only while the signal is
   * empty, so an untouched shift keeps its person when it is saved.
   */
  private assignee(): VaqScheduledPersona | undefined {
    return (this.currentShiftAssignee() ?? { persona: this.unlistedAssignee }).persona;
  }

  /**
   * Turns the form into what is sent: a null `eeId` for an unassigned shift, which can't be in
   * charge either, and null for a note of nothing but spaces.
   */
  private valuesToSend(): VaqShiftValues {
    const { startDay, startTime, endDay, endTime, shiftInCharge, note, laborMetrics } = this.form.getRawValue();
    const eeId = this.assignee()?.employee.eeId ?? null;
    return {
      id: this.shiftId,
      eeId,
      startTime: this.instantOf(startDay, startTime).toISOString(true),
      endTime: this.instantOf(endDay, endTime).toISOString(true),
      inCharge: shiftInCharge && !!eeId,
      note: note.trim() || null,
      lmMap: laborMetricMapOf(laborMetrics) as VaqShift['lmMap'],
    };
  }

  /**
   * Reads the time as the team's wall clock, whatever zone the device is in. `NEXT` with 01:00 is
   * one o'clock on the calendar day after the schedule day.
   */
  private instantOf(day: VaqRelativeDay, time: string): moment.Moment {
    return moment.tz(`${dayAfter(this.date, OFFSETS[day])}T${time}`, this.timezone()!);
  }

  /**
   * The label is fixed when the choice is stored, using the preference given at that time.
   */
  private hold(value: VaqChoice | undefined, displayPreference?: string): ShiftChoice {
    return value ? { label: this.vaqTimeHelperService.laborMetricDisplayFilter(value, displayPreference), value } : '';
  }

  /**
   * Does nothing while no team is selected, as there would be no id to ask for.
   */
  private loadMembers(): void {
    const { id } = this.selectedScheduleTeam();
    if (id) this.store.dispatch(LoadTeamMembersForScheduleTeam({ scheduleTeamId: id, asOfDate: this.date }));
  }

  /**
   * Limits a suggestion to what the metric offers now: a booking whose id is no longer among the
   * choices gives undefined, so the field starts empty.
   */
  private offered(metric: VaqScheduleLaborMetric, lmMap?: VaqShift['lmMap']): VaqChoice | undefined {
    return metric.choices.find(({ id }) => id === lmMap?.[this.getLmFormControlName(metric)]?.id);
  }

  /** What the member's other shift in this week is booked on. */
  private usualLaborOf(member: Member | undefined): VaqShift['lmMap'] | undefined {
    // Without the check of `eeId` below, a member without an id would match the first unassigned
    // shift, as both sides would be undefined. Of several shifts, the first one in the order of
    // the days counts.
    const eeId = member?.persona?.employee.eeId;
    return this.days()
      ?.flatMap(placedShiftsOf)
      .find(({ persona }) => eeId && persona?.employee.eeId === eeId)?.shift.lmMap;
  }

  /** A new shift gets its assignee's usual labor metrics, except those that the manager has changed. */
  private assign(member: Member | undefined): void {
    // The signal and the control hold the same assignee and must change together: saving reads the
    // signal, the form reads the control.
    this.currentShiftAssignee.set(member);
    this.form.controls.currentShiftAssignee.setValue(member ? optionOf(member) : null);
    // An existing shift keeps its bookings when it passes to somebody else.
    if (this.shift) return;
    const lmMap = this.usualLaborOf(member);
    // During init the record is still empty when this runs, so the optional access below skips
    // each metric, and `initLaborMetricFormGroup` fills them in afterwards.
    for (const metric of this.laborMetrics()) {
      const code = this.getLmFormControlName(metric);
      if (this.chosenMetrics.has(code)) continue;
      this.laborMetricFormGroup.controls[code]?.setValue(
        this.hold(this.offered(metric, lmMap), this.displayPreference()),
      );
    }
  }
}
