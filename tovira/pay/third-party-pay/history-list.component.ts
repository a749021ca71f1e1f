/*
 * Lists third-party pay statements by year and opens the details of the one tapped. The parent
 * supplies the groups, which are shown in the order given. One feature flag decides whether
 * details can be opened, and the arrow, the keyboard focus and the navigation all follow it.
 */
import { booleanAttribute, Component, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { NavigationDataService } from '@frame/navigation';
import { PlaSharedModule } from '@tovira/ui';
import { PayMoneyPipe } from '../shared/pay-money.pipe';
import type { YearGroup } from '../shared/year-groups';
import { ThirdPartyPayFeatureFlagsService } from './third-party-pay-feature-flags.service';
import { showingYearOnly, type ThirdPartyPayStatement } from './third-party-pay-records';

/**
 * The outer index is saved as `g` because the inner loop has its own `$index`. The second
 * statement of the first year is thus marked `net-pay-0-1`.
 */
@Component({
  selector: 'pla-third-party-pay-history-list',
  imports: [PayMoneyPipe, PlaSharedModule],
  template: `
    @for (group of groups(); track group.year; let g = $index) {
      @if (showYearHeader()) {
        <pla-section-heading [attr.data-automation]="'pay-year-' + g">{{ group.year }}</pla-section-heading>
      }
      <div class="pla-surface pla-divided" role="list">
        @for (statement of group.statements; track statement.payId) {
          @let place = g + '-' + $index;
          <zuv-list-item
            [attr.data-automation]="'pay-statement-' + place"
            [attr.tabindex]="canViewDetailFlag() ? null : -1"
            (zuvListItemClicked)="goToStatementDetails(statement)">
            @if (showingYearOnly(statement)) {
              <p class="zuv-line-primary" [attr.data-automation]="'pay-date-' + place">
                {{ statement.payDate | plaDate: 'longDate' }}
              </p>
            } @else {
              <p class="zuv-line-primary pla-number" [attr.data-automation]="'net-pay-' + place">
                {{ statement.netPay | payMoney: statement | async }}
              </p>
              <p class="zuv-line-tertiary" [attr.data-automation]="'pay-date-' + place">
                {{ statement.payDate | plaDate }}
              </p>
            }
            @if (canViewDetailFlag()) {
              <zuv-icon slot="right" name="menu-caret-right" flipRtl />
            }
          </zuv-list-item>
        }
      </div>
    }
  `,
})
export class ThirdPartyPayHistoryListComponent {
  private readonly navigation = inject(NavigationDataService);

  /**
   * Years must be unique among the groups, and `payId` within a group, as the loops track by them.
   */
  readonly groups = input.required<readonly YearGroup<ThirdPartyPayStatement>[]>();
  /**
   * The transform lets a parent write the bare attribute, whose empty string counts as true.
   */
  readonly showYearHeader = input(false, { transform: booleanAttribute });

  /**
   * Makes the imported function reachable for the template. Where it holds, a row shows the date
   * without the net pay.
   */
  protected readonly showingYearOnly = showingYearOnly;
  /**
   * Undefined until the flag arrives, which counts as no.
   */
  protected readonly canViewDetailFlag = toSignal(
    inject(ThirdPartyPayFeatureFlagsService).getCanViewThirdPartyDetail(),
  );

  /**
   * The flag is checked again because a tabindex of -1 only takes the row out of the tab order; a
   * tap still gets here. The record's `coid` becomes the route parameter `coId`.
   */
  goToStatementDetails({ coid, payId }: ThirdPartyPayStatement): void {
    if (this.canViewDetailFlag())
      this.navigation.forward('ThirdPartyPayDetailsPage', { params: { coId: coid, payId } });
  }
}
