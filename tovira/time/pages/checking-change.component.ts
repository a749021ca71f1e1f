import { Component, inject } from '@angular/core';
import { Writes } from '@frame/http/writes';
import { TranslatePipe } from '@frame/language';

/**
 * For changes without a form. Show it while one is being sent: if the response was lost, it says that the app is checking
 * whether the server has saved the change.
 */
@Component({
  selector: 'pla-checking-change',
  host: { class: 'pla-note', role: 'status' },
  imports: [TranslatePipe],
  template: `
    @if (unconfirmed().length) {
      {{ 'mobile.common.checkingChange' | translate }}
    }
  `,
  styles: `
    :host {
      display: block;
    }
    :host:empty {
      display: none;
    }
  `,
})
export class CheckingChangeComponent {
  protected readonly unconfirmed = inject(Writes).unconfirmed;
}
