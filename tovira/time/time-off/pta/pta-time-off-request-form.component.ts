/*
 * Collects a new time-off request and sends it, adapting the fields to the chosen type. Changes of
 * the form controls are copied into signals, from which the type, its reasons and the balance are
 * computed out of the store. Choosing a type sets the signal first, then loads the reasons and
 * adjusts the fields; the balance follows shortly after, for the last day of the range. Submitting
 * builds the request from the form and waits for one of three outcomes, and a refusal puts the
 * server's messages into the form.
 */
import {
  Component,
  DestroyRef,
  ElementRef,
  Input,
  afterRenderEffect,
  computed,
  inject,
  signal,
  viewChild,
  type OnInit,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators, type AbstractControl, type ValidatorFn } from '@angular/forms';
import { ZuvBanner, ZuvDatePickerController } from '@bindings/generated/elements';
import { TranslationService } from '@frame/language';
import { keepCurrent } from '@frame/state/shown-data';
import { Store } from '@ngrx/store';
import {
  DateRangePipe,
  FormSubmission,
  LAST_DAY,
  PlaForms,
  PlaSharedModule,
  isoDay,
  localDay,
  startAfter,
} from '@tovira/ui';
import { SelectorMode } from '@tovira/ui/option-selector';
import { combineLatest, debounceTime, distinctUntilChanged, filter, map, startWith } from 'rxjs';
import { PtaCommonModule, PtaDateFormats, PtaFormName, selectPtaTime12h, type PtaValidationResponse } from '../../pta';
import { prepareRequestForSubmission, timeOfDay, validRange, type PtaDateRange } from './pta-request-rules';
import { PtaTimeOffElement, type PtaTimeOffType } from './pta-time-off-api';
import * as Pta from './pta-time-off.slice';

const YEARS_BACK = 3;
const COMMENT_MAX_LENGTH = 255;

/**
 * `nonNullable` makes a reset without a value return to the initial one. Fields created as
 * disabled take no part in validation, so the required times do not block a request for whole
 * days.
 */
const control = <T>(value: T, disabled: boolean, ...validators: ValidatorFn[]) =>
  new FormControl({ value, disabled }, { nonNullable: true, validators });
const setEnabled = (field: AbstractControl, isEnabled: boolean) => (isEnabled ? field.enable() : field.disable());

function earliestStart(): Date {
  const limit = localDay();
  // On 29 February the date rolls over if the target year has no such day: from 2024-02-29 it
  // becomes 2021-03-01.
  limit.setFullYear(limit.getFullYear() - YEARS_BACK);
  return limit;
}

const laterThanStart: ValidatorFn = ({ value, parent }) => {
  // The start is read through the parent, which is missing while the control is being constructed,
  // hence the optional access. Only equal times are refused: 09:30 to 09:30 fails, 22:00 to 06:00
  // passes. If either time is missing, the error is left to `required`.
  const [from, to] = [timeOfDay(parent?.get('startTime')?.value as string), timeOfDay(value as string)];
  // Before the start, it is on the next day: people take a part of a night off, too.
  return from && to && to === from ? { notLater: true } : null;
};

/** The modal in which an employee asks for time off. It opens only once the types are loaded. */
@Component({
  selector: 'pta-time-off-request-form',
  imports: [PlaForms, PlaSharedModule, PtaCommonModule, ZuvBanner, ZuvDatePickerController],
  templateUrl: './pta-time-off-request-form.component.html',
})
export class PtaTimeOffRequestFormComponent implements OnInit {
  private readonly store = inject(Store);
  private readonly destroyRef = inject(DestroyRef);
  private readonly translation = inject(TranslationService);
  private readonly ranges = inject(DateRangePipe);
  private readonly calendar = viewChild.required(ZuvDatePickerController);
  private readonly messages = viewChild<ElementRef<HTMLElement>>('messages');
  private readonly time12h = this.store.selectSignal(selectPtaTime12h);
  private readonly typeBalances = this.store.selectSignal(Pta.selectPtaTypeBalances);
  /**
   * Copy of the selected name, because computed signals cannot follow a form control.
   */
  private readonly typeName = signal('');
  private readonly balanceKey = signal('');
  /**
   * The day that was last asked for, kept so that a refresh repeats the same request.
   */
  protected balanceDay = '';
  private isCalendarOpen = false;

