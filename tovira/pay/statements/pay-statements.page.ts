/*
 * Frames the list of statements with an app bar whose default way back is the pay hub; the list
 * gets its data from the store itself.
 */
import { Component } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { PayStatementsListComponent } from './pay-statements-list.component';

@Component({
  selector: 'pla-pay-statements-page',
  imports: [PayStatementsListComponent, PlaSharedModule],
  template: `
    <ion-header><pla-app-bar defaultHref="/pay" [pageTitle]="'pellora.PayStatements' | translate" /></ion-header>
    <ion-content><pla-pay-statements-list /></ion-content>
  `,
})
export class PayStatementsPage {}
