import { Component, Directive, ViewEncapsulation } from '@angular/core';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { splitViewOutlet } from './ion-activated-route.service';

/** Lets the pages of an outlet know that they stand beside another page. */
@Directive({
  selector: 'ion-router-outlet[plaSplitViewOutlet]',
  providers: [{ provide: splitViewOutlet, useExisting: IonRouterOutlet }],
})
export class SplitViewOutletDirective {}

/** The page beside the main one. With an outlet of its own it takes the same routes, loaded when first opened. */
@Component({
  selector: 'pla-split-view-page',
  host: { class: 'ion-page' },
  imports: [IonRouterOutlet, SplitViewOutletDirective],
  template: '<ion-router-outlet plaSplitViewOutlet />',
  // The main page's header already has the way to the menu, or back.
  styles: 'pla-split-view-page .pla-bar-menu { display: none; }',
  encapsulation: ViewEncapsulation.None,
})
export class SplitViewPage {}
