import { Component } from '@angular/core';

/** A centred column, no wider than reads well. */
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