  /** The type that is selected at first. */
  @Input() lastType?: PtaTimeOffType;

  /**
   * Has to stay above `form`, whose date validator reads it during initialisation.
   */
  protected readonly earliestStart = earliestStart();
  readonly form = new FormGroup({
    type: control('', false, Validators.required),
    partialDay: control(false, true, Validators.required),
    startTime: control('', true, Validators.required),
    endTime: control('', true, Validators.required, laterThanStart),
    reasons: control<string | null>(null, false),
    comments: control('', false, Validators.maxLength(COMMENT_MAX_LENGTH)),
    payCurrent: control(false, true),
    dateRange: control<PtaDateRange>({}, false, startAfter(this.earliestStart), validRange),
  });

  protected readonly types = this.store.selectSignal(Pta.selectPtaTypesState);
  /**
   * If the server refuses the request, for example because the balance is too low, its messages are shown below the
   * fields, unless the user has left the form.
   */
  protected readonly submission = new FormSubmission(error => {
    // Joins the texts into one only if the form is gone. While it is open, the text is empty,
    // because `responseMessages` already shows them.
    const { messages } = error as Partial<PtaValidationResponse>;
    if (!messages) return null;
    this.responseMessages.set(messages);
    return this.destroyRef.destroyed ? messages.map(({ text }) => text).join(' ') : '';
  });
  protected readonly type = computed(() => this.types().entities[this.typeName()]);
  protected readonly isPartialDay = signal(false);
  protected readonly responseMessages = signal<readonly { text: string }[]>([]);
  protected readonly balance = computed(() => this.typeBalances()[this.balanceKey()]);
  protected readonly balancePermission = [PtaFormName.TIME_OFF_CALENDAR, PtaTimeOffElement.BALANCES, 'IS_ACT_OR_VIEW'];
  protected readonly timeFormat = computed(() =>
    this.time12h() ? PtaDateFormats.AM_PM : PtaDateFormats.MILITARY_TIME,
  );
  /**
   * Read once, not followed, which is enough because the types are loaded before the form opens.
   */
  protected readonly typeChoice = choiceOf(this.store.selectSignal(Pta.selectPtaTimeOffTypes)());
  protected readonly reasonChoice = computed(() => {
    const { reasons: sent, reasonRequired } = this.type() ?? {};
    // The server may list its own "no reason", which is empty.
    const reasons = sent?.filter(({ name, locName }) => name && locName);
    // "None" is offered only beside real reasons and only if a reason is optional: two reasons
    // give three options, or two if one is required. An empty list stays empty, and reasons that
    // are not loaded leave the options undefined.
    const none = reasons?.length && !reasonRequired ? [{ value: '', label: { translationKey: 'pellora.None' } }] : [];
    const choice = choiceOf(reasons);
    return { ...choice, options: choice.options && [...none, ...choice.options] };
  });

  /**
   * The reasons are stored in the type, but their loading and error flags belong to the state of
   * all types, so the second call puts the three together. Scrolling waits for the render, because
   * the element with the messages does not exist before it.
   */
  constructor() {
    keepCurrent(this.balance, () => this.loadBalance(this.balanceDay), { isNew: true });
    keepCurrent(
      () => ({
        loaded: !!this.type()?.reasons,
        loading: this.types().reasonsLoading,
        error: this.types().reasonsError,
      }),
      () => this.loadReasons(),
      { isNew: true },
    );
    afterRenderEffect(() => this.messages()?.nativeElement.scrollIntoView({ block: 'nearest' }));
  }

  ngOnInit(): void {
    const { type, partialDay, startTime, endTime } = this.form.controls;
    // Has to come before the stream below, whose first value is read when it is built. The stream
    // skips an empty name, and picking the same type again does not clear the reason.
    type.setValue(this.lastType?.name ?? '');
    const typeName$ = type.valueChanges.pipe(startWith(type.value), filter(Boolean), distinctUntilChanged());

    // Subscribed before the type is set up, so that switching partial days off there also disables
    // the times.
    partialDay.valueChanges.pipe(takeUntilDestroyed(this.destroyRef)).subscribe(isPartial => {
      this.isPartialDay.set(isPartial);
      for (const time of [startTime, endTime]) setEnabled(time, isPartial);
    });
    // Angular does not validate the end again when its sibling changes. With 09:00 to 10:00,
    // moving the start to 10:00 has to make the end invalid.
    startTime.valueChanges.pipe(takeUntilDestroyed(this.destroyRef)).subscribe(() => endTime.updateValueAndValidity());
    typeName$.pipe(takeUntilDestroyed(this.destroyRef)).subscribe(name => this.setupFormValidationControls(name));

    // The initial null lets the balance load before a date is picked, for today. For 3 to 7 March,
    // it is the balance of 7 March.
    const endDate$ = this.form.controls.dateRange.valueChanges.pipe(
      map(({ endDate }) => endDate),
      startWith(null),
    );
    // The short delay merges changes that come together, such as a new type and a new range, into
    // one request.
    combineLatest([endDate$, typeName$])
      .pipe(debounceTime(50), takeUntilDestroyed(this.destroyRef))
      .subscribe(([endDate]) => this.loadBalance(endDate || isoDay()));
  }

