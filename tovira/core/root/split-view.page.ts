import { Component, Directive, ViewEncapsulation, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { isSplitViewSupported$ } from '@frame/navigation';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { splitViewOutlet } from './ion-activated-route.service';
import { SwipeBackDirective } from './swipe-back.directive';

/** Lets the pages in this outlet know that they are shown next to another page. */
@Directive({
  selector: 'ion-router-outlet[plaSplitViewOutlet]',
  providers: [{ provide: splitViewOutlet, useExisting: IonRouterOutlet }],
})
export class SplitViewOutletDirective {}

/** The page next to the main one. It has its own outlet with the same routes, which are loaded when it first opens. */
@Component({
  selector: 'pla-split-view-page',
  host: { class: 'ion-page', '[class.is-beside]': 'hasRoom()' },
  imports: [IonRouterOutlet, SplitViewOutletDirective, SwipeBackDirective],
  template: '<ion-router-outlet plaSplitViewOutlet />',
  // The main page's header already has a menu or back button. If the window becomes too narrow for both pages, as when a
  // tablet is turned, this one covers the main page and needs its back button.
  styles: `
    pla-split-view-page .pla-bar-menu,
    pla-split-view-page.is-beside pla-app-bar ion-buttons[slot='start'] {
      display: none;
    }
  `,
  encapsulation: ViewEncapsulation.None,
})
export class SplitViewPage {
  protected readonly hasRoom = toSignal(inject(isSplitViewSupported$));
}
