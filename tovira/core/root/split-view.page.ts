import { Component, Directive, ViewEncapsulation } from '@angular/core';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { splitViewOutlet } from './ion-activated-route.service';

/** Lets the pages in this outlet know that they are shown next to another page. */
@Directive({
  selector: 'ion-router-outlet[plaSplitViewOutlet]',
  providers: [{ provide: splitViewOutlet, useExisting: IonRouterOutlet }],
})
export class SplitViewOutletDirective {}

/** The page next to the main one. It has its own outlet with the same routes, which are loaded when it first opens. */
@Component({
  selector: 'pla-split-view-page',
  host: { class: 'ion-page' },
  imports: [IonRouterOutlet, SplitViewOutletDirective],
  template: '<ion-router-outlet plaSplitViewOutlet />',
  // The main page's header already has a menu or back button.
  styles: 'pla-split-view-page .pla-bar-menu { display: none; }',
  encapsulation: ViewEncapsulation.None,
})
export class SplitViewPage {}
