/*
 * Shows two icons between a title and a message, with a button that closes the modal. It has to be
 * opened as a modal, because closing goes through ModalController. It keeps no record of having
 * been shown, so whoever opens it must see to that. The button is a custom element, which the
 * schema lets the template use without an import.
 */
import { CUSTOM_ELEMENTS_SCHEMA, Component, inject } from '@angular/core';
import { TranslatePipe } from '@frame/language';
import { ModalController } from '@frame/ui/overlays';

/** Tells users once that the app has a new name. */
@Component({
  selector: 'zuv-rebrand-welcome',
  imports: [TranslatePipe],
  schemas: [CUSTOM_ELEMENTS_SCHEMA],
  template: `
    <h1 role="heading" aria-level="1">{{ 'mobile.rebranding.postRebranding.title' | translate }}</h1>
    <div class="icons">
      <img src="/assets/icons/icon.png" [alt]="'mobile.rebranding.pellTovIcon' | translate" />
      <span aria-hidden="true">→</span>
      <img src="/assets/icons/Tovira.png" [alt]="'mobile.rebranding.zuvTovIcon' | translate" />
    </div>
    <p role="text">{{ 'mobile.rebranding.postRebranding.message' | translate }}</p>
    <zuv-button (click)="close()">{{ 'mobile.common.okGotIt' | translate }}</zuv-button>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      align-items: center;
      justify-content: center;
      gap: var(--zuv_ref_spacing_24);
      padding: var(--zuv_ref_spacing_24);
      text-align: center;
    }
    .icons {
      display: flex;
      align-items: center;
      gap: var(--zuv_ref_spacing_16);
      font-size: 24px;
    }
    img {
      width: 64px;
      height: 64px;
    }
  `,
})
export class RebrandWelcomeComponent {
  private readonly modalController = inject(ModalController);

  /**
   * Nothing has to happen after the closing, so the result of dismiss isn't awaited. No data is
   * handed to the opener.
   */
  protected close(): void {
    void this.modalController.dismiss();
  }
}
