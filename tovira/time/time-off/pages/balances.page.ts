/*
 * Shows the balances of each product in a section of its own, under one shared pull-to-refresh.
 * When a manager has opened an employee, the list of products is empty, which removes the core,
 * ptm and pta sections; the vaq parts have their own condition. The page provides its own
 * PageLoads, so a refresh concerns the loads registered with this page.
 */
import { Component, computed, inject } from '@angular/core';
import type { FeatureFlagId } from '@frame/feature-flags';
import { PlaSharedModule } from '@tovira/ui';
import { PageLoads } from '../../pages/page-loads';
import { CoreTimeOffBalancesListComponent } from '../core/core-time-off-balances-list.component';
import { PtaTimeOffBalancesListComponent } from '../pta/pta-time-off-balances';
import { PtmTimeOffBalancesListComponent } from '../ptm/ptm-time-off-lists';
import { PRODUCT_NAMES, TimeOffService } from '../time-off.service';
import { TimeOffPageBase } from './time-off-page-base';
import { VaqTimeOffBalancesHeaderComponent, VaqTimeOffBalancesListComponent } from '../vaq/vaq-balances';

/** The balances of all products that the user has, in the order core, vaq, ptm, pta. */
@Component({
  selector: 'pla-balances-page',
  imports: [
    CoreTimeOffBalancesListComponent,
    PlaSharedModule,
    PtaTimeOffBalancesListComponent,
    PtmTimeOffBalancesListComponent,
    VaqTimeOffBalancesHeaderComponent,
    VaqTimeOffBalancesListComponent,
  ],
  providers: [PageLoads],
  template: `
    <ion-header>
      <pla-app-bar
        *plaHasAnyFlags="flags"
        defaultHref="/time-off"
        [pageTitle]="'mobile.core.balances' | translate"
        [employeeId]="employeeId()" />
      @if (showsVaq()) {
        <vaq-time-off-balances-header [withAppBar]="!own().length" [employeeId]="employeeId()" />
      }
    </ion-header>
    <ion-content>
      <pla-hub (doRefresh)="loads.refresh($event)">
        @if (canViewCore()) {
          <pla-section>
            @if (hasSeveral()) {
              <pla-section-heading [label]="names.CORE_ADD | translate" />
            }
            <core-time-off-balances-list />
          </pla-section>
        }

        @if (showsVaq()) {
          <pla-section><vaq-time-off-balances-list /></pla-section>
        }

        @if (products().includes('PTM')) {
          <pla-section>
            @if (hasSeveral()) {
              <pla-section-heading [label]="names.PTM | translate" />
            }
            <ptm-time-off-balances-list />
          </pla-section>
        }

        @if (products().includes('PTA')) {
          <pla-section>
            @if (hasSeveral()) {
              <pla-section-heading [label]="names.PTA | translate" />
            }
            <pta-time-off-balances-list />
          </pla-section>
        }
      </pla-hub>
    </ion-content>
  `,
})
export class BalancesPage extends TimeOffPageBase {
  /**
   * The user's own products, even while an employee is opened. The vaq header uses this to decide
   * on the app bar: it brings one along only if the list is empty.
   */
  protected readonly own = inject(TimeOffService).products;

  /** The products that have no header of their own. */
  protected readonly flags: FeatureFlagId[] = [
    'CORE_MYSELF_TIME_OFF_ADD',
    'CORE_MYSELF_TIME_OFF_VIEW',
    'PTM_MYSELF_TIME_OFF_VIEW',
    'PTA_MYSELF_TIME_OFF_VIEW',
  ];
  protected readonly names = PRODUCT_NAMES;
  /**
   * Everything below builds on this list rather than on own, so that the user's own balances don't
   * appear on a page about somebody else.
   */
  protected readonly products = computed(() => (this.employeeId() ? [] : this.own()));
  /**
   * A single product needs no heading to tell it apart, so the product names appear from two
   * products on.
   */
  protected readonly hasSeveral = computed(() => this.products().length > 1);
  /**
   * Compares the start of the name, since there is more than one core product, such as CORE_ADD.
   * The section heading uses the name of CORE_ADD whichever of them the user has.
   */
  protected readonly canViewCore = computed(() => this.products().some(product => product.startsWith('CORE')));
}
