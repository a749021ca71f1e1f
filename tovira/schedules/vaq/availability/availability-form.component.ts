/*
 * Edits one availability, either empty or filled from the store, and sends the result as a create
 * or an update action. The description and dates live in the reactive form, whereas the weekdays'
 * windows live in the `days` signal, so changing a window has to mark the form dirty by hand. That
 * dirty mark decides whether a later load of the list may still replace what is shown. Windows are
 * asked for in a second form whose answer is merged into `days`, and no edit is dispatched before
 * `submit`.
 */
import { Component, DestroyRef, Input, computed, inject, signal, type OnInit } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { FormBuilder, Validators } from '@angular/forms';
import { TranslationService } from '@frame/language';
import { Store } from '@ngrx/store';
import {
  CreateAvailability,
  injectVaqSubmission,
  SaveAvailabilityFailure,
  SaveAvailabilitySuccess,
  UpdateAvailability,
  VaqTimeHelperService,
  type VaqAvailability,
  type VaqAvailabilityDay,
  type VaqTimeWindow,
} from '@tovira/time/vaq';
import { FormOpener, PlaForms, PlaSharedModule, type AppBarAction } from '@tovira/ui';
import { dayAfter } from '@tovira/ui/formats/local-days';
import { VaqAvailabilityHelper, lockDaysOf } from './availability.helper';
import { getSchedAvailabilityConfiguration, getSchedAvailabilityMap } from './availability.selectors';
import {
  VaqAvailabilityTimeWindowComponent,
  VaqAvailabilityTimeWindowsListComponent,
  type TimeWindowAnswer,
} from './time-windows';

/** Creates or changes one availability: a range of dates, and the time windows of each weekday. */
@Component({
  selector: 'vaq-availability-form',
  imports: [PlaForms, PlaSharedModule, VaqAvailabilityTimeWindowsListComponent],
  template: `
    <pla-form
      [title]="'vaq.sched.page.availability' | translate"
      [submission]="submission"
      [submitLabel]="'pellora.Save' | translate">
      @if (config() && days().length) {
        <form [formGroup]="form" (ngSubmit)="submit()">
          <pla-form-item>
            <zuv-label>{{ 'pellora.Description' | translate }}</zuv-label>
            <zuv-input formControlName="description" required />
          </pla-form-item>
          <pla-form-row>
            <pla-form-col>
              <pla-form-item>
                <pla-date-input
                  formControlName="startDate"
                  [required]="!!lockDays() && !id"
                  [label]="'mobile.time.startDate' | translate"
                  [pickableStartDate]="firstStartDate()"
                  [canBackwardsSelected]="canStartDateBackwardsSelected()" />
                @if (lockDays(); as days) {
                  <p>{{ 'vaq.sched.mobile.page.availability.lockHint' | translate: { days } }}</p>
                }
              </pla-form-item>
            </pla-form-col>
            <pla-form-col>
              <pla-form-item>
                <pla-date-input
                  formControlName="endDate"
                  [label]="'vaq.sched.mobile.page.availability.endDate' | translate"
                  [pickableStartDate]="firstEndDate()"
                  [canBackwardsSelected]="canEndDateBackwardsSelected()" />
              </pla-form-item>
            </pla-form-col>
          </pla-form-row>
        </form>
        <pla-section-heading [label]="'vaq.sched.page.availability' | translate" [actions]="actions" />
        <div class="pla-surface pla-divided" role="list">
          @for (day of days(); track day.dayOfTheWeek) {
            @let summary = getAvailabilityDayDetails(day);
            @let isOpen = openDay() === day.dayOfTheWeek && day.details.length > 1;
            <zuv-list-item (zuvListItemClicked)="openWindows(day)">
              <p class="zuv-line-primary">{{ summary.day }}</p>
              <p class="zuv-line-tertiary">{{ summary.detail | translate }}</p>
              @if (summary.preferred) {
                <pla-status slot="right" tone="success">{{ summary.preferred | translate }}</pla-status>
              }
              <zuv-icon
                slot="right"
                flipRtl
                [name]="isOpen ? 'menu-caret-down' : day.details.length ? 'menu-caret-right' : 'add'" />
            </zuv-list-item>
            @if (isOpen) {
              <vaq-availability-time-windows-list
                role="listitem"
                [windows]="day.details"
                (editTimeWindow)="editTimeWindow(day, $event)" />
            }
          }
        </div>
      } @else {
        <pla-list-spinner />
      }
    </pla-form>
  `,
})
export class VaqAvailabilityFormComponent implements OnInit {
  private readonly store = inject(Store);
  private readonly translation = inject(TranslationService);
  private readonly vaqTimeHelperService = inject(VaqTimeHelperService);
  private readonly helper = inject(VaqAvailabilityHelper);
  private readonly destroyRef = inject(DestroyRef);
  private readonly forms = inject(FormOpener);
  /**
   * Indexed from 0, whereas `dayOfTheWeek` counts from 1: the name of day 1 is at index 0.
   */
  private readonly weekdays = this.vaqTimeHelperService.getWeekdays();
  /** The availability with which the form opened. */
  private readonly shown = signal<VaqAvailability | undefined>(undefined);

