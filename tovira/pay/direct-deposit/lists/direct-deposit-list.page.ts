/*
 * Shows the accounts page with an active and an inactive tab. The failure placeholder replaces the
 * tabs only when there is an error and nothing has been loaded, so an error after a successful
 * load leaves the accounts on screen. The floating add button appears on the active tab once there
 * are active accounts; before that, the tab's own placeholder offers the same action.
 */
import { Component, inject, signal } from '@angular/core';
import { keepCurrent } from '@frame/state/shown-data';
import { AddButtonComponent, PlaSharedModule } from '@tovira/ui';
import { DirectDepositComponentsModule } from '../direct-deposit-components.module';
import { DirectDepositFormsService } from '../direct-deposit-forms.service';
import { DirectDepositFacade } from '../direct-deposit.facade';

@Component({
  selector: 'pla-direct-deposit-list-page',
  imports: [DirectDepositComponentsModule, AddButtonComponent, PlaSharedModule],
  template: `
    <ion-header
      ><pla-app-bar defaultHref="/pay" [pageTitle]="'mobile.pay.directDeposit.accounts' | translate"
    /></ion-header>
    <ion-content>
      @if (deposits.error() && !deposits.loaded()) {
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
          <pla-add-button [label]="'mobile.pay.directDeposit.addAccount' | translate" (pressed)="forms.addAccount()" />
        }
      }
    </ion-content>
  `,
  styles: `
    /* Room for a swipe below a short list. */
    pla-tabs {
      min-height: 100%;
    }
  `,
})
export class DirectDepositListPage {
  protected readonly deposits = inject(DirectDepositFacade);
  protected readonly forms = inject(DirectDepositFormsService);
  /**
   * The index follows the order of the tabs in the template: 0 is active, 1 is inactive. The add
   * button is tied to 0, so reordering the tabs means changing that check as well.
   */
  protected readonly selectedViewIndex = signal(0);
  protected readonly errorActions = [
    { label: { translationKey: 'mobile.common.tryAgain' }, handler: () => this.deposits.reload() },
  ];

  constructor() {
    // The containers inside the tabs only read the facade, so the page itself hands load and
    // reload to keepCurrent. The reload is wrapped in a function so that it runs when called, not
    // during construction.
    keepCurrent(this.deposits.load, () => this.deposits.reload());
  }
}
