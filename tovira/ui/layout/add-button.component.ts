import { Component, input, output } from '@angular/core';
import { ZuvIcon } from '@bindings/generated/elements';
import { IonFab } from '@ionic/angular/ion-fab';
import { IonFabButton } from '@ionic/angular/ion-fab-button';

/**
 * The floating button that adds an item to a list. Put it directly into `ion-content`, which then has free space for it
 * below its rows.
 */
@Component({
  selector: 'pla-add-button',
  imports: [IonFab, IonFabButton, ZuvIcon],
  template: `
    <ion-fab vertical="bottom" horizontal="end">
      <ion-fab-button [attr.aria-label]="label()" (click)="pressed.emit()">
        <zuv-icon name="add" color="currentColor" />
      </ion-fab-button>
    </ion-fab>
  `,
  // Has no box of its own, so that the button is positioned in the corner of `ion-content`.
  styles: `
    :host {
      display: contents;
    }

    @media (forced-colors: active) {
      ion-fab-button {
        --border-width: 2px;
        --border-style: solid;
        --border-color: ButtonBorder;
      }
    }
  `,
  host: { slot: 'fixed' },
})
export class AddButtonComponent {
  readonly label = input.required<string>();
  readonly pressed = output();
}
