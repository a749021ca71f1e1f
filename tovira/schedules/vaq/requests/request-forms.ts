/*
 * Builds the forms with which a user gives a shift away, asks a co-worker to fill in or swaps
 * shifts. The abstract base owns the controls, the searches and the request body, while its
 * subclasses supply the shift, its team and the kind of change as signals. Once these are set,
 * `startRequest` clears the co-worker and searches for matches. Choosing a co-worker loads their
 * shifts and, for a swap, unlocks the choice of one. Submitting combines signals and controls into
 * one body and sends it with the actions that report its outcome.
 */
import { Component, Directive, Input, computed, inject, signal, type OnInit } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { Store } from '@ngrx/store';
import {
  injectVaqSubmission,
  LoadEmployeeScheduleTeamData,
  LoadEmployeeShiftsToSwap,
  LoadShiftMatchPersonas,
  SCHEDULE_COMMENT_LIMIT,
  selectCurrentSchedPersona,
  SubmitScheduleChangeRequest,
  SubmitScheduleChangeRequestFailure,
  SubmitScheduleChangeRequestSuccess,
  VaqScheduleChangeRequestType as Type,
  VaqShiftSwapType,
  type VaqMatchPersona,
  type VaqScheduleChangeRequest,
  type VaqShift,
} from '@tovira/time/vaq';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { isoDay } from '@tovira/ui/formats/local-days';
import { SelectorMode, type OptionSelectorConfiguration, type SelectorOption } from '@tovira/ui/option-selector';
import { distinctUntilChanged, map } from 'rxjs';
import { hasBegun } from '../core/schedule-dates';
import { selectScheduleTeamConfigs } from '../core/schedule.selectors';
import * as Selectors from '../employee/employee-schedule.selectors';
import { optionsSourceOf, selectActions } from '../shared/option-sources';
import { VaqShiftTexts } from '../shared/shift-texts';
import {
  REQUEST_TYPE_KEYS,
  allowedRequestTypes,
  selectEmployeeShiftsToSwap,
  selectShiftMatchPersonas,
} from './change-requests';

type OptionControl<Value> = FormControl<SelectorOption<Value> | null>;

const SELECT = 'vaq.sched.controls.form.action.select';

/**
 * Starts disabled because Angular leaves disabled controls out of a group's validity: `required`
 * counts only once something enables the control. A form whose shift is given from outside can
 * thus be valid while `myShift` and `changeType` stay empty.
 */
const optionControl = <Value>(): OptionControl<Value> =>
  new FormControl<SelectorOption<Value> | null>({ value: null, disabled: true }, Validators.required);

/** `pla-select` also reports options that were set by code, which aren't new choices. */
const choicesOf = <Value>(control: OptionControl<Value>) =>
  control.valueChanges.pipe(
    map(option => option?.value ?? null),
    distinctUntilChanged(),
    takeUntilDestroyed(),
  );

/** Shared by the two forms, which differ in where the shift and the kind of change come from. */
@Directive()
abstract class ChangeRequestForm {
  protected readonly store = inject(Store);
  protected readonly texts = inject(VaqShiftTexts);
  protected readonly submission = injectVaqSubmission('sched');
  private readonly currentSelectedPersona = this.store.selectSignal(selectCurrentSchedPersona);
  private readonly filters = this.store.selectSignal(Selectors.selectVaqEmployeeScheduleFilters);
  private readonly timeZone = this.store.selectSignal(Selectors.selectEmployeeTimeZone);
  private readonly configs = this.store.selectSignal(selectScheduleTeamConfigs);
  private readonly postedTeamIds = this.store.selectSignal(Selectors.selectPostedTeamIds);

