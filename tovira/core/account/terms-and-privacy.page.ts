import { Component, inject } from '@angular/core';
import { ZuvIcon, ZuvList, ZuvListItem } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { IonBackButton } from '@ionic/angular/ion-back-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { OpenUrlWindowService } from '../links/open-url-window.service';
import { AppConfigService } from '../start/app-config.service';
import { BackToShellDirective } from '../../ui/app-bar/back-to-shell.directive';

/** Leads to the maker's own pages. */
@Component({
  selector: 'pla-terms-and-privacy',
  host: { class: 'no-auth-page' },
  imports: [
    BackToShellDirective,
    IonBackButton,
    IonButtons,
    IonContent,
    IonHeader,
    IonTitle,
    IonToolbar,
    TranslatePipe,
    ZuvIcon,
    ZuvList,
    ZuvListItem,
  ],
  styleUrl: '../../ui/cards.css',
  template: `
    <ion-header>
      <ion-toolbar color="primary">
        <ion-buttons slot="start"><ion-back-button defaultHref="/settings" /></ion-buttons>
        <ion-title data-page-title>{{ 'mobile.legal.title' | translate }}</ion-title>
      </ion-toolbar>
    </ion-header>
    <ion-content>
      <div class="cards">
        <zuv-list role="list" class="card" noTopPadding noBottomPadding noNegativeMargin>
          <div role="listitem">
            <zuv-list-item hasDivider (zuvListItemClicked)="openTermsOfUse()">
              <p class="zuv-line-primary">{{ 'mobile.legal.termsOfUse' | translate }}</p>
              <zuv-icon slot="right" name="menu-caret-right" flipRtl />
            </zuv-list-item>
          </div>
          <div role="listitem">
            <zuv-list-item (zuvListItemClicked)="openPrivacy()">
              <p class="zuv-line-primary">{{ 'mobile.legal.privacy' | translate }}</p>
              <zuv-icon slot="right" name="menu-caret-right" flipRtl />
            </zuv-list-item>
          </div>
        </zuv-list>
      </div>
    </ion-content>
  `,
})
export class TermsAndPrivacyPage {
  private readonly openUrl = inject(OpenUrlWindowService);
  private readonly appConfig = inject(AppConfigService);

  openTermsOfUse(): void {
    this.openUrl.openInSystemBrowser(this.appConfig.config.termsOfUseUrl);
  }

  openPrivacy(): void {
    this.openUrl.openInSystemBrowser(this.appConfig.config.privacyUrl);
  }
}
