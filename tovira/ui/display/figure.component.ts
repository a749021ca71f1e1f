import { Component, input } from '@angular/core';

/** A number that the user came for, large, with what it is above and a remark below. */
@Component({
  selector: 'pla-figure',
  template: `
    <span>{{ label() }}</span>
    <strong><ng-content /></strong>
    @if (caption()) {
      <span>{{ caption() }}</span>
    }
  `,
  styles: `
    :host {
      display: grid;
      align-content: start;
      gap: var(--zuv_ref_spacing_02);
      padding: 12px var(--zuv_ref_spacing_08);
      text-align: center;
      overflow-wrap: anywhere;
    }

    span {
      color: var(--pla-quiet);
      font-size: 0.875rem;
    }

    strong {
      /* The phone's larger text widens the "ch". What is large already grows less by it: a broken number is misread. */
      --size: var(--pla-figure-size, 1.375rem);

      font-size: min(16vw, clamp(min(var(--size), 1.5rem), var(--size) - 2.5 * (1ch - 0.57rem), var(--size)));
      font-variant-numeric: tabular-nums;
      font-weight: 600;
      line-height: 1.25;
      /* "66 Std." and "0 Min.", not "66 Std. 0" and "Min.". */
      text-wrap: balance;
    }
  `,
})
export class FigureComponent {
  readonly label = input<string | null>();
  readonly caption = input<string | null>();
}
