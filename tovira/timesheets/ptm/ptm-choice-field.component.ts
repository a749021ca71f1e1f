/*
 * Shows a chosen text in the look of a select and leaves choosing to the parent. The text comes in
 * as an input and is written into the inner select; a click, Enter or space goes out as tapped
 * with the original event.
 */
import { Component, booleanAttribute, effect, input, output, viewChild } from '@angular/core';
import { PlaForms, SelectComponent } from '@tovira/ui/forms';

/** Looks like a select but only shows a text: the form opens the options and keeps the selected one. */
@Component({
  selector: 'ptm-choice-field',
  imports: [PlaForms],
  template: `
    <pla-form-item>
      <pla-select
        [label]="label()"
        [required]="required()"
        [disabled]="disabled()"
        (click)="tapped.emit($event)"
        (keydown.enter)="tapped.emit($event)"
        (keydown.space)="tapped.emit($event)" />
    </pla-form-item>
  `,
})
export class PtmChoiceFieldComponent {
  readonly label = input.required<string>();
  readonly text = input<string>();
  readonly required = input(false, { transform: booleanAttribute });
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly tapped = output<Event>();

  private readonly select = viewChild.required(SelectComponent);

  constructor() {
    // Runs again with each new text. The select must stay in the template unconditionally, because
    // a required viewChild throws when it finds none.
    effect(() => this.select().writeValue(this.text()));
  }
}
