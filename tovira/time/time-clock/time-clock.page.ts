import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Store } from '@ngrx/store';
import { LoadedViewComponent } from '@tovira/core/root/loaded-view.component';
import { productView } from '@tovira/core/root/product-view';
import { LoadingPage, PageLoads } from '../pages/page-loads';
import { TimeClockPageInit } from './time-clock-page.actions';
import { timeClockViews } from './time-clock-views';

/** The clock of the user's product. Its component brings its own `ion-header` and `ion-content`. */
@Component({
  selector: 'pla-time-clock-page',
  imports: [LoadedViewComponent],
  providers: [PageLoads],
  template: '<pla-loaded-view [load]="view()" />',
})
export class TimeClockPage extends LoadingPage {
  protected readonly view = toSignal(productView(timeClockViews));

  constructor() {
    super();
    // The user may have punched at a terminal meanwhile.
    this.loads.reloadOnResume();
    inject(Store).dispatch(TimeClockPageInit());
  }
}