  protected loadReasons(): void {
    this.store.dispatch(Pta.LoadPtaTypeReasons({ typeName: this.typeName() }));
  }

  /** The day picked in the calendar becomes both the start and the end. */
  protected async openSingleDatePicker({ target }: Event): Promise<void> {
    // A second tap while the calendar is opening or open is ignored. The flag is cleared when it
    // closes, whether or not a day was picked.
    if (this.isCalendarOpen) return;
    this.isCalendarOpen = true;
    const { dateRange } = this.form.controls;
    await this.calendar().present(
      {
        heading: this.translation.instant('pta.pto.single_day'),
        doneLabel: this.translation.instant('pellora.Save'),
        defaultDate: dateRange.value.startDate || dateRange.value.endDate || undefined,
        minDate: isoDay(this.earliestStart),
        maxDate: LAST_DAY,
      },
      {
        onWillClose: ({ data }) => {
          this.isCalendarOpen = false;
          const day = data?.data;
          // Closing without a day brings no string, and the range stays as it was.
          if (typeof day === 'string' && day) dateRange.setValue({ startDate: day, endDate: day });
        },
      },
      { target: target as HTMLElement },
    );
  }

  protected submit(): void {
    const type = this.type();
    if (!this.form.valid || !type) return;
    // Includes disabled fields, which `form.value` would leave out, so the preparation gets the
    // complete set and the type to judge it by.
    const values = this.form.getRawValue();
    const reason = this.store.selectSignal(
      Pta.selectPtaTypeReason({ typeName: type.name, reasonName: values.reasons }),
    );
    // Clears the messages of the previous attempt, so that a refusal shown afterwards belongs to
    // this one.
    this.responseMessages.set([]);
    this.submission.about = this.ranges.transform(values.dateRange);
    void this.submission.send(
      Pta.CreatePtaTimeOffRequest(prepareRequestForSubmission(values, type, reason())),
      Pta.CreatePtaTimeOffRequestSuccess,
      Pta.CreatePtaTimeOffRequestRefused,
      Pta.CreatePtaTimeOffRequestFail,
    );
  }

  private setupFormValidationControls(typeName: string): void {
    const { partialDay, reasons, payCurrent } = this.form.controls;
    // Comes first, because `loadReasons` and `type` both read this signal and would otherwise work
    // with the previous type.
    this.typeName.set(typeName);
    this.loadReasons();
    const type = this.type();
    // A type for whole days only has to clear the box as well as disable it, since disabling keeps
    // the value.
    if (type?.fullDay) partialDay.setValue(false);
    setEnabled(partialDay, !type?.fullDay);
    // Each type has its own reasons.
    reasons.reset(null);
    setEnabled(payCurrent, !!type?.payCurrent);
  }

  private loadBalance(start: string): void {
    const type = this.type();
    if (!type) return;
    this.balanceDay = start;
    // The key changes before the answer arrives, so the balance of the previous day or type is no
    // longer shown as if it were the new one.
    this.balanceKey.set(Pta.typeBalanceKey({ type, start }));
    this.store.dispatch(Pta.LoadPtaTypeBalance({ type, start }));
  }
}

/** Without records, which are still loading, the selector waits for them. */
function choiceOf(records: readonly { name: string; locName: string }[] | null | undefined) {
  // Null and undefined leave `options` undefined, while an empty list gives an empty choice.
  return {
    mode: SelectorMode.SINGLE_SELECT,
    options: records?.map(({ name, locName }) => ({ value: name, label: { value: locName } })),
  };
}