  /** Undefined for a new availability. */
  @Input() id?: string;

  protected readonly submission = injectVaqSubmission('sched');
  protected readonly form = inject(FormBuilder).group({
    description: ['', [Validators.required, Validators.maxLength(100)]],
    startDate: [null as string | null],
    endDate: [null as string | null],
  });
  /**
   * Needs one entry per weekday, in order, because `addWindow` finds a day by its position. While
   * it's empty, the template shows a spinner.
   */
  protected readonly days = signal<VaqAvailabilityDay[]>([]);
  /**
   * The weekday whose windows are unfolded, at most one at a time. The template also requires more
   * than one window, so a list folds up by itself when a removal leaves a single one.
   */
  protected readonly openDay = signal<number | null>(null);
  protected readonly config = this.store.selectSignal(getSchedAvailabilityConfiguration);
  protected readonly lockDays = computed(() => lockDaysOf(this.config()));
  /** An availability that has already begun may keep its start date. */
  protected readonly firstStartDate = computed(() => {
    // Without a lock there is no earliest date, which also makes `canStartDateBackwardsSelected`
    // true.
    if (!this.lockDays()) return null;
    const [unlocked, stored] = [dayAfter(new Date(), this.lockDays()), this.shown()?.validFrom];
    return stored && stored < unlocked ? stored : unlocked;
  });
  /**
   * Follows the start date both when the user picks it and when `setValue` fills the form, as both
   * emit `valueChanges`. Without a start date the end date has no lower limit.
   */
  protected readonly firstEndDate = toSignal(this.form.controls.startDate.valueChanges, { initialValue: null });
  protected readonly canStartDateBackwardsSelected = computed(() => !this.firstStartDate());
  protected readonly canEndDateBackwardsSelected = computed(() => !this.firstEndDate());
  protected readonly actions: AppBarAction[] = [
    {
      label: { translationKey: 'vaq.sched.controls.form.action.add' },
      isPrimary: true,
      handler: () => this.addTimeWindow(),
    },
  ];

  constructor() {
    const { startDate, endDate } = this.form.controls;
    // A missing date passes, since an availability may be open at either end. Dates written as
    // year, month and day compare correctly as strings, and an end equal to the start is valid.
    endDate.addValidators(({ value }) =>
      value && startDate.value && value < startDate.value ? { endBeforeStart: true } : null,
    );
    // The validator belongs to the end date but reads the start date too, and Angular doesn't run
    // it again when only a sibling changes. Without this, moving the start beyond the end would go
    // unnoticed.
    startDate.valueChanges.pipe(takeUntilDestroyed()).subscribe(() => endDate.updateValueAndValidity());
  }

  /**
   * The `id` input isn't set yet in the constructor, so the choice between a new and a stored
   * availability has to wait until here.
   */
  ngOnInit(): void {
    this.initDetails();
  }

  initDetails(): void {
    const { id } = this;
    if (!id) return this.days.set(this.weekdays.map((_, index) => ({ week: 0, dayOfTheWeek: index + 1, details: [] })));
    // `ngOnInit` runs outside an injection context, so `takeUntilDestroyed` must be handed the
    // `DestroyRef`.
    this.store
      .select(getSchedAvailabilityMap)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(availabilities => {
        // Undefined until the list has loaded, or when it doesn't hold this id. The form then
        // keeps what it has.
        const stored = availabilities?.get(id);
        // The list may reload, which must not overwrite the user's changes.
        if (!stored || this.form.dirty) return;
        // Setting values from code doesn't make the form dirty, so an untouched form goes on
        // following the store. `shown` changes together with the fields and thus stays the state
        // from which the user's edits started.
        this.days.set(stored.days);
        this.shown.set(stored);
        this.form.setValue({
          description: stored.name,
          startDate: stored.validFrom ?? null,
          endDate: stored.validTo ?? null,
        });
      });
  }

