import { Component, inject, signal } from '@angular/core';
import { IonFab } from '@ionic/angular/ion-fab';
import { IonFabButton } from '@ionic/angular/ion-fab-button';
import { PlaSharedModule } from '@tovira/ui';
import { DirectDepositComponentsModule } from '../direct-deposit-components.module';
import { DirectDepositFacade } from '../direct-deposit.facade';

@Component({
  selector: 'pla-direct-deposit-list-page',
  imports: [DirectDepositComponentsModule, IonFab, IonFabButton, PlaSharedModule],
  template: `
    <ion-header
      ><pla-app-bar defaultHref="/pay" [pageTitle]="'mobile.pay.directDeposit.accounts' | translate"
    /></ion-header>
    <ion-content>
      @if (deposits.error()) {
        <pla-list-placeholder failed [actions]="errorActions">{{
          'mobile.common.error.somethingWentWrong' | translate
        }}</pla-list-placeholder>
      } @else {
        <pla-tabs idPrefix="direct-deposit" [(selectedIndex)]="selectedViewIndex">
          <pla-tab daKey="button-0" labelDaKey="view-config-0" [label]="'mobile.pay.directDeposit.active' | translate"
            ><pla-active-direct-deposit-list-container
          /></pla-tab>
          <pla-tab daKey="button-1" labelDaKey="view-config-1" [label]="'pellora.Inactive' | translate"
            ><pla-inactive-direct-deposit-list-container
          /></pla-tab>
        </pla-tabs>
        @if (deposits.hasActiveDirectDepositAccounts() && selectedViewIndex() === 0) {
          <ion-fab *plaRequiredFlags="deposits.addFlags" slot="fixed" vertical="bottom" horizontal="end">
            <ion-fab-button
              [attr.aria-label]="'mobile.pay.directDeposit.addAccount' | translate"
              (click)="deposits.addAccount()"
              ><zuv-icon name="add" color="currentColor"
            /></ion-fab-button>
          </ion-fab>
        }
      }
    </ion-content>
  `,
  styles: `
    /* Room for a swipe below a short list, and for the add button below a long one. */
    pla-tabs {
      box-sizing: border-box;
      min-height: 100%;
      padding-bottom: 72px;
    }
  `,
})
export class DirectDepositListPage {
  protected readonly deposits = inject(DirectDepositFacade);
  protected readonly selectedViewIndex = signal(0);
  protected readonly errorActions = [
    { label: { translationKey: 'mobile.common.tryAgain' }, handler: () => this.deposits.reload() },
  ];
}
