import { Component, booleanAttribute, input } from '@angular/core';

/** A label and, as its content, the value. An empty value is shown as a dash. */
@Component({
  selector: 'pla-detail',
  template: `
    <dl>
      <dt>{{ label() }}</dt>
      <dd><ng-content /></dd>
    </dl>
  `,
  host: { class: 'pla-row', '[class.inline]': 'inline() || total()', '[class.total]': 'total()' },
  styles: `
    :host {
      display: block;
    }

    dl,
    dd {
      margin: 0;
    }

    dd:empty::before {
      content: '–';
    }

    :host(:not(.inline)) dt {
      color: var(--pla-quiet);
      font-size: 0.8125rem;
    }

    :host(.inline) dl {
      display: flex;
      flex-wrap: wrap;
      column-gap: var(--zuv_ref_spacing_16);
    }

    :host(.inline) dt {
      flex: 1 1 6rem;
      /* The value moves to its own line before a word of the label breaks. */
      overflow-wrap: break-word;
    }

    :host(.inline) dd {
      margin-inline-start: auto;
      font-variant-numeric: tabular-nums;
      text-align: end;
    }

    :host(.total) {
      font-weight: 700;
    }
  `,
})
export class DetailComponent {
  readonly label = input<string | null>();
  /** Aligns the value at the end of the label's line, so that figures are right below each other. */
  readonly inline = input(false, { transform: booleanAttribute });
  /** Marks the total of the lines above. */
  readonly total = input(false, { transform: booleanAttribute });
}
