import { Component } from '@angular/core';

/** A row of a form. Its columns are side by side if there is enough space, otherwise below each other. */
@Component({
  selector: 'pla-form-row',
  template: '<ng-content />',
  styles: `
    :host {
      display: block;
    }

    :host:has(> pla-form-col) {
      display: flex;
      flex-wrap: wrap;
      column-gap: var(--zuv_ref_spacing_16);
    }
  `,
})
export class FormRowComponent {}

@Component({
  selector: 'pla-form-col',
  template: '<ng-content />',
  styles: `
    :host {
      display: block;
      flex: 1 1 10rem;
      min-width: 0;
    }
  `,
})
export class FormColComponent {}
