/*
 * Lets the user search the values of one filter and hands the chosen one to the parent.
 * `openModal` sets the filter, clears the search and starts a first lookup, whose result comes
 * back through the store. Typing and reloading take the same path through `emitSearch`. A choice
 * is emitted together with its filter, and the dialog then closes.
 */
import { Component, inject, input, output, signal, viewChild } from '@angular/core';
import { ZuvSearchbar } from '@bindings/generated/elements';
import { TranslationService } from '@frame/language';
import { Store } from '@ngrx/store';
import {
  LoadFilterOptions,
  selectFilterOptions,
  selectFilterOptionsError,
  selectFilterOptionsLoading,
  type PtaSwapFilterType,
} from '@tovira/time';
import { PlaSharedModule } from '@tovira/ui';
import { PtaModalComponent } from '../pta-modal.component';
import { errorTokenOf } from '../schedule-entries';
import { FILTER_LABELS } from './swap-filters';

/** Searches the values of one swap filter. */
@Component({
  selector: 'pta-swap-filter-search-modal',
  imports: [PlaSharedModule, PtaModalComponent, ZuvSearchbar],
  template: `
    @let options = filterOptions$ | async;
    @let error = filterOptionsError$ | async;
    <pta-modal [heading]="getTitle()" (closeRequested)="dismissModal()">
      <div slot="top" class="pla-padded">
        <!-- A new field for each search: it starts empty, and what the last one had yet to report is dropped. -->
        @for (search of [search()]; track search) {
          <zuv-searchbar
            [debounce]="800"
            [placeholder]="'pta.mob_search' | translate"
            [inputAriaLabel]="'pta.mob_search' | translate"
            (zuvChange)="emitSearch($event.detail.value)" />
        }
      </div>
      <pla-infinite-list
        lines="full"
        [searched]="searchTokens"
        lblEmptyToken="pta.mob_no_records_found"
        [items]="options"
        [loading]="filterOptionsLoading$ | async"
        [error]="error"
        [lblErrorToken]="errorTokenOf(error)"
        (reload)="emitSearch(searchTokens)">
        @for (option of options; track $index) {
          <zuv-list-item (zuvListItemClicked)="selectOption(option.locName)">
            <p class="zuv-line-primary">{{ option.locName }}</p>
            <p class="zuv-line-tertiary">{{ option.locDesc }}</p>
          </zuv-list-item>
        }
      </pla-infinite-list>
    </pta-modal>
  `,
})
export class PtaSwapFilterSearchModal {
  private readonly store = inject(Store);
  private readonly translation = inject(TranslationService);
  /**
   * Can be read only once the view exists. Angular throws an error if `openModal` is called before
   * that.
   */
  private readonly modal = viewChild.required(PtaModalComponent);
  /**
   * The initial value matters only until `openModal` sets the filter that was asked for.
   */
  private readonly filterType = signal<PtaSwapFilterType>('team');

  /** Of the shift that is swapped. */
  readonly workDate = input.required<string>();
  readonly selectedOption = output<{ filterType: PtaSwapFilterType; value: string }>();

  /**
   * Serves only as the key of the search field: when it goes from 1 to 2, Angular removes the old
   * field and creates a new one.
   */
  protected readonly search = signal(0);
  /**
   * The text of the latest lookup, kept so that a reload after an error can repeat it.
   */
  protected searchTokens = '';
  protected readonly errorTokenOf = errorTokenOf;
  protected readonly filterOptions$ = this.store.select(selectFilterOptions);
  protected readonly filterOptionsLoading$ = this.store.select(selectFilterOptionsLoading);
  protected readonly filterOptionsError$ = this.store.select(selectFilterOptionsError);

  /**
   * The filter must be set first, because `emitSearch` reads it. The direct call loads the first
   * values at once, without the 800 ms delay of the search field.
   */
  openModal(filterType: PtaSwapFilterType): Promise<void> {
    this.filterType.set(filterType);
    this.search.update(count => count + 1);
    this.emitSearch('');
    return this.modal().present();
  }

  /**
   * Evaluated with the template, so the heading follows the filter when the same dialog opens for
   * another one.
   */
  protected getTitle(): string {
    return this.translation.instant(FILTER_LABELS[this.filterType()]);
  }

  /**
   * Surrounding spaces are dropped: ' north ' searches for 'north', and spaces alone count as an
   * empty search.
   */
  protected emitSearch(text: string): void {
    this.searchTokens = text.trim();
    this.store.dispatch(
      LoadFilterOptions({ searchTokens: this.searchTokens, workDate: this.workDate(), filterType: this.filterType() }),
    );
  }

  /**
   * The filter goes along with the value, so one listener can serve different filters.
   */
  protected selectOption(value: string): void {
    this.selectedOption.emit({ filterType: this.filterType(), value });
    this.dismissModal();
  }

  protected dismissModal(): void {
    void this.modal().dismiss();
  }
}
