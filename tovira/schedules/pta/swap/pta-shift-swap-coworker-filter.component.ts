import { Component, input, output, viewChild } from '@angular/core';
import { ZuvDivider, ZuvSwitch } from '@bindings/generated/elements';
import type { PtaSwapFilters, PtaSwapFilterType } from '@tovira/time';
import { PlaSharedModule } from '@tovira/ui';
import { PtaModalComponent } from '../pta-modal.component';
import { PtaSwapFilterSearchModal } from './pta-swap-filter-search.modal';
import { FILTER_LABELS, FilterChips, filterSelectNames, type FilterChip } from './swap-filters';

/** Narrows the co-workers of a swap. It reports each change at once. */
@Component({
  selector: 'pta-shift-swap-coworker-filter',
  imports: [PlaSharedModule, PtaModalComponent, PtaSwapFilterSearchModal, ZuvDivider, ZuvSwitch],
  template: `
    <pta-modal [heading]="'pta.schedule.filter_coworkers' | translate" (closeRequested)="modal().dismiss()">
      <pla-content-area>
        <div class="pla-surface pla-divided" role="list">
          @for (name of names; track name) {
            <div class="filter" role="listitem">
              <zuv-list-item (zuvListItemClicked)="selectFilter(name)">
                <p class="zuv-line-primary">{{ labels[name] | translate }}</p>
                <p class="zuv-line-tertiary">{{ filters()[name] }}</p>
              </zuv-list-item>
              @if (filters()[name]; as value) {
                <zuv-divider direction="vertical" />
                <zuv-button
                  emphasis="low"
                  iconOnly
                  [attr.aria-label]="'pta.schedule.remove_filter' | translate: { name: value }"
                  (zuvMenuTrigger)="clearFilter(name)">
                  <zuv-icon slot="icon-only" name="close" />
                </zuv-button>
              }
            </div>
          }
        </div>
        <div class="pla-surface pla-divided">
          @for (condition of conditions; track condition) {
            <div class="filter condition pla-padded">
              <span [id]="'swap-filter-' + condition">{{ labels[condition] | translate }}</span>
              <zuv-switch
                [labelledBy]="'swap-filter-' + condition"
                [checked]="!!filters()[condition]"
                (zuvChange)="set(condition, $event.detail.checked)" />
            </div>
          }
        </div>
      </pla-content-area>
      <div slot="bottom" class="pla-buttons">
        <zuv-button (zuvMenuTrigger)="modal().dismiss()">{{ 'pellora.Done' | translate }}</zuv-button>
      </div>
    </pta-modal>
    <pta-swap-filter-search-modal [workDate]="workDate()" (selectedOption)="set($event.filterType, $event.value)" />
  `,
  styles: `
    .filter {
      display: flex;
      align-items: center;
    }

    .condition {
      justify-content: space-between;
    }

    zuv-list-item {
      flex: 1;
      min-width: 0;
    }

    zuv-divider {
      height: 2rem;
    }
  `,
})
export class PtaShiftSwapCoworkerFilterComponent {
  private readonly searchModal = viewChild.required(PtaSwapFilterSearchModal);

  readonly filters = input.required<PtaSwapFilters>();
  /** Of the shift that is swapped. */
  readonly workDate = input.required<string>();
  readonly selectedFilters = output<PtaSwapFilters>();

  protected readonly modal = viewChild.required(PtaModalComponent);
  protected readonly names = Object.values(filterSelectNames);
  protected readonly conditions = [FilterChips.JOB_QUALIFIED, FilterChips.NOT_SCHEDULED];
  protected readonly labels = FILTER_LABELS;

  openModal(): Promise<void> {
    return this.modal().present();
  }

  protected selectFilter(name: PtaSwapFilterType): Promise<void> {
    return this.searchModal().openModal(name);
  }

  protected clearFilter(name: PtaSwapFilterType): void {
    this.set(name, false);
  }

  protected set(name: FilterChip, value: string | boolean): void {
    // A switch also reports what it has just been told.
    if ((this.filters()[name] ?? false) === value) return;
    this.selectedFilters.emit({ ...this.filters(), [name]: value || undefined });
  }
}