  /**
   * This signal and the next two are what a subclass supplies. The code below reads the shift and
   * the type from here and not from `myShift` and `changeType`, which are unused when both are
   * given as inputs.
   */
  protected readonly ownShift = signal<VaqShift | null>(null);
  protected readonly scheduleTeamId = signal('');
  protected readonly type = signal<Type | null>(null);
  protected readonly isShiftSwap = computed(() => this.type() === Type.SWAP);
  protected readonly isGiveToUnassigned = computed(() => this.type() === Type.GIVE_TO_UNASSIGNED);
  /**
   * Undefined until the team's settings are in the store, and `allowedTypes` is empty for as long.
   */
  protected readonly teamConfig = computed(() => this.configs()[this.scheduleTeamId()]?.value);
  protected readonly allowedTypes = computed(() =>
    allowedRequestTypes(this.teamConfig(), this.postedTeamIds().includes(this.scheduleTeamId())),
  );
  protected readonly lmDisplayType = this.store.selectSignal(Selectors.selectLmDisplayType);
  protected readonly shiftMatchPersonas = this.store.selectSignal(selectShiftMatchPersonas);
  protected readonly employeeShiftsToSwap = this.store.selectSignal(selectEmployeeShiftsToSwap);
  /**
   * `toObservable` needs an injection context, which a field initializer has and a later call of a
   * selector configuration doesn't. It replays its latest value, so a selector that subscribes
   * late still gets the current types.
   */
  private readonly allowedTypes$ = toObservable(this.allowedTypes);
  private readonly isConfigLoading$ = toObservable(computed(() => !!this.configs()[this.scheduleTeamId()]?.loading));
  private readonly shiftMatchPersonas$ = this.store.select(selectShiftMatchPersonas);
  private readonly employeeShiftsToSwap$ = this.store.select(selectEmployeeShiftsToSwap);
  private readonly myScheduleShifts$ = this.store.select(Selectors.selectMyScheduleShifts);

  /**
   * Only the comment is enabled from the start, which also keeps the group itself from counting as
   * disabled. Its text reaches the form when the field loses focus, and the length is checked
   * then.
   */
  readonly form = new FormGroup({
    myShift: optionControl<VaqShift>(),
    changeType: optionControl<Type>(),
    requestEmployee: optionControl<VaqMatchPersona>(),
    selectedEmployeeShift: optionControl<VaqShift>(),
    comment: new FormControl('', {
      nonNullable: true,
      updateOn: 'blur',
      validators: Validators.maxLength(SCHEDULE_COMMENT_LIMIT),
    }),
  });

  constructor() {
    // Subscribed in the constructor because `takeUntilDestroyed` without an argument needs the
    // injection context. Clearing the co-worker in `startRequest` arrives here as well, with null,
    // and then the shift is locked and `searchShifts` returns early.
    choicesOf(this.form.controls.requestEmployee).subscribe(coworker => {
      // The selected shift belongs to the previous co-worker.
      this.form.controls.selectedEmployeeShift.reset({ value: null, disabled: !coworker || !this.isShiftSwap() });
      this.searchShifts();
    });
  }

  protected abstract title(): string;

  readonly getEmployeeSelectorConfig = () =>
    this.selectorOf(
      this.form.controls.requestEmployee,
      'vaq.sched.mobile.page.request.list.description.receiver',
      'vaq.sched.page.request.shift.searchForEmployee',
      {
        items: () =>
          this.shiftMatchPersonas$.pipe(
            map(({ value }) => value.map(persona => ({ label: { value: persona.preferredName }, value: persona }))),
          ),
      },
    );

  readonly getEmployeeShiftSelectorConfig = () =>
    this.selectorOf(
      this.form.controls.selectedEmployeeShift,
      'vaq.sched.mobile.page.request.list.shiftObtained',
      'vaq.sched.page.request.shift.searchForShift',
      {
        items: () => this.employeeShiftsToSwap$.pipe(map(({ value }) => this.optionsOf(value))),
        loading: () => this.employeeShiftsToSwap$.pipe(map(({ loading }) => loading)),
      },
    );

  readonly getShiftSelectorConfig = () =>
    this.selectorOf(
      this.form.controls.myShift,
      'vaq.sched.mobile.page.request.list.shiftGiven',
      'vaq.sched.page.request.shift.searchForShift',
      {
        // Shifts that have begun can't be requested any more. A missing list is passed on as it
        // is, so that it isn't mistaken for a schedule without shifts.
        items: () =>
          this.myScheduleShifts$.pipe(
            map(shifts => shifts && this.optionsOf(shifts.filter(shift => !hasBegun(shift)))),
          ),
      },
    );

