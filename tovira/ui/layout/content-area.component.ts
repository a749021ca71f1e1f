import { Component } from '@angular/core';

/** A centred column with a comfortable reading width. */
@Component({
  selector: 'pla-content-area',
  template: '<ng-content />',
  styles: `
    :host {
      display: block;
      max-width: var(--pla-column);
      margin-inline: auto;
    }
  `,
})
export class ContentAreaComponent {}
