/*
 * Shows two list items that open the terms of use and the privacy statement outside the app. A tap
 * calls the matching method, which takes the address from the app's configuration and passes it to
 * `OpenUrlWindowService`. The page keeps no state of its own, and its route needs no parameters.
 */
import { Component, inject } from '@angular/core';
import { ZuvIcon, ZuvList, ZuvListItem } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { OpenUrlWindowService } from '@frame/navigation/open-url-window.service';
import { AppConfigService } from '../start/app-config.service';
import { AppBarComponent } from '../../ui/app-bar/app-bar.component';
import { ContentAreaComponent } from '../../ui/layout/content-area.component';

/** Links to the legal pages on the vendor's web site. */
@Component({
  selector: 'pla-terms-and-privacy',
  host: { class: 'no-auth-page' },
  imports: [AppBarComponent, ContentAreaComponent, IonContent, IonHeader, TranslatePipe, ZuvIcon, ZuvList, ZuvListItem],
  template: `
    <ion-header>
      <pla-app-bar defaultHref="/settings" [pageTitle]="'mobile.legal.title' | translate" />
    </ion-header>
    <ion-content>
      <pla-content-area>
        <zuv-list role="list" class="pla-surface" noTopPadding noBottomPadding noNegativeMargin>
          <zuv-list-item hasDivider (zuvListItemClicked)="openTermsOfUse()">
            <p class="zuv-line-primary">{{ 'mobile.legal.termsOfUse' | translate }}</p>
            <zuv-icon slot="right" name="menu-caret-right" flipRtl />
          </zuv-list-item>
          <zuv-list-item (zuvListItemClicked)="openPrivacy()">
            <p class="zuv-line-primary">{{ 'mobile.legal.privacy' | translate }}</p>
            <zuv-icon slot="right" name="menu-caret-right" flipRtl />
          </zuv-list-item>
        </zuv-list>
      </pla-content-area>
    </ion-content>
  `,
})
export class TermsAndPrivacyPage {
  private readonly openUrl = inject(OpenUrlWindowService);
  /**
   * The methods read `config` at the moment of the tap, so creating the page doesn't depend on the
   * addresses and a changed configuration takes effect at the next tap.
   */
  private readonly appConfig = inject(AppConfigService);

  /**
   * The template calls this by name, so a new name has to be changed there, too.
   */
  openTermsOfUse(): void {
    this.openUrl.openInSystemBrowser(this.appConfig.config.termsOfUseUrl);
  }

  /**
   * Differs from `openTermsOfUse()` only in the configured address.
   */
  openPrivacy(): void {
    this.openUrl.openInSystemBrowser(this.appConfig.config.privacyUrl);
  }
}
