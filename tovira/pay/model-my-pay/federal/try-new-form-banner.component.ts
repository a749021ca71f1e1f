/*
 * Draws a tinted notice with an icon, projected text and a button, and reports the button press to
 * its parent.
 */
import { Component, output } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';

/**
 * The grid places the icon in the first column and the text in the second. The button is put in
 * column 2 so that it lines up under the text.
 */
@Component({
  selector: 'pla-try-new-form-banner',
  imports: [PlaSharedModule],
  template: `
    <zuv-icon name="info" [attr.title]="'mobile.common.informationIcon' | translate" />
    <p><ng-content /></p>
    <zuv-button emphasis="mid" (zuvMenuTrigger)="tryNewForm.emit()">{{
      'mobile.pay.modelMyPay.tryNewForm' | translate
    }}</zuv-button>
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: auto 1fr;
      place-items: start;
      gap: 12px;
      margin-bottom: var(--pla-gap);
      padding: var(--pla-gap);
      border-radius: var(--zuv_sys_radius_container);
      background: var(--pla-tint);
    }
    p {
      margin: 0;
      font-size: 0.875rem;
      line-height: 1.4;
    }
    zuv-button {
      grid-column: 2;
    }
  `,
})
export class TryNewFormBannerComponent {
  readonly tryNewForm = output();
}
