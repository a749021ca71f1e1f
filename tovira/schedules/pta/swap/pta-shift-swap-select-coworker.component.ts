import { Component, computed, inject, input, output, signal, viewChild } from '@angular/core';
import { ZuvChip, ZuvChipGroup } from '@bindings/generated/elements';
import { Store } from '@ngrx/store';
import {
  ReloadSubstituteEmployees,
  selectPtaUserName,
  type PtaScheduleShift,
  type PtaSubstituteEmployee,
  type PtaSwapFilters,
} from '@tovira/time';
import { PlaSharedModule } from '@tovira/ui';
import { PtaModalComponent } from '../pta-modal.component';
import { wallClockOf } from '../schedule-entries';
import { PtaShiftSwapCoworkerFilterComponent } from './pta-shift-swap-coworker-filter.component';
import { PtaShiftSwapCoworkerListComponent } from './pta-shift-swap-coworker-list.component';
import { PtaShiftSwapMode, PtaShiftSwapSideBySideComponent } from './pta-shift-swap-side-by-side.component';
import { FILTER_LABELS, FilterChips, type FilterChip } from './swap-filters';

export interface PtaSelectedCoworkerShift {
  coworker: PtaSubstituteEmployee;
  shift: PtaScheduleShift;
}

/** Finds the co-worker, and then the co-worker's shift, to swap with. */
@Component({
  selector: 'pta-shift-swap-select-coworker',
  imports: [
    PlaSharedModule,
    PtaModalComponent,
    PtaShiftSwapCoworkerFilterComponent,
    PtaShiftSwapCoworkerListComponent,
    PtaShiftSwapSideBySideComponent,
    ZuvChip,
    ZuvChipGroup,
  ],
  template: `
    <pta-modal [heading]="'pta.schedule.select_coworker' | translate" (closeRequested)="modal().dismiss()">
      <zuv-button
        slot="actions"
        emphasis="low"
        iconOnly
        [attr.aria-label]="'pta.schedule.filter_coworkers' | translate"
        (zuvMenuTrigger)="filterModal.openModal()">
        <zuv-icon slot="icon-only" name="filter" />
      </zuv-button>
      <div slot="top">
        @if (chips().length) {
          <zuv-chip-group>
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
      </div>
      <pta-shift-swap-coworker-list [payload]="payload()" (selectedCoWorker)="compareWith($event)" />
    </pta-modal>
    <pta-shift-swap-coworker-filter
      #filterModal
      [filters]="filters()"
      [workDate]="shift().workDate"
      (selectedFilters)="onFilterChange($event)" />
    <pta-shift-swap-side-by-side (selectedCoworkerShift)="onSelectShiftChange($event)" />
  `,
  styles: 'zuv-chip-group { padding: var(--zuv_ref_spacing_08) var(--pla-gap); }',
})
export class PtaShiftSwapSelectCoworkerComponent {
  private readonly store = inject(Store);
  private readonly myEmpName = this.store.selectSignal(selectPtaUserName);
  private readonly sideBySideModal = viewChild.required(PtaShiftSwapSideBySideComponent);

  /** The user's own, which is offered. */
  readonly shift = input.required<PtaScheduleShift>();
  readonly selectedCoworkerShift = output<PtaSelectedCoworkerShift>();

  protected readonly modal = viewChild.required(PtaModalComponent);
  protected readonly labels = FILTER_LABELS;
  protected readonly filters = signal<PtaSwapFilters>({});
  protected readonly chips = computed(() => Object.values(FilterChips).filter(kind => this.hasFilter(kind)));
  protected readonly payload = computed(() => ({ ...this.filters(), shiftId: this.shift().id }));

  openModal(): Promise<void> {
    this.store.dispatch(ReloadSubstituteEmployees(this.payload()));
    return this.modal().present();
  }

  protected onFilterChange(filters: PtaSwapFilters): void {
    this.filters.set(filters);
    this.store.dispatch(ReloadSubstituteEmployees(this.payload()));
  }

  protected removeFilter(kind: FilterChip): void {
    this.onFilterChange({ ...this.filters(), [kind]: undefined });
  }

  protected compareWith(coworker: PtaSubstituteEmployee): Promise<void> {
    const view = this.sideBySideModal();
    view.mode = PtaShiftSwapMode.selectShift;
    view.start = wallClockOf(this.shift().startTime);
    view.end = wallClockOf(this.shift().endTime);
    view.requestingEmpName = this.myEmpName() ?? '';
    view.receivingEmpName = coworker.empName;
    view.coworker = coworker;
    return view.openModal();
  }

  protected onSelectShiftChange(shift: PtaScheduleShift): void {
    this.selectedCoworkerShift.emit({ coworker: this.sideBySideModal().coworker!, shift });
    void this.modal().dismiss();
  }

  private hasFilter(kind: FilterChip): boolean {
    return !!this.filters()[kind];
  }
}