  /**
   * Doesn't use `selectorOf`, which needs values with an id and adds a search: these values are
   * plain strings.
   */
  readonly getChangeTypeSelectorConfig = (): OptionSelectorConfiguration<Type> => {
    const { changeType } = this.form.controls;
    const options$ = this.allowedTypes$.pipe(
      map(types => types.map(value => ({ label: { translationKey: REQUEST_TYPE_KEYS[value] }, value }))),
    );
    return {
      mode: SelectorMode.SINGLE_SELECT,
      title: { translationKey: 'vaq.sched.mobile.page.request.type' },
      optionsSource: optionsSourceOf({ items: () => options$, loading: () => this.isConfigLoading$ }),
      selectedValues: changeType.value?.value ?? '',
      actions: selectActions<Type>(SELECT, option => changeType.setValue(option)),
    };
  };

  submitRequest(): void {
    const [shift, requestType, persona] = [this.ownShift(), this.type(), this.currentSelectedPersona()];
    // The non-null assertions in `bodyOf` depend on this check. A valid form has a co-worker
    // unless the shift is given away, and for a swap also their shift, because exactly those
    // controls are enabled and required then.
    if (this.form.invalid || !shift || !requestType || !persona) return;
    void this.submission.send(
      SubmitScheduleChangeRequest({ requestBody: this.bodyOf(shift.id, persona.id), requestType }),
      SubmitScheduleChangeRequestSuccess,
      SubmitScheduleChangeRequestFailure,
    );
  }

  protected getShiftDateTime(shift: VaqShift): string {
    return this.texts.getShiftDateTime(shift, this.timeZone());
  }

  /**
   * Called for a new shift or kind of change: clears the co-worker, whose shift can only be chosen after them, and
   * searches again.
   */
  protected startRequest(): void {
    // The kind of change must be set before this runs, since it decides whether a co-worker can be
    // chosen: giving a shift away has no receiver. The co-worker's shift is locked in any case
    // until a co-worker is picked.
    const { requestEmployee, selectedEmployeeShift } = this.form.controls;
    requestEmployee.reset({ value: null, disabled: this.isGiveToUnassigned() });
    selectedEmployeeShift.reset({ value: null, disabled: true });
    this.searchCoworkers();
  }

  protected searchCoworkers(): void {
    const shift = this.ownShift();
    // In the form with free choices either may come first, so the search waits until both are
    // known.
    if (!shift || !this.type()) return;
    this.store.dispatch(
      LoadShiftMatchPersonas({
        scheduleTeamId: this.scheduleTeamId(),
        matchAvailability: true,
        matchJob: false,
        matchSeniority: false,
        matchSwap: this.isShiftSwap(),
        greatToLeast: true,
        scheduleDayPartIds: [shift.id],
      }),
    );
  }

  protected searchShifts(): void {
    // Read from the control itself, which already holds the new value when its `valueChanges`
    // emits; the group's `value` is updated only afterwards.
    const personaId = this.form.controls.requestEmployee.value?.value.id;
    if (!personaId) return;
    // The co-worker's shifts are searched in the period that the user's own schedule is showing.
    const { startDate, endDate } = this.filters();
    this.store.dispatch(
      LoadEmployeeShiftsToSwap({
        personaId,
        teamId: this.scheduleTeamId(),
        startDate: isoDay(startDate),
        endDate: isoDay(endDate),
      }),
    );
  }

  private bodyOf(scheduleDayPartId: string, ownId: string): VaqScheduleChangeRequest {
    // `getRawValue` includes disabled controls, which `value` would leave out.
    const { requestEmployee, selectedEmployeeShift, comment } = this.form.getRawValue();
    const scheduleTeamId = this.scheduleTeamId();
    // A shift given away goes to nobody, hence the null. This body names the team as an object,
    // the one below by its id.
    if (this.isGiveToUnassigned()) {
      return {
        changes: [{ scheduleDayPartId, fromId: ownId, toId: null }],
        scheduleTeam: { id: scheduleTeamId },
        comment,
      };
    }
    const coworkerId = requestEmployee!.value.id;
    // A fill-in is this single change. A swap adds the reverse one: if user U gives shift 1 to
    // co-worker C for shift 2, the changes are 1 from U to C and 2 from C to U.
    const changes = [{ scheduleDayPartId, fromId: ownId, toId: coworkerId }];
    if (this.isShiftSwap())
      changes.push({ scheduleDayPartId: selectedEmployeeShift!.value.id, fromId: coworkerId, toId: ownId });
    return { changes, scheduleTeamId, comment, shiftSwapType: VaqShiftSwapType.SELECT_EMPLOYEES };
  }