  getAvailabilityDayDetails({ dayOfTheWeek, details }: VaqAvailabilityDay): {
    day: string;
    detail: string;
    preferred?: string;
  } {
    const day = this.weekdays[dayOfTheWeek - 1];
    if (!details.length) return { day, detail: 'vaq.sched.page.availability.unavailable' };
    // Only the first window is spelt out and the rest are counted, so 06:00 to 08:00 followed by
    // one other window reads "6:00 am - 8:00 am, 1 more".
    const [{ startTime, endTime, preferred }, ...others] = details;
    const detail = this.vaqTimeHelperService.formatTime(startTime, endTime);
    // Only a day with a single window can be marked as preferred. Spreading a false value adds no
    // property, so `preferred` is then absent.
    if (!others.length)
      return { day, detail, ...(preferred && { preferred: 'vaq.sched.page.availability.preferred' }) };
    const more = this.translation.instant('vaq.sched.mobile.page.availability.moreTimeWindows', {
      number: others.length,
    });
    return { day, detail: `${detail}, ${more}` };
  }

  /**
   * The button in the heading belongs to no weekday, so the window form starts with day 1. The
   * weekday in its answer is the one that counts.
   */
  addTimeWindow(dayOfTheWeek = 1): Promise<void> {
    return this.askForWindow(dayOfTheWeek);
  }

  editTimeWindow({ dayOfTheWeek }: VaqAvailabilityDay, window: VaqTimeWindow): Promise<void> {
    return this.askForWindow(dayOfTheWeek, window);
  }

  submit(): void {
    if (this.form.invalid) return;
    const { description, startDate, endDate } = this.form.getRawValue();
    // The windows aren't part of the form's value and come from `days`. An empty date becomes
    // null, which leaves that end open.
    const availabilityRequest = {
      name: description ?? '',
      validFrom: startDate || null,
      validTo: endDate || null,
      days: this.days(),
    };
    this.submission.about = availabilityRequest.name;
    // An update also carries the state with which the form opened, so that the user's own changes
    // can be told from those somebody else has saved in the meantime.
    void this.submission.send(
      this.id
        ? UpdateAvailability({ id: this.id, availabilityRequest, shown: this.shown() })
        : CreateAvailability({ availabilityRequest }),
      SaveAvailabilitySuccess,
      SaveAvailabilityFailure,
    );
  }

  /** A day with a single window opens it directly instead of a list. */
  protected openWindows(day: VaqAvailabilityDay): void {
    // Choosing the unfolded day again folds it up. A day without windows passes undefined from
    // `at(0)`, which asks for a new window on that day.
    if (day.details.length > 1) this.openDay.update(open => (open === day.dayOfTheWeek ? null : day.dayOfTheWeek));
    else void this.askForWindow(day.dayOfTheWeek, day.details.at(0));
  }

  private async askForWindow(dayOfTheWeek: number, window?: VaqTimeWindow): Promise<void> {
    const load = () => Promise.resolve(VaqAvailabilityTimeWindowComponent);
    const answer = (await this.forms.open(load, { dayOfTheWeek, window })) as TimeWindowAnswer | undefined;
    // Without an answer, neither the windows nor the dirty mark may change.
    if (!answer) return;
    // The windows aren't form controls, so without this mark the next load of the list would
    // overwrite them.
    this.form.markAsDirty();
    // The edited window is taken out first because the answer replaces it, possibly on another
    // weekday. It's found by identity, so `window` must be the very object held in `days`. For a
    // new window it's undefined and the filter keeps everything.
    const others = this.days().map(day => ({ ...day, details: day.details.filter(kept => kept !== window) }));
    if (answer === 'removed') return this.days.set(others);
    const { dayOfTheWeek: chosenDay, ...added } = answer;
    // The helper merges or cuts what the window meets. Adding 07:00 to 10:00 to a day with 06:00
    // to 08:00 of the same kind leaves one window, 06:00 to 10:00.
    this.days.set(this.helper.addWindow(others, chosenDay, added));
  }
}
