import { Component, inject, input } from '@angular/core';
import { ZuvIcon } from '@bindings/generated/elements';
import { appSenderName, pageWindow, runningInLumeno } from '@frame/contracts';
import { TranslatePipe } from '@frame/language';
import { IonBackButton } from '@ionic/angular/ion-back-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { LumenoCommon } from '@shell/common';
import { BackToShellDirective } from './back-to-shell.directive';

/** The top of a page: its title, and the way back or, on a main page inside the shell, to the drawer. */
@Component({
  selector: 'pla-app-bar',
  imports: [BackToShellDirective, IonBackButton, IonButtons, IonTitle, IonToolbar, TranslatePipe, ZuvIcon],
  template: `
    <ion-toolbar color="primary">
      <ion-buttons slot="start">
        @if (defaultHref(); as href) {
          <ion-back-button [defaultHref]="href" />
        } @else if (runningInLumeno) {
          <button type="button" [attr.aria-label]="'mobile.navigation.menu' | translate" (click)="openMenu()">
            <zuv-icon name="menu-main" color="currentColor" />
          </button>
        }
      </ion-buttons>
      <ion-title>{{ pageTitle() }}</ion-title>
      <ng-content select="[slot=end]" />
    </ion-toolbar>
  `,
  styles: `
    :host {
      display: block;
    }

    button {
      display: grid;
      place-items: center;
      width: 48px;
      height: 48px;
      padding: 0;
      border-radius: 50%;
      background: none;
      color: var(--ion-color-primary-contrast);
      cursor: pointer;
    }

    button:focus-visible {
      outline: 3px solid currentColor;
      outline-offset: -6px;
    }
  `,
})
export class AppBarComponent {
  private readonly page = inject(pageWindow);
  private readonly sender = inject(appSenderName);
  protected readonly runningInLumeno = inject(runningInLumeno);

  readonly pageTitle = input.required<string>();
  /** Where the way back leads when no page lies below this one. Main pages have none. */
  readonly defaultHref = input<string>();

  protected openMenu(): void {
    void LumenoCommon.UI.toggleNav(this.page, this.sender);
  }
}
