import { Component } from '@angular/core';
import { IonFooter } from '@ionic/angular/ion-footer';
import { DecisionsDirective } from './decisions.directive';

/**
 * The footer of a page or form, with the buttons for a decision. Each `zuv-button` needs `expand`; put the main one
 * last.
 */
@Component({
  selector: 'pla-footer-buttons',
  imports: [DecisionsDirective, IonFooter],
  template: `
    <ion-footer class="ion-no-border">
      <div plaDecisions class="buttons"><ng-content /></div>
    </ion-footer>
  `,
  styles: `
    :host {
      display: contents;
    }

    ion-footer {
      border-top: var(--pla-line);
      background: var(--zuv_sys_color_surface_light);
    }

    ion-footer:has(.buttons:empty) {
      display: none;
    }

    .buttons {
      display: grid;
      /* Side by side if the text size leaves enough space. */
      grid-template-columns: repeat(auto-fit, minmax(6.25rem, 1fr));
      gap: 12px;
      box-sizing: border-box;
      max-width: 42rem;
      margin-inline: auto;
      padding: 12px var(--zuv_ref_spacing_16) calc(12px + var(--ion-safe-area-bottom, 0px));
    }

    @media (min-width: 600px) {
      .buttons {
        grid-template-columns: none;
        grid-auto-columns: minmax(9rem, max-content);
        grid-auto-flow: column;
        justify-content: end;
      }
    }
  `,
})
export class FooterButtonsComponent {}
