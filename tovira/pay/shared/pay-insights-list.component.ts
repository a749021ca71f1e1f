/*
 * Lists the insights it is given, each as a heading with its message, below a toolbar with a close
 * button. Messages are HTML, so they are bound to `innerHTML` by way of `plaSanitizeHtml`;
 * interpolation would show their tags as text.
 */
import { Component, inject, Input } from '@angular/core';
import { ModalController } from '@frame/ui/overlays';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { PlaSharedModule, SanitizeHtmlPipe } from '@tovira/ui';
import type { PayInsight } from '../statements/pay-statements-api';

/** The modal with a statement's insights. */
@Component({
  selector: 'pla-pay-insights-list',
  imports: [IonButton, IonButtons, IonToolbar, PlaSharedModule, SanitizeHtmlPipe],
  template: `
    <ion-header>
      <ion-toolbar color="primary">
        <ion-buttons slot="start">
          <ion-button [attr.aria-label]="'pellora.CloseButton' | translate" (click)="closeList()">
            <zuv-icon slot="icon-only" name="close-sharp" color="currentColor" />
          </ion-button>
        </ion-buttons>
        <ion-title role="heading" aria-level="1">
          <span>{{ 'mobile.pay.payInsights' | translate }}</span>
        </ion-title>
      </ion-toolbar>
    </ion-header>
    <ion-content>
      @for (insight of insights; track $index) {
        <pla-section-heading [label]="insight.title" />
        <div class="pla-surface pla-padded insight-message" [innerHTML]="insight.message | plaSanitizeHtml"></div>
      }
    </ion-content>
  `,
  styles: `
    ion-content {
      --background: var(--zuv_sys_color_surface_lightDarker);
      line-height: 1.45;
    }
  `,
})
export class PayInsightsListComponent {
  private readonly modals = inject(ModalController);

  /**
   * Empty until the opener sets it, so the loop has a list from the start. Insights have no id and
   * are tracked by index.
   */
  @Input() insights: readonly PayInsight[] = [];

  /**
   * Hands no result back to the opener. `void` marks that nothing here waits for the modal to
   * close.
   */
  closeList(): void {
    void this.modals.dismiss();
  }
}
