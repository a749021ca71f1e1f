import { Component } from '@angular/core';
import { IonRouterOutlet } from '@ionic/angular';

/** The page beside the main one. With an outlet of its own it takes the same routes, loaded when first opened. */
@Component({
  selector: 'pla-split-view-page',
  host: { class: 'ion-page' },
  imports: [IonRouterOutlet],
  template: '<ion-router-outlet />',
})
export class SplitViewPage {}
