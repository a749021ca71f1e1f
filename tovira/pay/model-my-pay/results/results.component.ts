/*
 * Lists the earnings, deductions and taxes of one pay statement, each under a heading and closed
 * by a total. The groups are computed from the input, so a new statement replaces them all. Labels
 * come from the translations for known tax types and from the line itself otherwise.
 */
import { Component, computed, input } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import type { CalculatedPayStatement } from '../model-my-pay-api';
import { totalOf } from './totals';

/**
 * The key type admits undefined because a line may have no tax type. Such a line, or one with a
 * type not listed here, finds no entry and shows its own description.
 */
const TAX_DESCRIPTIONS = new Map<string | undefined, string>([
  ['FIT', 'mobile.pay.modelMyPay.federalIncomeTax'],
  ['SIT', 'mobile.pay.modelMyPay.stateIncomeTax'],
  ['SOC', 'mobile.pay.modelMyPay.socialSecurity'],
  ['MED', 'mobile.pay.modelMyPay.employeeMedicare'],
]);

/** Every line of a calculated pay statement. */
@Component({
  selector: 'pla-model-my-pay-results',
  imports: [PlaSharedModule],
  template: `
    @for (list of lists(); track list.heading) {
      <pla-section-heading [label]="list.heading | translate" />
      <div class="pla-surface pla-divided">
        @for (line of list.lines; track $index) {
          @let key = taxDescriptions.get(line.taxType);
          <pla-detail inline [label]="key ? (key | translate) : line.description">{{
            line.calculatedAmount | plaCurrency | async
          }}</pla-detail>
        }
        <pla-detail total [label]="'pellora.Total' | translate">{{
          totalOf(list.lines) | plaCurrency | async
        }}</pla-detail>
      </div>
    }
  `,
})
export class ModelMyPayResultsComponent {
  readonly payStatement = input.required<CalculatedPayStatement>();

  protected readonly taxDescriptions = TAX_DESCRIPTIONS;
  protected readonly totalOf = totalOf;
  /**
   * The headings also identify the groups in the template's loop, so they must differ from each
   * other. A group without lines still appears, with a total of 0.
   */
  protected readonly lists = computed(() => [
    { heading: 'mobile.pay.earnings', lines: this.payStatement().earnings },
    { heading: 'pellora.MobilePayDed', lines: this.payStatement().deductions },
    { heading: 'mobile.pay.summary.taxes', lines: this.payStatement().taxes },
  ]);
}