  private optionsOf(shifts: VaqShift[]): SelectorOption<VaqShift>[] {
    return shifts.map(shift => ({ label: { value: this.getShiftDateTime(shift) }, value: shift }));
  }

  private selectorOf<Value extends { id: string }>(
    control: OptionControl<Value>,
    title: string,
    searchPlaceholder: string,
    source: Parameters<typeof optionsSourceOf<Value>>[0],
  ): OptionSelectorConfiguration<Value> {
    return {
      mode: SelectorMode.SINGLE_SELECT,
      title: { translationKey: title },
      enableSearch: true,
      searchPlaceholder: { translationKey: searchPlaceholder },
      optionsSource: optionsSourceOf(source),
      selectedValues: control.value?.value.id ?? '',
      // `selectedValues` holds the id and not the object, so options have to be matched by id. The
      // choice then survives a reload that brings new objects for the same shifts.
      valueComparator: ({ id }) => id,
      actions: selectActions<Value>(SELECT, option => control.setValue(option)),
    };
  }
}

/** Requests one kind of change for a given shift. */
@Component({
  selector: 'vaq-shift-change-request',
  imports: [PlaForms, PlaSharedModule],
  templateUrl: './request-forms.html',
  styleUrl: './request-forms.css',
})
export class VaqShiftChangeRequestComponent extends ChangeRequestForm implements OnInit {
  @Input({ required: true }) requestType!: Type;
  @Input({ required: true }) shift!: VaqShift;
  @Input({ required: true }) teamId!: string;

  /**
   * The inputs aren't set yet in the constructor, so the form is filled from here.
   */
  ngOnInit(): void {
    this.initForm();
  }

  initForm(): void {
    // The three signals come first, because `startRequest` reads them for the locks and for the
    // search.
    this.ownShift.set(this.shift);
    this.scheduleTeamId.set(this.teamId);
    this.type.set(this.requestType);
    this.startRequest();
  }

  protected title(): string {
    return REQUEST_TYPE_KEYS[this.requestType];
  }
}

/** The same form, in which users also choose the shift and the kind of change. */
@Component({
  selector: 'vaq-schedule-change-request',
  imports: [PlaForms, PlaSharedModule],
  templateUrl: './request-forms.html',
  styleUrl: './request-forms.css',
})
export class VaqScheduleChangeRequestComponent extends ChangeRequestForm {
  constructor() {
    super();
    const { myShift, changeType } = this.form.controls;
    // `enable` emits a value change too. Called before the subscriptions below, it doesn't reach
    // them.
    myShift.enable();
    changeType.enable();
    choicesOf(myShift).subscribe(shift => {
      if (!shift) return;
      // The shift's own team, because the selected one may be "ALL".
      const scheduleTeamId = shift.scheduleTeam.id;
      // Shift and team are set before anything is read: `teamConfig` and `allowedTypes` are
      // computed from the team and give the new team's values right away.
      this.ownShift.set(shift);
      this.scheduleTeamId.set(scheduleTeamId);
      if (!this.teamConfig()) this.store.dispatch(LoadEmployeeScheduleTeamData({ scheduleTeamId }));
      // Keeps the kind of change if the new team allows it. With SWAP chosen and a shift of an
      // unposted team, SWAP isn't allowed, so it is reset; the subscription below then clears
      // `type` and the co-worker. The same happens while the team's settings are still being
      // loaded.
      if (this.allowedTypes().some(type => type === this.type())) this.startRequest();
      else changeType.reset();
    });
    choicesOf(changeType).subscribe(type => {
      // Must precede `startRequest`, which would otherwise lock and search for the previous kind.
      this.type.set(type);
      this.startRequest();
    });
  }

  protected title(): string {
    return 'vaq.sched.mobile.page.request.create';
  }
}
