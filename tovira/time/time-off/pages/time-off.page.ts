/*
 * Puts the hub together from the views that fit the selected product and vaq. The base class
 * supplies the signals for the employee and the products, timeOffViews turns them into an ordered
 * list of loaders, and the template renders a loaded view for each. With an empty list, the header
 * is left out and a single loaded view gets null.
 */
import { Component, computed } from '@angular/core';
import { LoadedViewComponent } from '@tovira/core/root/loaded-view.component';
import { PlaSharedModule } from '@tovira/ui';
import { PageLoads } from '../../pages/page-loads';
import { TimeOffPageBase } from './time-off-page-base';
import { timeOffViews, vaqContext } from './time-off-views';
import { TimeProductHeaderComponent } from './time-product-header.component';

/** The hub: the balance, the button to request time off, and the latest entries of each list. */
@Component({
  selector: 'pla-time-off-page',
  imports: [LoadedViewComponent, PlaSharedModule, TimeProductHeaderComponent],
  providers: [PageLoads],
  template: `
    @if (views().length) {
      <ion-header>
        <pla-app-bar defaultHref="/home" [pageTitle]="'mobile.home.timeOff' | translate" [employeeId]="employeeId()" />
        @if (!employeeId()) {
          <pla-time-product-header />
        }
        @if (showsVaq()) {
          <pla-loaded-view [load]="vaqContext" />
        }
      </ion-header>
      <ion-content>
        <pla-hub (doRefresh)="loads.refresh($event)">
          @for (view of views(); track view) {
            <pla-loaded-view [load]="view" />
          }
        </pla-hub>
      </ion-content>
    } @else {
      <pla-loaded-view [load]="null" />
    }
  `,
})
export class TimeOffPage extends TimeOffPageBase {
  protected readonly vaqContext = vaqContext;
  /**
   * PTA with vaq gives vaq, then PTA, whereas a core product comes before vaq. The loaders are
   * constants, so tracking by view keeps those already rendered when the list is recomputed.
   */
  protected readonly views = computed(() => timeOffViews(this.product(), this.showsVaq()));
}
