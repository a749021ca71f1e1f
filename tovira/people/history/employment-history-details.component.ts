/*
 * Shows the details of one history record. The record arrives as an input, detailRows turns its
 * changed fields into rows that are computed again when the input changes, and showCalculations
 * asks for a popover with the pay calculations.
 */
import { Component, computed, inject, input } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { NO_CURRENCY } from '@tovira/ui/formats/currency.pipe';
import { CalculationsService } from '../job/calculations';
import { ChangeIndicatorComponent } from '../job/change-indicator.component';
import { HistoryPayComponent } from './history-pay.component';
import { detailRows, type HistoryItemDetails } from './history-items';

/** Every field that one record has changed, with its previous value. */
@Component({
  selector: 'pla-employment-history-details',
  imports: [ChangeIndicatorComponent, HistoryPayComponent, PlaSharedModule],
  templateUrl: './employment-history-details.component.html',
  styles: `
    small {
      display: block;
      color: var(--pla-quiet);
      font-size: 0.875rem;
    }
    .salary {
      display: grid;
      grid-template-columns: minmax(0, 1fr) auto;
      align-items: center;
      padding-inline-end: var(--zuv_ref_spacing_08);
    }
  `,
})
export class EmploymentHistoryDetailsComponent {
  private readonly calculationsService = inject(CalculationsService);

  readonly curHistoryItem = input.required<HistoryItemDetails>();

  /**
   * A template reaches only members of its class, so the imported constant needs this field.
   */
  protected readonly NO_CURRENCY = NO_CURRENCY;
  protected readonly rows = computed(() => detailRows(this.curHistoryItem()));

  showCalculations(): void {
    // The default replaces only an undefined currency. ratesData is undefined if the record has no
    // change of pay or the viewer may not see it.
    const { newSalaryCurrency = NO_CURRENCY, ratesData } = this.curHistoryItem();
    void this.calculationsService.getCalculationsPopover$(
      this.calculationsService.createPopoverData(newSalaryCurrency, ratesData),
    );
  }
}
