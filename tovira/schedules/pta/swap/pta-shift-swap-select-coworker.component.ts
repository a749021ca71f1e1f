/*
 * Leads from a list of co-workers to the shift of one of them. The filters and the start of the
 * user's shift form the `payload`, which the list also uses for reloading and paging. Changes of
 * the filters go through `onFilterChange`, which stores them and asks for a new list. Tapping a
 * co-worker opens the side-by-side schedules; this dialog closes only when a shift is picked
 * there, otherwise the user is back at the list.
 */
import { Component, Input, computed, inject, signal, type OnInit } from '@angular/core';
import { ZuvChip, ZuvChipGroup } from '@bindings/generated/elements';
import { Store } from '@ngrx/store';
import {
  ReloadSubstituteEmployees,
  selectPtaUserName,
  type PtaScheduleShift,
  type PtaSubstituteEmployee,
  type PtaSwapFilters,
} from '@tovira/time/pta';
import { FormOpener, FormSubmission, PlaForms, PlaSharedModule, type AppBarAction } from '@tovira/ui';
import { wallClockOf } from '../schedule-entries';
import { PtaShiftSwapCoworkerListComponent } from './pta-shift-swap-coworker-list.component';
import { FILTER_LABELS, FilterChips, type FilterChip } from './swap-filters';

/**
 * Both halves are needed: the request takes the substitute from the co-worker and the times from
 * the shift.
 */
export interface PtaSelectedCoworkerShift {
  coworker: PtaSubstituteEmployee;
  shift: PtaScheduleShift;
}

/** Lets the user choose a co-worker and then the shift to swap with. Closes with a `PtaSelectedCoworkerShift`. */
@Component({
  selector: 'pta-shift-swap-select-coworker',
  imports: [PlaForms, PlaSharedModule, PtaShiftSwapCoworkerListComponent, ZuvChip, ZuvChipGroup],
  template: `
    <pla-form hideSubmitButton [title]="'pta.schedule.select_coworker' | translate" [actions]="actions">
      @if (chips().length) {
        <zuv-chip-group below-bar>
          @for (kind of chips(); track kind) {
            @let text = filters()[kind] === true ? (labels[kind] | translate) : filters()[kind];
            <zuv-chip
              role="listitem"
              [isDismissible]="true"
              [dismissAriaLabel]="'pta.schedule.remove_filter' | translate: { name: text }"
              (zuvOnDismiss)="removeFilter(kind)">
              <span>{{ text }}</span>
            </zuv-chip>
          }
        </zuv-chip-group>
      }
      <pta-shift-swap-coworker-list [payload]="payload()" (selectedCoWorker)="compareWith($event)" />
    </pla-form>
  `,
  styles: 'zuv-chip-group { padding: var(--zuv_ref_spacing_08) var(--pla-gap); }',
})
export class PtaShiftSwapSelectCoworkerComponent implements OnInit {
  private readonly store = inject(Store);
  private readonly forms = inject(FormOpener);
  private readonly submission = new FormSubmission();
  private readonly myEmpName = this.store.selectSignal(selectPtaUserName);
  /**
   * A copy of `shift.startTime` as a signal, because `shift` is a plain input that `payload` can't
   * track.
   */
  private readonly startTime = signal<string | undefined>(undefined);

  /** The user's own shift, which they want to swap. */
  @Input({ required: true }) shift!: PtaScheduleShift;
  /** Belongs to the form that opens this one, so that the filters are still set when it is opened again. */
  @Input() filters = signal<PtaSwapFilters>({});

  protected readonly labels = FILTER_LABELS;
  /**
   * A filter with a falsy value gets no chip. The order is that of `FilterChips` and not the order
   * of choosing.
   */
  protected readonly chips = computed(() => Object.values(FilterChips).filter(kind => this.filters()[kind]));
  protected readonly payload = computed(() => ({ ...this.filters(), startTime: this.startTime() }));
  protected readonly actions: AppBarAction[] = [
    {
      icon: 'filter',
      description: { translationKey: 'pta.schedule.filter_coworkers' },
      isPrimary: true,
      handler: () => this.openFilters(),
    },
  ];

  ngOnInit(): void {
    // Must come before the first load, or the request would go out without a start time.
    this.startTime.set(this.shift.startTime);
    this.onFilterChange(this.filters());
  }

  protected onFilterChange(filters: PtaSwapFilters): void {
    // `payload` is computed from the filters, so they have to be set before it is read.
    this.filters.set(filters);
    this.store.dispatch(ReloadSubstituteEmployees(this.payload()));
  }

  protected removeFilter(kind: FilterChip): void {
    // Makes a new object, because a signal ignores a value that is the same reference. The key
    // stays with the value undefined, which `chips` skips.
    this.onFilterChange({ ...this.filters(), [kind]: undefined });
  }

  protected async compareWith(coworker: PtaSubstituteEmployee): Promise<void> {
    const load = () =>
      import('./pta-shift-swap-side-by-side.component').then(file => file.PtaShiftSwapSideBySideComponent);
    // No review is passed, so the dialog returns a picked shift and not a decision.
    const shift = await this.forms.open(load, {
      start: wallClockOf(this.shift.startTime),
      end: wallClockOf(this.shift.endTime),
      requestingEmpName: this.myEmpName() ?? '',
      coworker,
    });
    if (shift) await this.submission.close({ coworker, shift });
  }

  private async openFilters(): Promise<void> {
    const load = () =>
      import('./pta-shift-swap-coworker-filter.component').then(file => file.PtaShiftSwapCoworkerFilterComponent);
    const chosen = await this.forms.open(load, { filters: this.filters(), workDate: this.shift.workDate });
    // An empty object passes this test and clears the filters; undefined leaves them as they are.
    if (chosen) this.onFilterChange(chosen as PtaSwapFilters);
  }
}
