/*
 * Prints a value as indented JSON in a card, with an optional title.
 */
import { Component, Input } from '@angular/core';
import { ZuvCard, ZuvCardHeader } from '@bindings/generated/elements';

/**
 * A title set as a plain attribute would stay on the host element and appear as a browser tooltip;
 * the null binding removes it.
 */
@Component({
  selector: 'pla-json-viewer',
  imports: [ZuvCard, ZuvCardHeader],
  host: { '[attr.title]': 'null' },
  template: `
    <zuv-card nonActionable hasBorder>
      @if (title) {
        <zuv-card-header [cardTitle]="title" />
      }
      <pre tabindex="0">{{ json }}</pre>
    </zuv-card>
  `,
  styles: 'pre { margin: 0; padding: var(--pla-gap); overflow: auto; }',
})
export class JsonViewerComponent {
  @Input() title = 'JSON';
  @Input() json = '';

  /**
   * Runs when a new reference is bound, so changing the same object in place does not refresh the
   * text. A circular object makes JSON.stringify throw.
   */
  @Input() set object(object: unknown) {
    this.json = JSON.stringify(object, null, 2);
  }
}
